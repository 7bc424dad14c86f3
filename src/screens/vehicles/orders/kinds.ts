import { isAccepted } from '@/widget/script/follow-ups';
import { orderWasPaidLately } from '@/widget/script/paid-lately';
import { paidAfterAll, type PayOrderInfo, type PayWay } from '@/widget/script/pay';
import { _getApi, type LoaderMode, type Refusal } from '@/widget/script/url';
import type { CarServiceOrderRef, FuelCardOrderInfo, InspectionOrderInfo, OrderType, ViolationOrderInfo } from './requests';

/** Awaits payment, and cancelled by the user. Other states are shown as they are sent. */
export const WAITING = '待付款', CANCELLED = '用户取消';
const UNPAID = [WAITING, CANCELLED, '已过期'], PAID = ['办理中', '已完成', '办理失败'];
/** The service may hear of a payment a little later than the user. */
export const statusNow = (orderNum: string, status: string) => status === WAITING && orderWasPaidLately(orderNum) ? '已支付' : status;
/** An order whose payment got no answer may show now that it was paid. A word that isn't known proves nothing, so whoever carries out the order is asked. */
export const lookWhetherPaid = async (orderNum: string, status: string) =>
  !UNPAID.includes(status) && paidAfterAll(orderNum, PAID.includes(status) ? undefined : isAccepted);

export const kinds: Record<OrderType, { name: string; goods: string }> = {
  nianshen: { name: '车辆年检', goods: 'NJ' },
  weizhang: { name: '违章代缴', goods: 'WZ' },
  youka: { name: '油卡充值', goods: 'YK' },
};
/** Who shows an order, or the coupons that are left for one, asks for these. */
export const orderPaths = ['My/myOrder', 'My/wzInfo', 'My/yearCheckInfo', 'My/youkaInfo', 'My/getTypeCouponCount', 'My/getTypeCouponList'] as const;
export const kindOf = (type: string): OrderType => type === 'nianshen' || type === 'weizhang' ? type : 'youka';

/** An order of any of the three kinds, and what they have in common. */
export interface CarServiceOrder {
  type: OrderType;
  status: string;
  time: string;
  /** The full price, and what is to be paid. */
  full: string;
  amount: string;
  common: { order_num: string; car_num: string; end_time: string; pay_type: string; cr_time_pay: number | string };
  violation?: ViolationOrderInfo;
  inspection?: InspectionOrderInfo;
  fuelCard?: FuelCardOrderInfo;
}

/** The order is there, whatever number its answer has. */
const isThere = <Info extends { order_num?: string }>(info?: Info): info is Extract<Info, { status: 200 }> => Boolean(info?.order_num);

/** Asks for an order. Nothing when it didn't come; a refusal as it is. */
export async function orderInfo({ orderType: type, orderNum }: CarServiceOrderRef, mode: LoaderMode = 'YES'): Promise<CarServiceOrder | Refusal | undefined> {
  if (type === 'weizhang') {
    const one = await _getApi('', 'My/wzInfo', { orderNum }, mode);
    if (isThere(one)) return { type, status: statusNow(orderNum, one.or_status), time: one.cr_time2, full: one.order_total, amount: one.preorder_payment, common: one, violation: one };
    return one as Refusal;
  }
  if (type === 'nianshen') {
    const one = await _getApi('', 'My/yearCheckInfo', { orderNum }, mode);
    if (isThere(one)) return { type, status: statusNow(orderNum, one.order_status), time: one.cr_time, full: one.order_money, amount: one.pay_ment, common: one, inspection: one };
    return one as Refusal;
  }
  const one = await _getApi('', 'My/youkaInfo', { orderNum }, mode);
  if (isThere(one)) return { type: 'youka', status: statusNow(orderNum, one.or_status), time: one.ttime, full: one.cz_money, amount: one.payment, common: one, fuelCard: one };
  return one as Refusal;
}

/** What the result page shows of an order, and what it takes to have it carried out. */
export const paymentOf = ({ type, amount, time, common, violation }: CarServiceOrder): Omit<PayOrderInfo, 'order_info'> => ({
  orderNum: common.order_num, payMoney: amount, payType: common.pay_type as PayWay, goods: kinds[type].goods, goodsName: kinds[type].name, orderTime: time,
  grow: '50', bam: '50', shareBam: '10', shareGrown: '10',
  // Without this word a paid inspection would never reach its agency.
  ...violation ? { orderid: violation.order_id } : type === 'nianshen' && { is_coupon: 'NO' },
});
