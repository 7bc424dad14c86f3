/** The dashcams' yearly service fee. */
import type { UserService } from '@/widget/script/url';
import { giveCoupon } from '../coupons';
import { type Handlers, refuse } from '../handlers';
import { findBill, prepareBill, payFromWallet } from '../money';
import { consumePayPasswordCheck } from '../payment';
import { toPayWay } from '../plan';
import { findOwnDashcam } from './devices';

/** Yearly service fee in yuan, by the model (`etc`). */
const YEARLY_FEE_YUAN = { 1: 365, 2: 99 };
const MAX_YEARS = 3;
const addYears = (time: number, years: number) => {
  const day = new Date(Math.max(time, Date.now()));
  return day.setFullYear(day.getFullYear() + years);
};

export const feeHandlers = {
  'Custom/vt_order': ({ eye_device_id, money, pay_type }, { user }) => {
    const cam = findOwnDashcam(user, eye_device_id);
    if (!user || !cam) return refuse('没有找到这台记录仪');
    const years = Number(money) / YEARLY_FEE_YUAN[cam.etc];
    if (!Number.isInteger(years) || years < 1 || years > MAX_YEARS) return refuse('充值面额有变化，请重新选择');
    const order = prepareBill(
      user,
      {
        amount: money,
        name: `Vantrel${years}年服务费`,
        goodsCode: 'VT-XF',
        onPaid() {
          cam.paidUntil = addYears(cam.paidUntil, years);
          if (cam.etc === 1)
            giveCoupon(user, {
              coupon_name: '定制全合成机油券',
              free: '1桶',
              ev_type: 'NEWJIYOU',
              desc: '可兑换一桶4L定制机油',
            });
        },
      },
      toPayWay(pay_type),
    );
    return 'orderNum' in order
      ? { order_num: order.orderNum, body: order.goodsName, order_info: order.order_info }
      : order;
  },
  'Custom/zova_pay': ({ order_num }, { user }) => {
    if (!user || !consumePayPasswordCheck(user)) return refuse('请先验证支付密码');
    if (findBill(order_num)?.payWay !== 'BAGEPAY') return refuse('该订单不能用钱包支付');
    const reason = payFromWallet(user, order_num);
    return reason ? refuse(reason) : {};
  },
} satisfies Partial<Handlers<UserService>>;
