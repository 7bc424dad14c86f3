import { wayBack } from '@/engine/modules/wechat';
import { openWin } from '@/engine/windows';
import { openInWin } from '@/widget/script/win';

/** The page that has asked WeChat who somebody is opens again, and goes on by itself. */
export function goOnFromWeChat() {
  const asker = wayBack();
  if (asker === 'login') openWin({ name: 'login', page: 'login', enter: 'rise' });
  if (asker === 'user-personal-info') openInWin({ name: 'userPersonalInfo', page: 'user-personal-info', title: '个人信息' });
}
