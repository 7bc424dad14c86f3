import Big from 'big.js';
import { accounts, table, type User } from './world';

/** Everything that a user can own an amount of. */
export type Purse = 'wallet' | 'red' | 'coin' | 'bamboo' | 'points';
export interface Movement { user: string; purse: Purse; tip: string; evt: 'IN' | 'OUT'; amount: string; time: string }

const two = (number: number) => String(number).padStart(2, '0');
/** 2026-12-08 09:05:03, so many days ago. */
export function timeText(daysAgo = 0) {
  const date = new Date(Date.now() - daysAgo * 86_400_000);
  return `${date.getFullYear()}-${two(date.getMonth() + 1)}-${two(date.getDate())} ${two(date.getHours())}:${two(date.getMinutes())}:${two(date.getSeconds())}`;
}

const moved = (purse: Purse, evt: 'IN' | 'OUT', amount: string, tip: string, daysAgo: number): Movement =>
  ({ user: accounts.owner, purse, evt, amount, tip, time: timeText(daysAgo) });

/** Every movement of money, the oldest first. Balances and ledgers are both made from these rows, so they always agree. */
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
]);

export const of = (user: User | undefined, purse: Purse) => movements.filter(row => row.user === user?.guid && row.purse === purse);
export const total = (rows: Movement[], evt: 'IN' | 'OUT') => rows.filter(row => row.evt === evt).reduce((sum, row) => sum.plus(row.amount), new Big(0));
export const balance = (user: User | undefined, purse: Purse) => {
  const rows = of(user, purse);
  return total(rows, 'IN').minus(total(rows, 'OUT'));
};
export const move = (user: User, purse: Purse, evt: 'IN' | 'OUT', amount: Big | number | string, tip: string) =>
  movements.push({ user: user.guid, purse, evt, amount: purse === 'bamboo' || purse === 'points' ? String(amount) : new Big(amount).toFixed(2), tip, time: timeText() });

/** An order that waits for its money. */
export interface Bill { number: string; user: string; amount: string; name: string; goods: string; way: string; time: string; paid: boolean; settle: () => void }
export const bills = table<Bill>(() => []);

const WECHAT = { appid: 'wx-mirelo', mch_id: '1900000109' };

/** Makes an order as the app gets it, signed for the way it is to be paid. `settle` runs once the money is there. */
export function charge(user: User, { amount, name, goods, settle = () => {} }: { amount: Big | number | string; name: string; goods: string; settle?: () => void }, way = 'BAGEPAY') {
  const number = `${Date.now()}${two(bills.length % 100)}`;
  const bill: Bill = { number, user: user.guid, amount: new Big(amount).toFixed(2), name, goods, way, time: timeText(), paid: false, settle };
  bills.push(bill);
  const order_info = way === 'WXPAY'
    ? { ...WECHAT, prepay_id: number, nonce_str: number.slice(-8) }
    : String(new URLSearchParams({ app_id: 'mirelo', out_trade_no: number, subject: name, total_amount: bill.amount, sign: 'standin' }));
  return { orderNum: number, payMoney: bill.amount, goodsName: name, orderTime: bill.time, goods, order_info, grow: '0', bam: '0', shareGrown: '0', shareBam: '0' };
}

/** The money has come. Coming twice changes nothing. */
export function settleBill(number: string) {
  const bill = bills.find(one => one.number === number);
  if (!bill) return false;
  if (!bill.paid) {
    Object.assign(bill, { paid: true, time: timeText() });
    bill.settle();
  }
  return true;
}

/** Pays from the wallet what the order costs, whatever the page says. Gives the reason when it can't. */
export function payFromWallet(user: User, number: string) {
  const bill = bills.find(one => one.number === number && one.user === user.guid);
  if (!bill) return '订单不存在';
  if (bill.paid) return '订单已支付';
  if (balance(user, 'wallet').lt(bill.amount)) return '余额不足';
  move(user, 'wallet', 'OUT', bill.amount, bill.name);
  settleBill(number);
  return undefined;
}
