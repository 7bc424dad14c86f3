import Big from 'big.js';
import type { RechargeKind, RechargeTips } from '@/screens/energy/recharge/requests';
import type { UserService } from '@/widget/script/url';
import { type Answers, refuse } from './answers';
import { billRecharge } from './fuel-cards';
import { bills, charge } from './money';
import { addOrder } from './service-orders';
import { accounts, type User } from './world';

const names: Record<RechargeKind, string> = { oil: '加油卡', tel: '话费', power: '电费' };
const worth: Record<RechargeKind, number> = { oil: 50, tel: 10, power: 20 };
const each = (make: (kind: RechargeKind) => RechargeTips) => ({ oil: make('oil'), tel: make('tel'), power: make('power') });

const billName = (kind: RechargeKind) => `${names[kind]}充值`;
/** What is paid for 100 yuan on the card. */
const PERCENT = 95;
const promise = `充值${PERCENT}到账100`;
/** What a new user's coupon takes off the first recharge of this kind. */
function couponFor({ guid }: User, kind: RechargeKind) {
  const isSpent = bills.some(bill => bill.user === guid && bill.name === billName(kind) && bill.paid && !('' in bill.refunds));
  return guid === accounts.newcomer && !isSpent ? worth[kind] : 0;
}

/** Who has just joined gets coupons and an offer to share. */
const forNew = (user: User) => each(kind => {
  const money = couponFor(user, kind);
  return {
    money, msg: `${promise}${money ? `，首次${names[kind]}充值再减${money}元` : ''}`, xuzhi: `/web/recharge/${kind}.html`,
    content: { title: `${names[kind]}充值93折`, content: '和我一起用Mirelo养车，充值更省钱', img: `recharge-${kind}.png`, url: `/web/activity/recharge.html?kind=${kind}`, id: `recharge-${kind}` },
  };
});
const forOthers = each(kind => ({
  money: 0, msg: `${names[kind]}${promise}`,
  content: `<h4>${names[kind]}充值须知</h4>1、请仔细核对号码，充值成功后不能退款。\n\r2、支付后1至3个工作日到账，节假日顺延。\n\r3、如有疑问请联系在线客服。`,
}));

/** Numbers that end like this are known to nobody. */
const UNKNOWN = '0000';
interface Order { money: string; card: string; name: string; tel: string; payType: string }
function order({ money, card, name, tel, payType }: Order, user: User | undefined, kind: RechargeKind) {
  if (!user) return refuse('请先登录');
  if ((card || tel).endsWith(UNKNOWN)) return refuse(`${names[kind]}号码不存在，请核对后再试`);
  const off = couponFor(user, kind);
  const amount = new Big(money).times(PERCENT).div(100).minus(off).toFixed(2);
  if (kind !== 'oil') return charge(user, { amount, name: billName(kind), goods: 'CHONG' }, payType);
  const chargetype = card.startsWith('9') ? '中国石油' : '中国石化';
  // An unpaid order gives way to another for its card, and to one that takes its coupon.
  const { number } = addOrder(
    { user: user.guid, type: 'youka', car_num: '', full: money, amount, card: { flue_idcard: card, chargetype, flue_name: name, flue_tel: tel } },
    old => old.card?.flue_idcard === card || off > 0 && Number(old.amount) < Number(old.full),
  );
  return billRecharge(number, user, payType);
}

export const rechargeAnswers = {
  'My/myYouka': (_, { user }) => user?.guid === accounts.newcomer
    ? { status: 200, is_new: 'YES', msg: forNew(user) }
    : { status: 200, is_new: 'NO', is_500: user?.guid === accounts.owner ? 'YES' : 'NO', msg: forOthers },
  'My/recharge': (sent, { user }) => order(sent, user, sent.type === 'OIL' ? 'oil' : 'tel'),
  'My/c_power_order': (sent, { user }) => order(sent, user, 'power'),
} satisfies Partial<Answers<UserService>>;
