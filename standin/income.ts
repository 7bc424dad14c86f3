import Big from 'big.js';
import type { UserService } from '@/widget/script/url';
import { type Answers, refuse } from './answers';
import { holdings, shareCities } from './city-shares';
import { decidable } from './decisions';
import { CITY_TIP, FRIEND, SHARE_EARNED } from './earnings';
import { awaitedIncome, balance, FROM_INCOME, move, type Movement, movements, of, timeText, TO_WALLET, total } from './money';
import { followRecruits } from './recruits';
import { isAmount, isPage, monthLedger, newest, pageOf } from './wallet';
import { type User, users } from './world';

const earned = (user?: User) => of(user, 'income').filter(row => row.evt === 'IN');
const sum = (rows: Movement[]) => total(rows, 'IN').toFixed(2);
const since = (time: string) => (row: Movement) => row.time.startsWith(time);

function split(rows: Movement[]) {
  const sales = rows.filter(row => row.tip.startsWith('商城销售')), training = rows.filter(row => row.tip.startsWith('培训'));
  return { incomeTotal: sum(rows), shopIncome: sum(sales), memIncome: sum(training), otherIncome: sum(rows.filter(row => !sales.includes(row) && !training.includes(row))) };
}
const yesterday = (user?: User) => earned(user).filter(since(timeText(1).slice(0, 10)));
const thisMonth = (user?: User) => earned(user).filter(since(timeText().slice(0, 7)));

/** The figures of the partner centre, in yuan. */
export const incomeFigures = (user?: User) => ({
  dayIncome: sum(yesterday(user)), monthIncome: sum(thisMonth(user)), incomeTotal: sum(earned(user)),
  wait: sum(awaitedIncome(user)), income: balance(user, 'income').toFixed(2),
});

const cityRows = (user?: User) => earned(user).filter(row => row.tip.startsWith(CITY_TIP)).reverse();
/** What the user's cities have earned, and what of it came to the user. Nothing for those who hold no share. */
export function cityIncome(user?: User) {
  const held = holdings.filter(row => row.user === user?.guid);
  if (!held.length) return undefined;
  const num = held.reduce((all, row) => all + row.num, 0);
  const shares = shareCities.filter(city => held.some(row => row.city_code === city.city_code)).reduce((all, city) => all + city.zong_num, 0);
  return { sum_income: SHARE_EARNED.times(shares).toFixed(2), my_fix: total(cityRows(user), 'IN').toFixed(2), one_fix: SHARE_EARNED.toFixed(2), num };
}

followRecruits((leader, step) => {
  if (step === 'member' && leader.isPartner) movements.push({ user: leader.guid, purse: 'income', tip: FRIEND.tip, evt: 'IN', amount: FRIEND.yuan.toFixed(2), earned: timeText(), time: timeText(-FRIEND.days) });
});

function transfer(user: User | undefined, money: string) {
  if (!user) return refuse('请先登录');
  if (!isAmount(money) || new Big(money).lte(0)) return refuse('请输入正确的转出金额');
  if (balance(user, 'income').lt(money)) return refuse('可转出金额不足');
  move(user, 'income', 'OUT', money, TO_WALLET);
  move(user, 'wallet', 'IN', money, FROM_INCOME);
  return { msg: '转出成功' };
}

/** The company can pay out before the day has come. */
decidable('合伙人待收入', () => users.flatMap(user => {
  const [next] = awaitedIncome(user);
  return next ? [{
    id: `${next.user} ${next.time}`, title: `${user.name}：${next.tip}`, details: [`${next.amount}元`, `预计到账日期：${next.time}`],
    buttons: [{
      label: '现在到账',
      act() {
        movements.splice(movements.indexOf(next), 1);
        movements.push({ ...next, time: timeText() });
      },
    }],
  }] : [];
}));

export const incomeAnswers = {
  'Partner/yesterdayIncome': (_, { user }) => split(yesterday(user)),
  'Partner/monthIncome': (_, { user }) => split(thisMonth(user)),
  'Partner/totalIncome': (_, { user }) => split(earned(user)),
  'Partner/incomeList': ({ page }, { user }) => {
    const rows = newest(user, 'income');
    const found = pageOf(rows, page);
    if (!isPage(found)) return found;
    return { ...found, total_in: sum(rows), total_out: total(rows, 'OUT').toFixed(2), list: found.list.map(({ tip, amount, time, evt }) => ({ tip, income: amount, time, evt })) };
  },
  'Partner/monthMoneyList': ({ month }, { user }) => monthLedger(newest(user, 'income'), 'income', { month }),
  'Partner/waitIncomeLog': ({ page }, { user }) => {
    const rows = awaitedIncome(user);
    const found = pageOf(rows, page);
    return isPage(found) ? { ...found, total: sum(rows), list: found.list.map(row => ({ tip: row.tip, income: row.amount, create_time: row.earned!, fz_time: row.time.slice(0, 10) })) } : found;
  },
  'Money/waitIncomeMonth': (sent, { user }) => monthLedger(awaitedIncome(user).map(row => ({ ...row, time: row.earned! })).sort((a, b) => a.time < b.time ? 1 : -1), 'income', sent),
  'Partner/myIncome': (_, { user }) => ({ income: balance(user, 'income').toFixed(2) }),
  'Partner/moneyToWallet': ({ money }, { user }) => transfer(user, money),
  'my/cityHolderFixed': (_, { user }) => {
    const info = cityIncome(user);
    if (!info) return refuse('您还不是城市股东');
    const rows = cityRows(user);
    const months = [...new Set(rows.map(row => row.time.slice(0, 7)))];
    return { info, list: [months.map(month => ({ time: month, list: rows.filter(since(month)).map(({ tip, amount, time }) => ({ tip, income: amount, time })) }))] };
  },
} satisfies Partial<Answers<UserService>>;
