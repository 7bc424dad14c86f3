import Big from 'big.js';
import type { UserService } from '@/widget/script/url';
import { type Handlers, refuse } from './answers';
import { holdings, shareCities } from './city-shares';
import { registerCases } from './decisions';
import { CITY_TIP, INVITATION_INCOME, EARNED_PER_SHARE } from './example-earnings';
import { subscribeToInvitees } from './invitee-events';
import { awaitedIncomeOf, balance, FROM_INCOME, addMovement, type Movement, movements, movementsOf, timeText, TO_WALLET, sumMovements } from './money';
import { isAmount, isPage, monthLedger, newestMovements, pageOrRefusal } from './wallet';
import { type User, users } from './world';

const incomeOf = (user?: User) => movementsOf(user, 'income').filter(row => row.evt === 'IN');
const sumIncome = (rows: Movement[]) => sumMovements(rows, 'IN').toFixed(2);
const createPeriodFilter = (time: string) => (row: Movement) => row.time.startsWith(time);

function splitIncome(rows: Movement[]) {
  const sales = rows.filter(row => row.tip.startsWith('商城销售')), training = rows.filter(row => row.tip.startsWith('培训'));
  return { incomeTotal: sumIncome(rows), shopIncome: sumIncome(sales), memIncome: sumIncome(training), otherIncome: sumIncome(rows.filter(row => !sales.includes(row) && !training.includes(row))) };
}
const yesterdaysIncome = (user?: User) => incomeOf(user).filter(createPeriodFilter(timeText(1).slice(0, 10)));
const thisMonthsIncome = (user?: User) => incomeOf(user).filter(createPeriodFilter(timeText().slice(0, 7)));

/** The figures of the partner centre, in yuan. */
export const incomeFigures = (user?: User) => ({
  dayIncome: sumIncome(yesterdaysIncome(user)), monthIncome: sumIncome(thisMonthsIncome(user)), incomeTotal: sumIncome(incomeOf(user)),
  wait: sumIncome(awaitedIncomeOf(user)), income: balance(user, 'income').toFixed(2),
});

const cityRows = (user?: User) => incomeOf(user).filter(row => row.tip.startsWith(CITY_TIP)).reverse();
/** Earnings of the cities where the user holds shares, and the user's part; `undefined` without shares. */
export function cityIncome(user?: User) {
  const ownHoldings = holdings.filter(row => row.user === user?.guid);
  if (!ownHoldings.length) return undefined;
  const num = ownHoldings.reduce((all, row) => all + row.num, 0);
  const shares = shareCities.filter(city => ownHoldings.some(row => row.city_code === city.city_code)).reduce((all, city) => all + city.zong_num, 0);
  return { sum_income: EARNED_PER_SHARE.times(shares).toFixed(2), my_fix: sumMovements(cityRows(user), 'IN').toFixed(2), one_fix: EARNED_PER_SHARE.toFixed(2), num };
}

subscribeToInvitees((inviter, newStatus) => {
  if (newStatus === 'member' && inviter.isPartner) movements.push({ user: inviter.guid, purse: 'income', tip: INVITATION_INCOME.tip, evt: 'IN', amount: INVITATION_INCOME.yuan.toFixed(2), earnedAt: timeText(), time: timeText(-INVITATION_INCOME.days) });
});

function transferToWallet(user: User | undefined, money: string) {
  if (!user) return refuse('请先登录');
  if (!isAmount(money) || new Big(money).lte(0)) return refuse('请输入正确的转出金额');
  if (balance(user, 'income').lt(money)) return refuse('可转出金额不足');
  addMovement(user, 'income', 'OUT', money, TO_WALLET);
  addMovement(user, 'wallet', 'IN', money, FROM_INCOME);
  return { msg: '转出成功' };
}

/** Lets the panel credit awaited income at once. */
registerCases('合伙人待收入', () => users.flatMap(user => {
  const [nextIncome] = awaitedIncomeOf(user);
  return nextIncome ? [{
    id: `${nextIncome.user} ${nextIncome.time}`, title: `${user.name}：${nextIncome.tip}`, details: [`${nextIncome.amount}元`, `预计到账日期：${nextIncome.time}`],
    buttons: [{
      label: '现在到账',
      act() {
        movements.splice(movements.indexOf(nextIncome), 1);
        movements.push({ ...nextIncome, time: timeText() });
      },
    }],
  }] : [];
}));

export const incomeHandlers = {
  'Partner/yesterdayIncome': (_, { user }) => splitIncome(yesterdaysIncome(user)),
  'Partner/monthIncome': (_, { user }) => splitIncome(thisMonthsIncome(user)),
  'Partner/totalIncome': (_, { user }) => splitIncome(incomeOf(user)),
  'Partner/incomeList': ({ page }, { user }) => {
    const rows = newestMovements(user, 'income');
    const found = pageOrRefusal(rows, page);
    if (!isPage(found)) return found;
    return { ...found, total_in: sumIncome(rows), total_out: sumMovements(rows, 'OUT').toFixed(2), list: found.list.map(({ tip, amount, time, evt }) => ({ tip, income: amount, time, evt })) };
  },
  'Partner/monthMoneyList': ({ month }, { user }) => monthLedger(newestMovements(user, 'income'), 'income', { month }),
  'Partner/waitIncomeLog': ({ page }, { user }) => {
    const rows = awaitedIncomeOf(user);
    const found = pageOrRefusal(rows, page);
    return isPage(found) ? { ...found, total: sumIncome(rows), list: found.list.map(row => ({ tip: row.tip, income: row.amount, create_time: row.earnedAt!, fz_time: row.time.slice(0, 10) })) } : found;
  },
  'Money/waitIncomeMonth': (fields, { user }) => monthLedger(awaitedIncomeOf(user).map(row => ({ ...row, time: row.earnedAt! })).sort((a, b) => a.time < b.time ? 1 : -1), 'income', fields),
  'Partner/myIncome': (_, { user }) => ({ income: balance(user, 'income').toFixed(2) }),
  'Partner/moneyToWallet': ({ money }, { user }) => transferToWallet(user, money),
  'my/cityHolderFixed': (_, { user }) => {
    const info = cityIncome(user);
    if (!info) return refuse('您还不是城市股东');
    const rows = cityRows(user);
    const months = [...new Set(rows.map(row => row.time.slice(0, 7)))];
    return { info, list: [months.map(month => ({ time: month, list: rows.filter(createPeriodFilter(month)).map(({ tip, amount, time }) => ({ tip, income: amount, time })) }))] };
  },
} satisfies Partial<Handlers<UserService>>;
