import { showToast } from '@/engine/dialogs';
import { simulateMiniProgram } from '@/engine/modules/wechat';
import { settings } from './settings';
import { openInWinWhenLoggedIn } from './win';

export const openWashOrders = () =>
  openInWinWhenLoggedIn({ name: 'carWashOrderList', page: 'car-wash-order-list', title: '洗车订单' });

/** Opens the mini program for car washes, and says whether it opened. Real users are told where to find it. */
export async function openWashProgram() {
  const error = await simulateMiniProgram({ userName: settings.washProgram, path: '' });
  if (error !== undefined) showToast(error ? '跳转失败' : '跳转成功');
}
