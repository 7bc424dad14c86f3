import { confirmAndDial } from '@/engine/device';
import type { Position } from '@/engine/phone';
import { openWin } from '@/engine/windows';
import type { LaunchButton } from '@/widget/requests';
import { settings } from '@/widget/script/settings';
import { openWhenLoggedIn, whenLoggedIn } from '@/widget/script/tk';
import { userGuid } from '@/widget/script/user';
import { openInWinWhenLoggedIn, openWeb, openWebWhenLoggedIn, toPageName } from '@/widget/script/win';
import type { Banner } from './requests';

const needsLogin = (address: string) => /\?|is_login/.test(address);
/** Opens a web page from the server. A URL with a query string needs a login and gets the user's position. */
export function openServerLink(title: string, address: string, position?: Position): void {
  if (needsLogin(address)) {
    openWebWhenLoggedIn(title, `${address}&lat=${position?.lat ?? ''}&lng=${position?.lng ?? ''}`);
  } else {
    const user = userGuid() && `&user_guid=${encodeURIComponent(userGuid())}`;
    openWeb(title, `${address}?time=${Date.now()}${user}`);
  }
}

const CHARGING_WINDOW = 'cardian';

export function openService(button: LaunchButton, cityName: string, position?: Position) {
  const { win_name: name, win_url, win_page, fun_name: title, btn_type, web_url, is_login } = button;
  const createWindow = (data: object) => ({
    name,
    page: toPageName(win_url),
    param: { name, title, page: win_page, data },
  });
  if (name === CHARGING_WINDOW) openWin(createWindow({ cityName, type: 'BXCAR' }));
  else if (btn_type === 'URL') {
    if (name === 'callservice') void confirmAndDial(settings.servicePhone);
    else openServerLink(title, web_url, position);
  } else if (is_login === 'YES') openWhenLoggedIn(createWindow({ cityName, type: 'BXCAR' }));
  else openWin(createWindow({ cityName }));
}

export function openBanner({ banner_type: type, title, url, banner }: Banner, position?: Position) {
  if (type === 'URL' || (type === 'HD' && needsLogin(url))) openServerLink(title, url, position);
  else if (type === 'HD') whenLoggedIn(() => openServerLink(title, url, position));
  else if (type === 'PAGE') openInWinWhenLoggedIn({ name: url, page: toPageName(url), title });
  else if (type === 'SHARE')
    openWhenLoggedIn({ name: 'web', page: 'win-share-web', param: { title, url, imgpath: banner } });
}
