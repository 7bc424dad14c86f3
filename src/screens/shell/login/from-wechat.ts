import { readWeChatRedirect } from '@/engine/modules/wechat';
import { openWin } from '@/engine/windows';
import { openInWin } from '@/widget/script/win';

/** Reopens the page that sent the user to WeChat. It continues by itself. */
export function reopenPageAfterWeChat() {
  const pageName = readWeChatRedirect();
  if (pageName === 'login') openWin({ name: 'login', page: 'login', enter: 'rise' });
  if (pageName === 'user-personal-info')
    openInWin({ name: 'userPersonalInfo', page: 'user-personal-info', title: '个人信息' });
}
