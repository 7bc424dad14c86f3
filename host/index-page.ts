import { setting, usersAreReal } from './settings';

/** Adds the settings to index.html that the app needs before its first request. */
export function addSettings(html: string) {
  if (!usersAreReal()) return html;
  const wechatAppId = setting('WECHAT_SERVICE') && setting('WECHAT_APP_SECRET') && setting('WECHAT_APP_ID');
  return html.replace('<html', `<html data-users="real"${wechatAppId ? ` data-wechat="${wechatAppId}"` : ''}`);
}
