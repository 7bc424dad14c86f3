import { setting, usersAreReal } from './settings';

/** The app's page, with what the app has to know of the settings before it asks anybody. */
export function withSettings(page: string) {
  if (!usersAreReal()) return page;
  const wechat = setting('WECHAT_SERVICE') && setting('WECHAT_APP_SECRET') && setting('WECHAT_APP_ID');
  return page.replace('<html', `<html data-users="real"${wechat ? ` data-wechat="${wechat}"` : ''}`);
}
