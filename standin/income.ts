/** A partner's income: earned, awaited, and transferred to the wallet. */
import Big from 'big.js';
import type { UserService } from '@/widget/script/url';
import { holdings, shareCities } from './city-shares';
import { registerPendingDecisions } from './decisions';
import { CITY_TIP, INVITATION_INCOME, EARNED_PER_SHARE } from './example-earnings';
import { type Handlers, refuse } from './handlers';
import { subscribeToInvitees } from './invitee-events';
import {
  getAwaitedIncomeRows,
  calculateBalance,
  FROM_INCOME,
  addMovement,
  type Movement,
  movements,
  getMovements,
  TO_WALLET,
  sumMovements,
} from './money';
import { getTimeText, getDateText } from './times';
import { isAmount, isPage, getMonthLedger, getMovementsNewestFirst, getPageOrRefusal } from './wallet';
import { type User, users } from './world';

const getIncomeRows = (user?: User) => getMovements(user, 'income').filter(row => row.evt === 'IN');
const sumIncome = (rows: Movement[]) => sumMovements(rows, 'IN').toFixed(2);
const createPeriodFilter = (time: string) => (row: Movement) => row.time.startsWith(time);

function splitIncome(rows: Movement[]) {
  const sales = rows.filter(row => row.tip.startsWith('商城销售'));
  const training = rows.filter(row => row.tip.startsWith('培训'));
  return {
    incomeTotal: sumIncome(rows),
    shopIncome: sumIncome(sales),
    memIncome: sumIncome(training),
    otherIncome: sumIncome(rows.filter(row => !sales.includes(row) && !training.includes(row))),
  };
}
const getYesterdaysIncomeRows = (user?: User) => getIncomeRows(user).filter(createPeriodFilter(getDateText(1)));
const getThisMonthsIncomeRows = (user?: User) =>
  getIncomeRows(user).filter(createPeriodFilter(getTimeText().slice(0, 7)));

/**
 * The partner centre's figures in yuan: income of yesterday, this month and in all, what is awaited, and the balance.
 */
export const getIncomeFigures = (user?: User) => ({
  dayIncome: sumIncome(getYesterdaysIncomeRows(user)),
  monthIncome: sumIncome(getThisMonthsIncomeRows(user)),
  incomeTotal: sumIncome(getIncomeRows(user)),
  wait: sumIncome(getAwaitedIncomeRows(user)),
  income: calculateBalance(user, 'income').toFixed(2),
});

const getCityIncomeRows = (user?: User) =>
  getIncomeRows(user)
    .filter(row => row.tip.startsWith(CITY_TIP))
    .reverse();
/** Earnings of the cities where the user holds shares, and the user's part; `undefined` without shares. */
export function findCityShareFigures(user?: User) {
  const ownHoldings = holdings.filter(row => row.user === user?.guid);
  if (!ownHoldings.length) return undefined;
  const num = ownHoldings.reduce((all, row) => all + row.num, 0);
  const shares = shareCities
    .filter(city => ownHoldings.some(row => row.city_code === city.city_code))
    .reduce((all, city) => all + city.zong_num, 0);
  return {
    sum_income: EARNED_PER_SHARE.times(shares).toFixed(2),
    my_fix: sumMovements(getCityIncomeRows(user), 'IN').toFixed(2),
    one_fix: EARNED_PER_SHARE.toFixed(2),
    num,
  };
}

subscribeToInvitees((inviter, newStatus) => {
  if (newStatus === 'member' && inviter.isPartner)
    movements.push({
      user: inviter.guid,
      purse: 'income',
      tip: INVITATION_INCOME.tip,
      evt: 'IN',
      amount: INVITATION_INCOME.yuan.toFixed(2),
      earnedAt: getTimeText(),
      time: getTimeText(-INVITATION_INCOME.days),
    });
});

function transferToWallet(user: User | undefined, money: string) {
  if (!user) return refuse('请先登录');
  if (!isAmount(money) || new Big(money).lte(0)) return refuse('请输入正确的转出金额');
  if (calculateBalance(user, 'income').lt(money)) return refuse('可转出金额不足');
  addMovement(user, 'income', 'OUT', money, TO_WALLET);
  addMovement(user, 'wallet', 'IN', money, FROM_INCOME);
  return { msg: '转出成功' };
}

/** Lets the panel credit awaited income at once. */
registerPendingDecisions('合伙人待收入', () =>
  users.flatMap(user => {
    const [nextIncome] = getAwaitedIncomeRows(user);
    if (!nextIncome) return [];
    return [
      {
        id: `${nextIncome.user} ${nextIncome.time}`,
        title: `${user.name}：${nextIncome.tip}`,
        details: [`${nextIncome.amount}元`, `预计到账日期：${nextIncome.time}`],
        buttons: [
          {
            label: '现在到账',
            act() {
              movements.splice(movements.indexOf(nextIncome), 1);
              movements.push({ ...nextIncome, time: getTimeText() });
            },
          },
        ],
      },
    ];
  }),
);

export const incomeHandlers = {
  'Partner/yesterdayIncome': (_, { user }) => splitIncome(getYesterdaysIncomeRows(user)),
  'Partner/monthIncome': (_, { user }) => splitIncome(getThisMonthsIncomeRows(user)),
  'Partner/totalIncome': (_, { user }) => splitIncome(getIncomeRows(user)),
  'Partner/incomeList': ({ page }, { user }) => {
    const rows = getMovementsNewestFirst(user, 'income');
    const found = getPageOrRefusal(rows, page);
    if (!isPage(found)) return found;
    return {
      ...found,
      total_in: sumIncome(rows),
      total_out: sumMovements(rows, 'OUT').toFixed(2),
      list: found.list.map(({ tip, amount, time, evt }) => ({ tip, income: amount, time, evt })),
    };
  },
  'Partner/monthMoneyList': ({ month }, { user }) =>
    getMonthLedger(getMovementsNewestFirst(user, 'income'), 'income', { month }),
  'Partner/waitIncomeLog': ({ page }, { user }) => {
    const rows = getAwaitedIncomeRows(user);
    const found = getPageOrRefusal(rows, page);
    if (!isPage(found)) return found;
    return {
      ...found,
      total: sumIncome(rows),
      list: found.list.map(row => ({
        tip: row.tip,
        income: row.amount,
        create_time: row.earnedAt!,
        fz_time: row.time.slice(0, 10),
      })),
    };
  },
  'Money/waitIncomeMonth': (fields, { user }) =>
    getMonthLedger(
      getAwaitedIncomeRows(user)
        .map(row => ({ ...row, time: row.earnedAt! }))
        .sort((a, b) => (a.time < b.time ? 1 : -1)),
      'income',
      fields,
    ),
  'Partner/myIncome': (_, { user }) => ({ income: calculateBalance(user, 'income').toFixed(2) }),
  'Partner/moneyToWallet': ({ money }, { user }) => transferToWallet(user, money),
  'my/cityHolderFixed': (_, { user }) => {
    const info = findCityShareFigures(user);
    if (!info) return refuse('您还不是城市股东');
    const rows = getCityIncomeRows(user);
    const months = [...new Set(rows.map(row => row.time.slice(0, 7)))];
    return {
      info,
      list: [
        months.map(month => ({
          time: month,
          list: rows.filter(createPeriodFilter(month)).map(({ tip, amount, time }) => ({ tip, income: amount, time })),
        })),
      ],
    };
  },
} satisfies Partial<Handlers<UserService>>;
