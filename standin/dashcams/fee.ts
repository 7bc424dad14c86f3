import type { UserService } from '@/widget/script/url';
import { type Answers, refuse } from '../answers';
import { giveCoupon } from '../coupons';
import { charge, payFromWallet } from '../money';
import { passwordWasRight } from '../payment';
import { wayOf } from '../plan';
import { ownDashcam } from './world';

/** What a year of service costs, in yuan, by the model. */
const YEARLY = { 1: 365, 2: 99 };
const MOST_YEARS = 3;
const yearsAfter = (time: number, years: number) => {
  const day = new Date(Math.max(time, Date.now()));
  return day.setFullYear(day.getFullYear() + years);
};

export const feeAnswers = {
  'Custom/vt_order': ({ eye_device_id, money, pay_type }, { user }) => {
    const cam = ownDashcam(user, eye_device_id);
    if (!user || !cam) return refuse('没有找到这台记录仪');
    const years = Number(money) / YEARLY[cam.etc];
    if (!Number.isInteger(years) || years < 1 || years > MOST_YEARS) return refuse('充值面额有变化，请重新选择');
    const order = charge(user, {
      amount: money, name: `Vantrel${years}年服务费`, goods: 'VT-XF',
      settle() {
        cam.paidUntil = yearsAfter(cam.paidUntil, years);
        if (cam.etc === 1) giveCoupon(user, { coupon_name: '定制全合成机油券', free: '1桶', ev_type: 'NEWJIYOU', desc: '可兑换一桶4L定制机油' });
      },
    }, wayOf(pay_type));
    return 'orderNum' in order ? { order_num: order.orderNum, body: order.goodsName, order_info: order.order_info } : order;
  },
  'Custom/zova_pay': ({ order_num }, { user }) => {
    if (!user || !passwordWasRight(user)) return refuse('请先验证支付密码');
    const reason = payFromWallet(user, order_num);
    return reason ? refuse(reason) : {};
  },
} satisfies Partial<Answers<UserService>>;
