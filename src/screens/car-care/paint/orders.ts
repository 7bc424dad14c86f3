import { orderWasPaidLately } from '@/widget/script/paid-lately';
import { openInWin } from '@/widget/script/win';
import type { PaintGrade, PaintOrderRow, PaintOrderState } from './requests';

export const openPaintOrders = () => openInWin({ name: 'car-paint-order', page: 'Car-paint-order', title: '漆面订单', data: {} });

const stateNames: Partial<Record<string, string>> = { NO: '未支付', YES: '待使用', USED: '已使用', CANCEL: '已取消', TUIED: '已退款' } satisfies Record<PaintOrderState, string>;
type Paid = Pick<PaintOrderRow, 'order_num' | 'is_pay'>;
/** The service may hear of a payment a little later than the user. */
export const isToPay = ({ order_num, is_pay }: Paid) => is_pay === 'NO' && !orderWasPaidLately(order_num);
export const stateName = (order: Paid) => order.is_pay === 'NO' && !isToPay(order) ? '已支付' : stateNames[order.is_pay];
/** 高端漆, 高端车漆 … */
export const paintName = (grade: PaintGrade, what = '漆') => `${grade === 'NORMAL' ? '标准' : '高端'}${what}`;
export const listed = (postions = '') => postions.replaceAll(',', '、');
