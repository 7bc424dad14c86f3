/** Recharging fuel cards, phones and electricity. */
import Big from 'big.js';
import type { RechargeKind, RechargeTips } from '@/screens/energy/recharge/requests';
import type { UserService } from '@/widget/script/url';
import { type Handlers, refuse } from './handlers';
import { bills, prepareBill } from './money';
import { addServiceOrder, prepareServiceOrderBill } from './service-orders';
import { demoGuids, type User } from './world';

const names: Record<RechargeKind, string> = { oil: '加油卡', tel: '话费', power: '电费' };
const discounts: Record<RechargeKind, number> = { oil: 50, tel: 10, power: 20 };
const byKind = (make: (kind: RechargeKind) => RechargeTips) => ({
  oil: make('oil'),
  tel: make('tel'),
  power: make('power'),
});

const billName = (kind: RechargeKind) => `${names[kind]}充值`;
/** Yuan to pay for 100 yuan of credit. */
const PRICE_PERCENT = 95;
const offerText = `每充100元只付${PRICE_PERCENT}元`;
/** A new user's discount on the first recharge of this kind. */
function discountFor({ guid }: User, kind: RechargeKind) {
  const hasUsedDiscount = bills.some(
    bill => bill.user === guid && bill.name === billName(kind) && bill.isPaid && !('' in bill.refunds),
  );
  return guid === demoGuids.newcomer && !hasUsedDiscount ? discounts[kind] : 0;
}

/** Texts for new users, with a discount and an offer to share. */
const newUserTips = (user: User) =>
  byKind(kind => {
    const money = discountFor(user, kind);
    return {
      money,
      msg: `${offerText}${money ? `，首次${names[kind]}充值再减${money}元` : ''}`,
      xuzhi: `/web/recharge/${kind}.html`,
      content: {
        title: `${names[kind]}充值${PRICE_PERCENT}折`,
        content: '和我一起用Mirelo养车，充值更省钱',
        img: `recharge-${kind}.png`,
        url: `/web/activity/recharge.html?kind=${kind}`,
        id: `recharge-${kind}`,
      },
    };
  });
const usualTips = byKind(kind => ({
  money: 0,
  msg: offerText,
  content: `<h4>${names[kind]}充值须知</h4>1、请仔细核对号码，充值成功后不能退款。\n\r2、支付后1至3个工作日到账，节假日顺延。\n\r3、如有疑问请联系在线客服。`,
}));

/** Numbers with this ending don't exist. */
const UNKNOWN_SUFFIX = '0000';
interface RechargeFields {
  money: string;
  card: string;
  name: string;
  tel: string;
  payType: string;
}
function orderRecharge(
  { money, card, name, tel, payType }: RechargeFields,
  user: User | undefined,
  kind: RechargeKind,
) {
  if (!user) return refuse('请先登录');
  if ((card || tel).endsWith(UNKNOWN_SUFFIX)) return refuse(`${names[kind]}号码不存在，请核对后再试`);
  const discount = discountFor(user, kind);
  const amount = new Big(money).times(PRICE_PERCENT).div(100).minus(discount).toFixed(2);
  if (kind !== 'oil') return prepareBill(user, { amount, name: billName(kind), goodsCode: 'CHONG' }, payType);
  const chargetype = card.startsWith('9') ? '中国石油' : '中国石化';
  // Replaces unpaid orders for the same card, and those that hold the discount.
  const { number } = addServiceOrder(
    {
      user: user.guid,
      type: 'youka',
      car_num: '',
      fullPrice: money,
      amount,
      card: { flue_idcard: card, chargetype, flue_name: name, flue_tel: tel },
    },
    old => old.card?.flue_idcard === card || (discount > 0 && Number(old.amount) < Number(old.fullPrice)),
  );
  return prepareServiceOrderBill(number, user, payType);
}

export const rechargeHandlers = {
  'My/myYouka': (_, { user }) =>
    user?.guid === demoGuids.newcomer
      ? { status: 200, is_new: 'YES', msg: newUserTips(user) }
      : { status: 200, is_new: 'NO', is_500: user?.guid === demoGuids.owner ? 'YES' : 'NO', msg: usualTips },
  'My/recharge': (fields, { user }) => orderRecharge(fields, user, fields.type === 'OIL' ? 'oil' : 'tel'),
  'My/c_power_order': (fields, { user }) => orderRecharge(fields, user, 'power'),
} satisfies Partial<Handlers<UserService>>;
