import { dial } from '@/engine/device';
import type { Position } from '@/engine/phone';
import { openWin } from '@/engine/windows';
import type { LaunchButton } from '@/widget/requests';
import { settings } from '@/widget/script/settings';
import { _isLogin, whenLoggedIn } from '@/widget/script/tk';
import { userGuid } from '@/widget/script/user';
import { openInWin, openWeb, pageNamed } from '@/widget/script/win';
import type { Banner } from './requests';

/** Opens a web page that a server names. One that takes parameters of its own is for users, and learns where they are. */
export function _openWeb(title: string, address: string, place?: Position): void {
  let url = address;
  if (/\?|is_login/.test(address)) {
    if (!_isLogin()) return whenLoggedIn(() => _openWeb(title, address, place));
    url += `&lat=${place?.lat ?? ''}&lng=${place?.lng ?? ''}`;
  } else {
    url += `?time=${Date.now()}`;
    if (userGuid()) url += `&user_guid=${encodeURIComponent(userGuid())}`;
  }
  openWeb(title, url);
}

const CHARGING = 'cardian';

export function openSer(button: LaunchButton, cityName: string, place?: Position) {
  const { win_name: name, win_url, win_page, fun_name: title, btn_type, web_url, is_login } = button;
  const open = (data: object) => openWin({ name, page: pageNamed(win_url), param: { name, title, page: win_page, data } });
  if (name === CHARGING) open({ cityName, type: 'BXCAR' });
  else if (btn_type === 'URL') {
    if (name === 'callservice') void dial(settings.servicePhone);
    else _openWeb(title, web_url, place);
  } else if (is_login === 'YES') whenLoggedIn(() => open({ cityName, type: 'BXCAR' }));
  else open({ cityName });
}

export function bannerShow({ banner_type: type, title, url, banner }: Banner, place?: Position) {
  if (type === 'URL') _openWeb(title, url, place);
  else if (type === 'HD') whenLoggedIn(() => _openWeb(title, url, place));
  else if (type === 'PAGE') whenLoggedIn(() => openInWin({ name: url, page: pageNamed(url), title }));
  else if (type === 'SHARE') whenLoggedIn(() => openWin({ name: 'web', page: 'win-share-web', param: { title, url, imgpath: banner } }));
}
