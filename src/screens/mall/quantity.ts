import { _showToast } from '@/widget/script/tk';

/** The most that can be bought. The server sends -1 for any number; without a limit, it is 1. */
export const getMaxQuantity = ({ max_num }: { max_num?: number }) =>
  Number(max_num) === -1 ? Infinity : Number(max_num) || 1;

/** Says that there is no more to buy, if this button of the stepper was tapped at its limit. */
export function showLimitToast(button: 'plus' | 'minus') {
  if (button === 'plus') _showToast('不能购买更多此商品', 'middle');
}
