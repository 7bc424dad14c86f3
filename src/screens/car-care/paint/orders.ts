import { openInWin } from '@/widget/script/win';
import type { PaintGrade, PaintOrderState } from './requests';

export const openPaintOrders = () => openInWin({ name: 'car-paint-order', page: 'Car-paint-order', title: '漆面订单', data: {} });

export const stateNames: Partial<Record<string, string>> = { NO: '未支付', YES: '待使用', USED: '已使用', CANCEL: '已取消', TUIED: '已退款' } satisfies Record<PaintOrderState, string>;
/** 高端漆, 高端车漆 … */
export const paintName = (grade: PaintGrade, what = '漆') => `${grade === 'NORMAL' ? '标准' : '高端'}${what}`;
export const listed = (postions = '') => postions.replaceAll(',', '、');
