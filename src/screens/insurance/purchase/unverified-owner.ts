import { chooseButton } from '@/engine/dialogs';
import { settings } from '@/widget/script/settings';
import { openInWin } from '@/widget/script/win';

/**
 * Tells the user that compulsory insurance isn't sold while the owner's identity is unverified, and offers the page that
 * asks for it. `result`: what this means for the purchase. Returns whether the user has chosen 取消.
 */
export async function explainUnverifiedOwner(carGuid: string, result: string) {
  const button = await chooseButton(
    `车主身份还没有核实，${result}。请完善车主的身份信息；如已完善，请联系客服${settings.servicePhone}`,
    { title: '提示', buttons: ['去完善', '取消'] },
  );
  if (button === 0) openInWin({ name: 'carOwner', page: 'car-owner', title: '车辆所有人', data: { carGuid } });
  return button === 1;
}
