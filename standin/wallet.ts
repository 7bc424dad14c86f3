/** The wallet page: top-ups, withdrawals, bank cards and lists of movements. */
import Big from 'big.js';
import type { BankCard, WithdrawalRecord } from '@/screens/account/wallet/requests';
import type { UserService } from '@/widget/script/url';
import { registerPendingDecisions, createReviewButtons } from './decisions';
import { type Handlers, refuse, slicePage } from './handlers';
import { sendToInbox } from './inbox';
import { md5 } from './md5';
import {
  calculateBalance,
  bills,
  prepareBill,
  addMovement,
  type Movement,
  getMovements,
  type Purse,
  sumMovements,
} from './money';
import { WARRIOR_DEPOSIT_YUAN, PARTNER_PRICE_YUAN } from './partner-prices';
import { getResidentCityFields } from './signatures';
import { getTimeText, getDateText } from './times';
import { demoGuids, createResettableRows, update, type User, users } from './world';

const PAGE_SIZE = 12;
/** A page of rows, or a refusal: status 201 if there are no rows at all, 202 if this page has none. */
export function getPageOrRefusal<Row>(rows: Row[], page: string) {
  const list = slicePage(rows, page, PAGE_SIZE);
  return list.length ? { page: Number(page), list } : rows.length ? refuse('没有更多了', 202) : refuse('暂无数据');
}
export const isPage = <Result extends object>(
  pageOrRefusal: Result,
): pageOrRefusal is Exclude<Result, ReturnType<typeof refuse>> => 'list' in pageOrRefusal;

const isCountPurse = (purse: Purse) => purse === 'bamboo' || purse === 'points';
const formatAmount = (amount: Big, purse: Purse) => (isCountPurse(purse) ? amount.toString() : amount.toFixed(2));
export const getMovementsNewestFirst = (user: User | undefined, purse: Purse) => getMovements(user, purse).reverse();
const getTotals = (rows: Movement[], purse: Purse) => ({
  totalIn: formatAmount(sumMovements(rows, 'IN'), purse),
  totalOut: formatAmount(sumMovements(rows, 'OUT'), purse),
});

function getLedgerPage(user: User | undefined, purse: Purse, amount: 'money' | 'income' | 'point', page: string) {
  const rows = getMovementsNewestFirst(user, purse);
  const found = getPageOrRefusal(rows, page);
  if (!isPage(found)) return found;
  return {
    ...found,
    ...getTotals(rows, purse),
    list: found.list.map(row => ({ tip: row.tip, evt: row.evt, ct_time: row.time, [amount]: row.amount })),
  };
}

/** A month's movements by day, with totals. `movements` come newest first; `month` is 2026-8 or 2026-08. */
export function getMonthLedger(movements: Movement[], purse: Purse, { month, page }: { month: string; page?: string }) {
  const [year, number = ''] = month.split('-');
  const rows = movements.filter(row => row.time.startsWith(`${year}-${number.padStart(2, '0')}-`));
  const found = page || !rows.length ? getPageOrRefusal(rows, page || '1') : { list: rows };
  if (!isPage(found)) return found;
  const days = [...new Set(found.list.map(row => row.time.slice(0, 10)))];
  return {
    ...getTotals(rows, purse),
    list: days.map(date => {
      const ofDay = rows.filter(row => row.time.startsWith(date));
      const { totalIn: imoney, totalOut: omoney } = getTotals(ofDay, purse);
      const data = found.list
        .filter(row => row.time.startsWith(date))
        .map(row => ({ tip: row.tip, evt: row.evt, money: row.amount, ct_time: row.time }));
      return { date, imoney, omoney, data };
    }),
  };
}

const cards = createResettableRows<BankCard & { user: string }>(() => [
  { id: '1', user: demoGuids.owner, bank_name: '招商银行', bank_num: '6214830288886666', user_name: '林知夏' },
  { id: '2', user: demoGuids.owner, bank_name: '工商银行', bank_num: '6222024402001234567', user_name: '林知夏' },
]);
export const hasCard = (user?: User) => cards.some(card => card.user === user?.guid);
const findOwnCard = (user: User | undefined, id: string) =>
  cards.find(card => card.id === id && card.user === user?.guid);

/** Withdrawals, the oldest first. */
const withdrawals = createResettableRows<WithdrawalRecord & { user: string; purse: Purse }>(() => [
  {
    user: demoGuids.owner,
    purse: 'wallet',
    get_money: '200.00',
    submitTime: getTimeText(90),
    get_time: getTimeText(88),
    withdraw_num: '6222024402001234567',
    about: '持卡人姓名与实名信息不符',
    is_get: 'FAIL',
    get_type: 'YHK',
  },
  {
    user: demoGuids.owner,
    purse: 'wallet',
    get_money: '300.00',
    submitTime: getTimeText(70),
    get_time: getTimeText(68),
    withdraw_num: '6214830288886666',
    about: '',
    is_get: 'YES',
    get_type: 'YHK',
  },
]);
const getWithdrawals = (user: User | undefined, purse: Purse) =>
  withdrawals.filter(row => row.user === user?.guid && row.purse === purse).reverse();

registerPendingDecisions('提现', () =>
  withdrawals.flatMap((row, index) => {
    const user = users.find(one => one.guid === row.user);
    if (!user || row.is_get !== 'NO') return [];
    const endWithdrawal = (is_get: 'YES' | 'FAIL', about: string, msg: string) => {
      update(row, { is_get, about, get_time: getTimeText() });
      sendToInbox(user.guid, msg);
    };
    return [
      {
        id: String(index),
        title: `${user.name}：${row.get_money}元`,
        details: [row.purse === 'red' ? '红包' : '钱包', `银行卡 ${row.withdraw_num}`],
        buttons: createReviewButtons(
          () => endWithdrawal('YES', '', '您的提现申请已到账，请查收。'),
          reason => {
            addMovement(user, row.purse, 'IN', row.get_money, '提现退回');
            endWithdrawal('FAIL', reason, `您的提现申请未通过：${reason}`);
          },
        ),
      },
    ];
  }),
);

const MIN_WITHDRAWAL_YUAN = 100;
const MAX_AMOUNT_YUAN = 5000;
const signPrefix = process.env.VITE_WITHDRAWAL_PREFIX || 'demo-';
const signAmount = ({ guid }: User, money: string) => md5(signPrefix + guid + money);
export const isAmount = (money: string) => /^\d+(\.\d{1,2})?$/.test(money);

function withdraw(
  user: User | undefined,
  purse: Purse,
  { money, moneyGone, sign }: { money: string; moneyGone: string; sign: string },
) {
  if (!user || sign !== signAmount(user, money)) return refuse('签名不正确');
  if (!isAmount(money) || Number(money) < MIN_WITHDRAWAL_YUAN || Number(money) > MAX_AMOUNT_YUAN)
    return refuse('提现金额不正确');
  if (!cards.some(card => card.user === user.guid && card.bank_num === moneyGone)) return refuse('银行卡不存在');
  if (calculateBalance(user, purse).lt(money)) return refuse('余额不足');
  addMovement(user, purse, 'OUT', money, '提现');
  const now = getTimeText();
  withdrawals.push({
    user: user.guid,
    purse,
    get_money: new Big(money).toFixed(2),
    submitTime: now,
    get_time: now,
    withdraw_num: moneyGone,
    about: '',
    is_get: 'NO',
    get_type: 'YHK',
  });
  return { msg: '提现申请已提交' };
}

const RECHARGE = '充值';
const BAMBOO_PER_YUAN = 1000;
const isCount = (number: string) => /^[1-9]\d*$/.test(number);

/** Takes bamboo to give away; returns the refusal if it can't. */
function spendBamboo(user: User | undefined, number: string, tip: string) {
  if (!user) return refuse('请先登录');
  if (!isCount(number)) return refuse('红包个数不正确');
  if (calculateBalance(user, 'bamboo').lt(number)) return refuse('红包个数不足');
  addMovement(user, 'bamboo', 'OUT', number, tip);
  return undefined;
}

function getCoinPurse(user?: User) {
  const interest = getMovements(user, 'coin').filter(row => row.tip === '零钱收益');
  const yesterday = getDateText(1);
  return {
    coin_purse: calculateBalance(user, 'coin').toNumber(),
    total_fix: sumMovements(interest, 'IN').toNumber(),
    yesterday_fix: sumMovements(
      interest.filter(row => row.time.startsWith(yesterday)),
      'IN',
    ).toNumber(),
  };
}

export const walletHandlers = {
  'My/zova': (_, { user }) => ({
    mJin: calculateBalance(user, 'wallet').toFixed(2),
    new_redPaper: calculateBalance(user, 'red').toFixed(2),
    bamboo: calculateBalance(user, 'bamboo').toNumber(),
    hhrPrice: PARTNER_PRICE_YUAN,
    hhrIntro: '成为合伙人，享受推广收益',
    ysPrice: WARRIOR_DEPOSIT_YUAN,
    ysIntro: '加入勇士组，一起推广。考核通过后退回',
    ...getResidentCityFields(user),
  }),
  'Money/addMoney': ({ money, payType }, { user }) => {
    if (!user) return refuse('请先登录');
    if (!isAmount(money) || Number(money) <= 0 || Number(money) > MAX_AMOUNT_YUAN) return refuse('充值金额不正确');
    return prepareBill(
      user,
      {
        amount: money,
        name: RECHARGE,
        goodsCode: 'CHONG',
        onPaid: () => addMovement(user, 'wallet', 'IN', money, RECHARGE),
      },
      payType,
    );
  },
  'Money/moneyAddList': ({ page }, { user }) => {
    const findBill = (time: string) =>
      bills.find(bill => bill.user === user?.guid && bill.goodsCode === 'CHONG' && bill.time === time);
    const found = getPageOrRefusal(
      getMovementsNewestFirst(user, 'wallet').filter(row => row.tip === RECHARGE),
      page,
    );
    if (!isPage(found)) return found;
    return {
      list: found.list.map(({ time, amount }) => ({
        pay_type: findBill(time)?.payWay ?? 'ALIPAY',
        in_time: time,
        money: amount,
      })),
    };
  },

  'My/listBank': (_, { user }) => ({ list: cards.filter(card => card.user === user?.guid) }),
  'My/queryBank': ({ id }, { user }) => findOwnCard(user, id) ?? refuse('银行卡不存在'),
  'My/setBank': ({ bankNum, bankName, userName }, { user }) => {
    if (!user || !/^[\d ]{8,30}$/.test(bankNum)) return refuse('银行卡号不正确');
    cards.push({
      id: String(Date.now()),
      user: user.guid,
      bank_name: bankName,
      bank_num: bankNum,
      user_name: userName,
    });
    return { msg: '添加成功' };
  },
  'My/delBank': ({ id }, { user }) => {
    const card = findOwnCard(user, id);
    if (!card) return refuse('银行卡不存在');
    cards.splice(cards.indexOf(card), 1);
    return { msg: '删除成功' };
  },
  'Money/cash': (fields, { user }) => withdraw(user, 'wallet', fields),
  'Money/redPaperCash': (fields, { user }) => withdraw(user, 'red', fields),
  'Money/moneyGetList': ({ page }, { user }) => getPageOrRefusal(getWithdrawals(user, 'wallet'), page),
  'Money/redPaperGetList ': ({ page }, { user }) => getPageOrRefusal(getWithdrawals(user, 'red'), page),

  'Money/moneylist': ({ page }, { user }) => getLedgerPage(user, 'wallet', 'money', page),
  'Money/bamlist': ({ page }, { user }) => getLedgerPage(user, 'bamboo', 'income', page),
  'money/new_redPaperlist ': ({ page }, { user }) => getLedgerPage(user, 'red', 'money', page),
  'money/new_pointlist': ({ page }, { user }) => getLedgerPage(user, 'points', 'point', page),
  'Money/monthMoneylist': (fields, { user }) =>
    getMonthLedger(getMovementsNewestFirst(user, 'wallet'), 'wallet', fields),
  'Money/monthBamlist': (fields, { user }) => getMonthLedger(getMovementsNewestFirst(user, 'bamboo'), 'bamboo', fields),

  'My/myCoinPurse': (_, { user }) => ({ data: getCoinPurse(user) }),
  'My/myCoinPurseList': ({ page }, { user }) => {
    let balanceBefore = new Big(0);
    const rows = getMovements(user, 'coin').map(({ tip, evt, amount, time }) => {
      const row = { tip, evt, money: amount, ct_time: time, before_money: balanceBefore.toFixed(2) };
      balanceBefore = evt === 'IN' ? balanceBefore.plus(amount) : balanceBefore.minus(amount);
      return row;
    });
    const { coin_purse, total_fix } = getCoinPurse(user);
    const found = getPageOrRefusal(rows.reverse(), page);
    return { page: Number(page), coin_purse, total_fix, list: isPage(found) ? found.list : [] };
  },

  'My/buyBamboo': ({ number, pay_type }, { user }) => {
    if (!user) return refuse('请先登录');
    if (!isCount(number) || Number(number) < BAMBOO_PER_YUAN) return refuse('购买红包个数不能少于1000');
    return prepareBill(
      user,
      {
        amount: new Big(number).div(BAMBOO_PER_YUAN),
        name: '购买红包',
        goodsCode: 'CHONG',
        onPaid: () => addMovement(user, 'bamboo', 'IN', number, '购买红包'),
      },
      pay_type,
    );
  },
  'My/giveBamboo': ({ number, tel }, { user }) => {
    const friend = users.find(one => one.tel === tel);
    if (!friend || friend === user) return refuse('对方还没有注册');
    const refusal = spendBamboo(user, number, `赠送${friend.name}`);
    if (refusal) return refusal;
    addMovement(friend, 'bamboo', 'IN', number, `${user!.name}赠送`);
    return { msg: '赠送成功' };
  },
  'My/sendBamboo': ({ bamboo_num, packet_num }, { user }) => {
    if (!isCount(packet_num) || Number(packet_num) > Number(bamboo_num)) return refuse('份数不能多于红包总数');
    return (
      spendBamboo(user, bamboo_num, '发红包') ?? {
        group_id: `group-${Date.now()}`,
        wenzi: '恭喜发财，大吉大利',
        content: {
          url: '/web/activity/red-group.html',
          img: 'banner/red-group.png',
          title: `${user!.name}给您发红包啦`,
          content: '先到先得，手慢无',
        },
      }
    );
  },
} satisfies Partial<Handlers<UserService>>;
