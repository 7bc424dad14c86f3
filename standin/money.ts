import Big from 'big.js';
import { refuse } from './answers';
import { awaited, earnings, FRIEND, shopFriends, transfers } from './earnings';
import { accounts, table, type User, users } from './world';

/** Everything that a user can own an amount of: `wallet`, `red`, `coin` and a partner's `income` in yuan, `bamboo` and `points` as a count. 1000 bamboo are a yuan. */
export type Purse = 'wallet' | 'red' | 'coin' | 'income' | 'bamboo' | 'points';
export interface Movement {
  user: string; purse: Purse; tip: string; evt: 'IN' | 'OUT'; amount: string; time: string;
  /** When it was earned, if it is credited later. Until `time` it belongs to no balance. */
  earned?: string;
}

const two = (number: number) => String(number).padStart(2, '0');
/** 2026-12-08 09:05:03 */
export function textOf(time: number) {
  const date = new Date(time);
  return `${date.getFullYear()}-${two(date.getMonth() + 1)}-${two(date.getDate())} ${two(date.getHours())}:${two(date.getMinutes())}:${two(date.getSeconds())}`;
}
/** So many days ago. */
export const timeText = (daysAgo = 0) => textOf(Date.now() - daysAgo * 86_400_000);

const moved = (purse: Purse, evt: 'IN' | 'OUT', amount: string, tip: string, daysAgo: number, user = accounts.owner): Movement =>
  ({ user, purse, evt, amount, tip, time: timeText(daysAgo) });
const ofPartner = (purse: Purse, evt: 'IN' | 'OUT', yuan: number, tip: string, daysAgo: number) => moved(purse, evt, yuan.toFixed(2), tip, daysAgo, accounts.partner);
export const TO_WALLET = '转出到钱包';
export const FROM_INCOME = '合伙人收入转入';

/** Every movement of money. Balances and ledgers are both made from these rows, so they always agree. */
export const movements = table<Movement>(() => [
  moved('wallet', 'IN', '300.00', '充值', 95),
  moved('wallet', 'OUT', '200.00', '提现', 90),
  moved('wallet', 'IN', '200.00', '提现退回', 88),
  moved('wallet', 'OUT', '300.00', '提现', 70),
  moved('wallet', 'IN', '2000.00', '充值', 64),
  moved('wallet', 'OUT', '268.00', '小保养套餐', 58),
  ...Array.from({ length: 24 }, (_, i) => moved('wallet', 'OUT', (9.9 + i).toFixed(2), ['洗车', '停车缴费', '车载香薰'][i % 3]!, 50 - i * 2)),
  moved('wallet', 'IN', '1500.00', '充值', 1),
  moved('red', 'IN', '188.00', '邀请好友奖励', 30),
  moved('red', 'IN', '66.60', '签到红包', 12),
  moved('red', 'OUT', '20.00', '商城抵扣', 6),
  moved('coin', 'IN', '12.35', '零钱转入', 20),
  ...Array.from({ length: 15 }, (_, i) => moved('coin', 'IN', '0.12', '零钱收益', 15 - i)),
  moved('bamboo', 'IN', '50000', '购买红包', 40),
  moved('bamboo', 'OUT', '8800', '赠送好友', 9),
  moved('points', 'IN', '320', '消费得积分', 33),
  moved('points', 'OUT', '100', '兑换车载香薰', 5),
  { user: accounts.merchant, purse: 'wallet', evt: 'IN', amount: '860.00', tip: '充值', time: timeText(10) },
  ...shopFriends.map(({ daysAgo }) => moved('red', 'IN', '5.00', '邀请好友奖励', daysAgo, accounts.merchant)),
  ...shopFriends.filter(({ isPartner }) => !isPartner).map(({ daysAgo }) => moved('income', 'IN', FRIEND.yuan.toFixed(2), FRIEND.tip, daysAgo - FRIEND.days, accounts.merchant)),
  ...transfers.map(([yuan, daysAgo]) => ofPartner('wallet', 'IN', yuan, FROM_INCOME, daysAgo)),
  ofPartner('wallet', 'OUT', 4100, '车险续保', 40),
  ofPartner('wallet', 'IN', 3000, '充值', 12),
  ofPartner('red', 'IN', 75, '邀请好友奖励', 105),
  ...earnings.map(([tip, yuan, daysAgo]) => ofPartner('income', 'IN', yuan, tip, daysAgo)),
  ...transfers.map(([yuan, daysAgo]) => ofPartner('income', 'OUT', yuan, TO_WALLET, daysAgo)),
  ...awaited.map(([tip, yuan, daysAgo, inDays]) => ({ ...ofPartner('income', 'IN', yuan, tip, -inDays), earned: timeText(daysAgo) })),
  ...([['新用户注册并认证车辆', 10, 48], ['新用户加入Sorbel', 20, 41], ['激活Vantrel记录仪', 50, 33], ['服务商年费套餐', 200, 20], ['新用户注册并认证车辆', 10, 6]] as const)
    .map(([tip, count, daysAgo]) => moved('points', 'IN', String(count), tip, daysAgo, accounts.partner)),
]);

const isAwaited = ({ earned, time }: Movement) => earned !== undefined && time > timeText();
/** Whose money it is; the account may be closed by now. */
type Owner = Pick<User, 'guid'>;
const all = (user: Owner | undefined, purse: Purse) => movements.filter(row => row.user === user?.guid && row.purse === purse).sort((a, b) => a.time < b.time ? -1 : a.time > b.time ? 1 : 0);
export const of = (user: Owner | undefined, purse: Purse) => all(user, purse).filter(row => !isAwaited(row));
/** Income that is not credited yet, the next to come first. */
export const awaitedIncome = (user?: User) => all(user, 'income').filter(isAwaited);
export const total = (rows: Movement[], evt: 'IN' | 'OUT') => rows.filter(row => row.evt === evt).reduce((sum, row) => sum.plus(row.amount), new Big(0));
export const balance = (user: Owner | undefined, purse: Purse) => {
  const rows = of(user, purse);
  return total(rows, 'IN').minus(total(rows, 'OUT'));
};
export const move = (user: Owner, purse: Purse, evt: 'IN' | 'OUT', amount: Big | number | string, tip: string) =>
  movements.push({ user: user.guid, purse, evt, amount: purse === 'bamboo' || purse === 'points' ? String(amount) : new Big(amount).toFixed(2), tip, time: timeText() });

/** An order and its money. */
export interface Bill {
  number: string;
  user: string;
  amount: string;
  /** What the red packets pay of the order, in yuan; the amount is what is left. */
  red: string;
  name: string;
  goods: string;
  way: string;
  time: string;
  paid: boolean;
  /** What has been given back, in yuan, by the part of the order that it was for. */
  refunds: Record<string, string>;
  settle: () => void;
}
export const bills = table<Bill>(() => []);
/** Those of orders that were there at the start. */
const earlierBills = table<Bill>(() => []);
export const billOf = (number: string) => [...bills, ...earlierBills].find(bill => bill.number === number);

/** What somebody has bought and not given back whole. Filling one's own purse is no purchase. */
export const boughtBy = (guid: string) => [...earlierBills, ...bills].filter(({ user, paid, refunds, name }) => user === guid && paid && !('' in refunds) && !['充值', '购买红包'].includes(name));

/** This user has paid it. Whatever else would be wrong with the same order by now, that comes first. */
export const hasPaid = (user: User | undefined, number = '') => billOf(number)?.paid === true && billOf(number)!.user === user?.guid;

const WECHAT = { appid: 'wx-mirelo', mch_id: '1900000109' };

export interface Charge {
  amount: Big | number | string;
  name: string;
  goods: string;
  /** The order's own number, where it has one already; else it gets one. */
  number?: string;
  /** When the order was made, where that was before its bill. */
  made?: number;
  /** What the red packets pay besides, in yuan. They are spent when the order is paid. */
  red?: Big | number | string;
  /** Runs once, when the money is there. */
  settle?: () => void;
}

/** Makes an order's bill, signed for the way in which it is to be paid. Asked again, it signs the same bill, unless that is paid. */
export function charge(user: User, { amount, name, goods, number: own, made = Date.now(), red = 0, settle = () => {} }: Charge, way = 'BAGEPAY') {
  const number = own || `${Date.now()}${two(bills.length % 100)}`;
  let bill = billOf(number);
  if (bill && (bill.user !== user.guid || bill.goods !== goods)) return refuse('订单不存在');
  if (bill?.paid) return refuse('订单已支付');
  if (balance(user, 'red').lt(red)) return refuse('红包余额不足');
  if (!bill) bills.push(bill = { number, user: user.guid, paid: false, refunds: {} } as Bill);
  Object.assign(bill, { amount: new Big(amount).toFixed(2), red: new Big(red).toFixed(2), name, goods, way, time: timeText(), settle });
  const order_info = way === 'WXPAY'
    ? { ...WECHAT, prepay_id: number, nonce_str: number.slice(-8) }
    : String(new URLSearchParams({ app_id: 'mirelo', out_trade_no: number, subject: name, total_amount: bill.amount, sign: 'standin' }));
  return { orderNum: number, payMoney: bill.amount, goodsName: name, orderTime: textOf(made), goods, order_info, grow: '0', bam: '0', shareGrown: '0', shareBam: '0' };
}

/** The bill of an order that was paid some days ago, for the first rows of a table: without it the order couldn't be refunded. */
export function paidBefore(user: string, number: string, { amount, name, goods, red = 0 }: Charge, way: string, daysAgo: number) {
  earlierBills.push({ number, user, amount: new Big(amount).toFixed(2), red: new Big(red).toFixed(2), name, goods, way, time: timeText(daysAgo), paid: true, refunds: {}, settle() {} });
}

/** An order is paid; or it is over without money: cancelled, run out, or given back whole. */
type OrderNews = 'paid' | 'over';
const followers: ((number: string, now: OrderNews) => void)[] = [];
/** Hears what becomes of every order. */
export const followOrders = (follow: typeof followers[number]) => { followers.push(follow); };
const tellOrder = (number: string, now: OrderNews) => followers.forEach(follow => follow(number, now));

/** The money has come, by this way. Coming twice changes nothing. */
export function settleBill(number: string, way: string) {
  const bill = billOf(number);
  if (!bill) return false;
  if (bill.paid) return true;
  const user = users.find(one => one.guid === bill.user)!;
  if (balance(user, 'red').lt(bill.red)) return false;
  Object.assign(bill, { paid: true, way, time: timeText() });
  if (Number(bill.red)) move(user, 'red', 'OUT', bill.red, `${bill.name}抵扣`);
  bill.settle();
  tellOrder(number, 'paid');
  return true;
}

/** Pays from the wallet what the order costs, whatever the page says. Gives the reason when it can't. */
export function payFromWallet(user: User, number: string) {
  const bill = billOf(number);
  if (bill?.user !== user.guid) return '订单不存在';
  if (bill.paid) return '订单已支付';
  if (balance(user, 'wallet').lt(bill.amount)) return '余额不足';
  if (!settleBill(number, 'BAGEPAY')) return '红包余额不足';
  if (Number(bill.amount)) move(user, 'wallet', 'OUT', bill.amount, bill.name);
  return undefined;
}

/** A cancelled order can't be paid any more. */
export function cancelBill(number: string) {
  const bill = billOf(number);
  if (bill?.paid) return;
  if (bill) bills.splice(bills.indexOf(bill), 1);
  tellOrder(number, 'over');
}

interface Refund {
  /** In yuan; all that was paid when left out. */
  amount?: Big | number | string;
  /** Which part of the order the money is for, where parts are given back one by one. */
  part?: string;
  /** Into the wallet, however it was paid. */
  toWallet?: boolean;
}

/** Gives a paid order's money back, the way it came. False when there is nothing left to give back. */
export function refund(number: string, { amount, part = '', toWallet = false }: Refund = {}) {
  const bill = billOf(number);
  if (!bill?.paid || part in bill.refunds || '' in bill.refunds) return false;
  const given = Object.values(bill.refunds).reduce((sum, one) => sum.plus(one), new Big(0));
  const left = new Big(bill.amount).minus(given);
  const back = amount === undefined ? left : new Big(amount);
  if (back.gt(left)) return false;
  bill.refunds[part] = back.toFixed(2);
  const user = { guid: bill.user };
  if (back.gt(0) && (toWallet || bill.way === 'BAGEPAY')) move(user, 'wallet', 'IN', back, `${bill.name}退款`);
  if (!part && Number(bill.red)) move(user, 'red', 'IN', bill.red, `${bill.name}退款`);
  if (!part || back.eq(left)) tellOrder(number, 'over');
  return true;
}
