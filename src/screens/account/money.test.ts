/*
 * Plays through a user's money matters on the real screens: recharges, withdrawals, red packets,
 * bank cards, ledgers and coupons. Most tests start the app on a page, tap and type as the user
 * would, then compare what the screen shows with the books that the simulated server keeps. Both
 * sides share the demo users' purses, so a test can also book a movement or settle a bill behind
 * the app's back, and has to refresh the pages before the screen can show it. Failures are
 * switched on for a kind and often a path, in several tests just before the step they should hit.
 */
import type { UserEvent } from '@testing-library/user-event';
import { screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { pressBack } from '@/engine/back';
import { answerDialog, clearOverlays, dialog, toast } from '@/engine/dialogs';
import { sendEvent } from '@/engine/events';
import { closeWinsAbove, type PageName } from '@/engine/windows';
import { refreshAllPages } from '@/widget/script/auto-refresh';
import { getPayments } from '@/widget/script/payments';
import { saveSession } from '@/widget/script/session';
import { openInWin } from '@/widget/script/win';
import { pressCaseButton, listPendingDecisions } from '../../../standin/decisions';
import { type FailureKind, setServerFailure } from '../../../standin/failure';
import {
  addMovement,
  bills,
  calculateBalance,
  getMovements,
  type Purse,
  settleBill,
  sumMovements,
} from '../../../standin/money';
import { getDemoUser, smsCodes } from '../../../standin/world';
import {
  answerDialogContaining,
  joinWindowNames,
  expectToast,
  waitForRequests,
  tapOnScreen,
  enterPassword,
  fillIn,
  waitForText,
  getTopWindowQueries,
} from '../../../tests/actions';
import { getRequests, holdRequests, sendFromOtherPhone } from '../../../tests/requests';
import { startApp } from '../../../tests/start-app';

/**
 * Works out the balance from the server's books, not from the screen. The two decimals matter, as
 * the tests compare strings: 40000 comes out as "40000.00".
 */
const getBalance = (purse: Purse = 'wallet', account: 'owner' | 'merchant' = 'owner') =>
  calculateBalance(getDemoUser(account), purse).toFixed(2);

/**
 * Stops once the payment has been asked for. The caller still has to confirm it with 确认付款, just as
 * after the purchase of red packets.
 */
async function recharge(user: UserEvent) {
  await tapOnScreen(user, '充值');
  await fillIn(user, '请输入5000以内的整数', '100');
  await tapOnScreen(user, '立即充值');
}

// The wallet starts at 2718.40, so a paid 12.50 makes 2730.90, while a cancelled payment has to
// leave 2718.40.
test.each([
  ['支付宝', '确认付款', '2730.90'],
  ['支付宝', '取消', '2718.40'],
  ['微信', '确认付款', '2730.90'],
])('a recharge by %s ended with "%s" leaves %s in the wallet', async (way, ending, expectedBalance) => {
  const user = startApp('user-the-wallet');
  await tapOnScreen(user, '充值');
  await fillIn(user, '请输入5000以内的整数', '12.5');
  await tapOnScreen(user, way, '立即充值');
  await user.click(await screen.findByRole('button', { name: ending }));
  await waitForRequests();
  // A cancelled payment ends without a dialog, so undefined is the expected text there.
  expect(dialog.value?.text).toBe(ending === '取消' ? undefined : '充值成功');
  if (dialog.value) answerDialog(0);
  // After a cancelled payment the amount stays for another try. After a paid one the field is
  // empty, so that a further tap can't pay the same amount again.
  expect(screen.getByPlaceholderText('请输入5000以内的整数')).toHaveProperty('value', ending === '取消' ? '12.5' : '');
  await screen.findByText(expectedBalance);
  expect(getBalance()).toBe(expectedBalance);
  await tapOnScreen(user, '充值记录');
  // The newest recharge comes first. After a cancelled payment that is still the earlier one of
  // 1500.00, which proves that no record was added.
  expect((await screen.findAllByText(/^\+/))[0]!.textContent).toBe(ending === '取消' ? '+1500.00' : '+12.50');
});

// With "late", the payment succeeds but the money isn't booked until the test settles the bill.
// The first row is the ordinary case, in which the money arrives without that step.
test.each<[failure: FailureKind | undefined, purse: Purse, page: PageName, pay: (user: UserEvent) => Promise<void>]>([
  [undefined, 'wallet', 'user-the-wallet', recharge],
  ['late', 'wallet', 'user-the-wallet', recharge],
  ['late', 'bamboo', 'user-gold-bamboo', user => tapOnScreen(user, '立即购买')],
])('money that has come and was spent is no longer on its way (failure %s, %s)', async (failure, purse, page, pay) => {
  // For the row without a failure this passes undefined, which leaves the server working normally.
  setServerFailure(failure && { kind: failure });
  const user = startApp(page, { as: 'newcomer' });
  await waitForRequests();
  await pay(user);
  await user.click(await screen.findByRole('button', { name: '确认付款' }));
  await waitForRequests();
  clearOverlays();
  closeWinsAbove(page);
  if (failure) {
    // The hint has to be seen first. Otherwise its absence at the end would prove nothing.
    await screen.findByText(/已支付，稍后到账/);
    // Books the late money. The app learns of it through the refresh that follows.
    settleBill(bills[0]!.number, 'ALIPAY');
    refreshAllPages();
  }
  const newcomer = getDemoUser('newcomer');
  // Read after the bill is settled, so it includes the late money.
  const received = calculateBalance(newcomer, purse).toFixed(2);
  // Red packets are pieces.
  const format = (amount: string) => (purse === 'bamboo' ? String(Number(amount)) : amount);
  // Red packets are shown without decimals: "0.00" becomes "0" for bamboo and stays "0.00" for the
  // wallet.
  await screen.findByText(format(received));
  // Guards against an empty run: if nothing had arrived, the page would show zero from the start
  // and the rest would pass without testing anything.
  expect(Number(received)).toBeGreaterThan(0);
  // Takes out the whole balance. The purse is then at zero, as if the money had never come, and
  // the app must not fall back to saying that it is still on its way.
  addMovement(newcomer, purse, 'OUT', received, '支付');
  refreshAllPages();
  await screen.findByText(format('0.00'));
  // This looks at the screen once, without waiting. It is meaningful because the line before has
  // waited for the new balance.
  expect(screen.queryByText(/稍后到账/)).toBeNull();
});

// The first payment reaches the server but its reply is lost, so the app can only say that the
// user may have paid. The second payment goes through normally and must not leave the first one's
// money announced as still to come.
test('money that came although its payment had no result is not on its way after a second try', async () => {
  setServerFailure({ kind: 'lost', path: 'alipay/pay' });
  const user = startApp('user-gold-bamboo', { as: 'newcomer' });
  await waitForRequests();
  await tapOnScreen(user, '立即购买');
  await user.click(await screen.findByRole('button', { name: '确认付款' }));
  await answerDialogContaining('可能已经付款');
  await waitForRequests();
  // Without an argument this ends the failure, so the second purchase gets its reply.
  setServerFailure();
  await tapOnScreen(user, '立即购买');
  await user.click(await screen.findByRole('button', { name: '确认付款' }));
  await vi.waitFor(() => expect(getPayments()[0]?.state).toBe('paid'));
  await waitForRequests();
  expect(screen.queryByText(/稍后到账/)).toBeNull();
});

// An empty field has a message of its own. Zero, an amount just above the limit and text that
// isn't a number share the message about the range.
test.each([
  ['', '请输入充值金额'],
  ['0', '充值金额须大于0元，且不超过5000元'],
  ['5000.01', '充值金额须大于0元，且不超过5000元'],
  ['abc', '充值金额须大于0元，且不超过5000元'],
])('a recharge of "%s" is refused', async (amount, reason) => {
  const user = startApp('user-cash-recharge');
  await fillIn(user, '请输入5000以内的整数', amount);
  await tapOnScreen(user, '立即充值');
  await screen.findByText(reason);
});

// The balance goes from 2718.40 to 2567.90 when 150.50 is withdrawn, and back to 2718.40 when the
// company sends the money back.
test('a withdrawal goes to the chosen bank card, and is returned if the company refuses it', async () => {
  const user = startApp('user-the-wallet');
  await screen.findByText('2718.40');
  await tapOnScreen(user, '提现', '银行卡（工商银行4567）');
  await fillIn(user, '请输入100至5000元', '150.5');
  await tapOnScreen(user, '确定提现');
  // A wrong password must cost nothing and leave the dialog open: the right one is entered below
  // without another tap on 确定提现.
  await enterPassword('000000');
  await screen.findByText('支付密码不正确');
  expect(getBalance()).toBe('2718.40');
  await enterPassword('123456');
  await screen.findByText('提现申请已提交');
  // The money leaves the wallet with the application, before the company has decided on it.
  expect(getBalance()).toBe('2567.90');
  await screen.findByText(/余额¥2567\.90/);
  await tapOnScreen(user, '提现记录', '+150.50');
  await screen.findByText('6222xxxxxx4567');
  screen.getByText('提现中');

  // The company refuses the withdrawal.
  const { kind, id } = listPendingDecisions().find(one => one.kind === '提现')!;
  // Acts as the company: it picks the pending withdrawal and sends it back with a typed reason,
  // which the user later reads in the record.
  pressCaseButton({ kind, id, label: '退回', typed: '持卡人信息不符' });
  expect(getBalance()).toBe('2718.40');
  closeWinsAbove('userCashIn');
  // Waits until the closed windows are gone. The next step looks for the same "+150.50", and could
  // otherwise tap the row of the old list.
  await vi.waitFor(() => expect(screen.queryByText('+150.50')).toBeNull());
  await tapOnScreen(user, '提现记录', '+150.50');
  await screen.findByText('驳回原因:持卡人信息不符');
});

// Both amounts lie just outside the range of 100 to 5000, and both are covered by the balance, or
// fail on the limit before the balance counts.
test.each([
  ['99.99', '提现金额不能少于100元'],
  ['5000.5', '提现金额不能超过5000元'],
])('a withdrawal of %s is refused before the user is asked for the password', async (amount, reason) => {
  const user = startApp('user-cash-in');
  await fillIn(user, '请输入100至5000元', amount);
  await tapOnScreen(user, '确定提现');
  await screen.findByText(reason);
  expect(screen.queryByLabelText('支付密码')).toBeNull();
});

// 5000 is the highest amount that a withdrawal may have, so the limit lets it pass and the balance
// alone is the reason for the refusal.
test.each([
  ['user-cash-in', 'wallet', '2718.40'],
  ['red-paper-cash', 'red', '234.60'],
] as const)('on %s, a withdrawal above the balance leaves the %s purse at %s', async (page, purse, before) => {
  const user = startApp(page);
  await fillIn(user, '请输入100至5000元', '5000');
  await tapOnScreen(user, '确定提现');
  await screen.findByText('余额不足');
  expect([screen.queryByLabelText('支付密码'), getBalance(purse)]).toEqual([null, before]);
});

test('the amount of a refused withdrawal stays in its field, and the balance is the present one', async () => {
  const user = startApp('user-cash-in');
  await screen.findByText(/余额¥2718\.40/);
  await fillIn(user, '请输入100至5000元', '500');
  await tapOnScreen(user, '确定提现');
  await screen.findByLabelText('支付密码');
  // Set after the password dialog has opened, and for this path alone, so that the steps leading
  // up to it work.
  setServerFailure({ kind: 'refused', path: 'Money/cash' });
  await enterPassword();
  await waitForRequests();
  expect(screen.getByPlaceholderText('请输入100至5000元')).toHaveProperty('value', '500');
  addMovement(getDemoUser('owner'), 'wallet', 'OUT', '18.40', '提现');
  refreshAllPages();
  await screen.findByText(/余额¥2700\.00/);
});

// The server has booked the 500 although the app hears nothing: 2718.40 becomes 2218.40. The app
// can't know this for certain, so it sends the user to the withdrawal records instead of reporting
// a failure.
test("a withdrawal whose reply is lost is reported, and the next tap doesn't repeat it", async () => {
  const user = startApp('user-cash-in');
  await fillIn(user, '请输入100至5000元', '500');
  await tapOnScreen(user, '确定提现');
  await screen.findByLabelText('支付密码');
  setServerFailure({ kind: 'lost', path: 'Money/cash' });
  await enterPassword('123456');
  expect((await vi.waitUntil(() => dialog.value)).text).toMatch(/没有收到提现的结果.*提现记录/);
  // A passing message could be missed, so the dialog has to be the one report.
  expect(toast.value).toBeUndefined();
  answerDialog(0);
  await screen.findByText(/余额¥2218\.40/);
  // The form has been emptied, so this tap ends at the missing amount. With 500 still in the
  // field, a second withdrawal could bring the balance down to 1718.40.
  await tapOnScreen(user, '确定提现');
  await screen.findByText('请输入提现金额');
  expect(getBalance()).toBe('2218.40');
});

test('a bamboo gift whose reply is lost empties the form and refers the user to the ledger', async () => {
  const user = startApp('user-gold-bamboo');
  await screen.findByText('41200');
  // The fields are taken by position: the first text box on the page is skipped, and the next two
  // are the number and the friend's phone number.
  const [, number, tel] = screen.getAllByRole<HTMLInputElement>('textbox');
  await user.type(number!, '1200.00');
  await user.type(tel!, getDemoUser('merchant').tel);
  setServerFailure({ kind: 'lost', path: 'My/giveBamboo' });
  await tapOnScreen(user, '立即赠送');
  // "1200.00" was typed, but the question shows 1200: the number is tidied before the user
  // confirms it.
  await answerDialogContaining(`赠送1200个红包给${getDemoUser('merchant').tel}？`);
  expect((await vi.waitUntil(() => dialog.value)).text).toMatch(/没有收到赠送的结果.*明细/);
  // The gift was booked despite the lost reply, 41200 less 1200. The empty fields keep a second
  // tap from giving it again.
  expect([number!.value, tel!.value, getBalance('bamboo')]).toEqual(['', '', '40000.00']);
});

test('the user adds a bank card and deletes it, although the reply to the deletion is lost', async () => {
  const user = startApp('user-setting', { as: 'newcomer' });
  // Finds the row anew at each call, as its text changes during the test. The cell's title and
  // value run together, hence 银行卡未设置.
  const row = async () => (await screen.findByText('银行卡')).closest('.van-cell')!.textContent;
  await vi.waitFor(async () => expect(await row()).toBe('银行卡未设置'));
  await tapOnScreen(user, '银行卡', '添加银行卡', '确定并保存');
  // The first attempt to save is made with an empty form and has to be refused.
  await screen.findByText('请填写完整信息');
  await fillIn(user, '请输入持卡人真实姓名', '林知夏');
  await fillIn(user, '请输入银行卡号', '6217001234567890123');
  await fillIn(user, '请输入银行卡名称', '建设银行');
  await tapOnScreen(user, '确定并保存');
  await screen.findByText('6217 0012 3456 7890 123');
  expect(await row()).toBe('银行卡已设置');
  await user.click(await screen.findByText('建设银行'));
  // The card is deleted on the server even though the reply doesn't arrive, so the user has to
  // read that the deletion succeeded.
  setServerFailure({ kind: 'lost', path: 'My/delBank' });
  await user.click(await screen.findByRole('button', { name: '删除银行卡' }));
  await expectToast('删除成功');
  // Polls, because the message appears before the page has closed and the list has been renewed.
  await vi.waitFor(() => {
    expect(joinWindowNames()).toBe('root userSet userBankCardSet');
    expect(screen.queryByText('建设银行')).toBeNull();
  });
  expect(await row()).toBe('银行卡未设置');
});

test('without a bank card nothing can be withdrawn until the user adds one', async () => {
  const user = startApp('user-cash-in', { as: 'newcomer' });
  await screen.findByText('暂无银行卡');
  await fillIn(user, '请输入100至5000元', '200');
  await tapOnScreen(user, '确定提现');
  await screen.findByText('您还没有添加银行卡！');
  await tapOnScreen(user, '添加银行卡');
  await fillIn(user, '请输入持卡人真实姓名', '周小满');
  await fillIn(user, '请输入银行卡号', '6217001234567890123');
  await fillIn(user, '请输入银行卡名称', '建设银行');
  await tapOnScreen(user, '确定并保存');
  // Saving leads back to the withdrawal, where the new card can be used at once. It is named by
  // its bank and the last four digits of its number.
  await screen.findByText('银行卡（建设银行0123）');
});

test('no money goes to a bank card that the user has deleted on another phone', async () => {
  const user = startApp('user-cash-in');
  await fillIn(user, '请输入100至5000元', '500');
  await screen.findByText('银行卡（招商银行6666）');
  // Deletes the card that the page still shows as chosen. The app has no news of this until it
  // asks the server.
  await sendFromOtherPhone('owner', 'My/delBank', { id: '1' });
  await tapOnScreen(user, '确定提现');
  await expectToast('这张银行卡已删除，请重新选择');
  expect([screen.queryByLabelText('支付密码'), screen.queryByText('银行卡（招商银行6666）')]).toEqual([null, null]);
  // The second tap gets as far as the password, as the page has dropped the deleted card and
  // another one is left.
  await tapOnScreen(user, '确定提现');
  await screen.findByLabelText('支付密码');
});

test('a withdrawal goes to the checked bank card, even if the list changes before the password is entered', async () => {
  const user = startApp('user-cash-in');
  await fillIn(user, '请输入100至5000元', '500');
  await screen.findByText('银行卡（招商银行6666）');
  // Holds back the question whether a pay password is set. This stops the withdrawal between the
  // check of the card and the password dialog, the gap in which the list is changed.
  const held = holdRequests('issetpwd');
  await tapOnScreen(user, '确定提现');
  await vi.waitFor(() => expect(held).toHaveLength(1));
  await sendFromOtherPhone('owner', 'My/delBank', { id: '1' });
  refreshAllPages();
  await vi.waitFor(() => expect(screen.queryByText('银行卡（招商银行6666）')).toBeNull());
  // Lets the held request go on, so the password dialog can open.
  held[0]!();
  await enterPassword('123456');
  await vi.waitFor(() => expect(getRequests('Money/cash')).toHaveLength(1));
  // The withdrawal must name the card that the user saw and confirmed, not the one that has moved
  // into its place on the page.
  expect(getRequests('Money/cash')[0]!.get('moneyGone')).toMatch(/6666$/);
});

test('the password dialog accepts the first pay password right after the user has set it', async () => {
  // Makes the owner a user who has not set a pay password yet, so the dialog offers the way to the
  // settings.
  getDemoUser('owner').payPassword = undefined;
  const user = startApp('user-cash-in');
  await fillIn(user, '请输入100至5000元', '500');
  await tapOnScreen(user, '确定提现', '未设置？前往设置支付密码');
  await fillIn(user, '请输入六位数字的密码', '246810');
  await fillIn(user, '请再次输入六位数字的密码', '246810');
  await fillIn(user, '输入当前登录用户手机号', getDemoUser('owner').tel);
  await tapOnScreen(user, '获取验证码');
  await vi.waitFor(() => expect(smsCodes).toHaveLength(1));
  await fillIn(user, '短信验证码', smsCodes[0]!.code);
  await tapOnScreen(user, '确定');
  // Back in the dialog, the hint has to disappear by itself and the field has to have the focus,
  // so that the user can type straight away.
  await vi.waitFor(() => expect(screen.queryByText(/未设置/)).toBeNull());
  await vi.waitFor(() => expect(document.activeElement).toBe(screen.getByLabelText('支付密码')));
  await enterPassword('246810');
  await screen.findByText(/余额¥2218\.40/);
});

// A refused reply says nothing about whether a password exists. The hint would send a user who has
// one to set it again, so the dialog opens without it and the withdrawal goes on.
test("a refused check for the pay password isn't taken for a missing password", async () => {
  const user = startApp('user-cash-in');
  await fillIn(user, '请输入100至5000元', '500');
  setServerFailure({ kind: 'refused', path: 'My/issetpwd' });
  await tapOnScreen(user, '确定提现');
  await screen.findByLabelText('支付密码');
  expect(screen.queryByText(/未设置/)).toBeNull();
  await enterPassword('123456');
  await screen.findByText(/余额¥2218\.40/);
});

test('a day whose transactions lie on two pages of the ledger has one heading', async () => {
  // Twenty extra movements on one day push that day's rows across the end of a page.
  for (let i = 0; i < 20; i++) addMovement(getDemoUser('owner'), 'wallet', 'OUT', 1, '洗车');
  const user = startApp('user-count-detail');
  await tapOnScreen(user, '按月份查询');
  // Waits for the end of the list. With a single page loaded, a repeated heading couldn't show up.
  await waitForText('没有更多了');
  expect(getTopWindowQueries().getAllByText('洗车').length).toBeGreaterThanOrEqual(20);
  // Looks at the top window alone, since the ledger underneath may have headings for the same
  // days.
  const days = getTopWindowQueries()
    .getAllByRole('heading', { level: 3 })
    .map(heading => heading.textContent);
  // The set drops repeated headings, so the lists are equal just when no day occurs twice.
  expect(days).toEqual([...new Set(days)]);
});

test('the ledger of a month shows the total spent in that month', async () => {
  const user = startApp('user-count-detail');
  await tapOnScreen(user, '按月份查询');
  const now = new Date();
  // A month of -1 rolls back into the year before: in January 2026 this gives December 2025.
  const last = new Date(now.getFullYear(), now.getMonth() - 1, 1);
  // The picker and the times in the books use two digits, such as "03", while the heading shows
  // the month without the zero.
  const [year, month] = [String(last.getFullYear()), String(last.getMonth() + 1).padStart(2, '0')];
  await tapOnScreen(user, `${now.getFullYear()}年${now.getMonth() + 1}月`, year, month, '确定');
  await screen.findByText(`${year}年${Number(month)}月`);
  const spent = sumMovements(
    getMovements(getDemoUser('owner'), 'wallet').filter(row => row.time.startsWith(`${year}-${month}`)),
    'OUT',
  );
  await screen.findByText(spent.toFixed(2));
});

// At 23:30 UTC on 28 February it is already 07:30 on 1 March in Shanghai, so a picker that used
// UTC would open on February.
test('the month picker opens on the local month, not on the UTC month', async () => {
  vi.stubEnv('TZ', 'Asia/Shanghai');
  // Replaces the date and leaves the timers real, as the waiting in the test depends on them.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-02-28T23:30:00Z') });
  const user = startApp('user-count-detail-month');
  await tapOnScreen(user, '2026年3月', '确定');
  await waitForRequests();
  vi.unstubAllEnvs();
  await screen.findByText('2026年3月');
});

// Here the two zeros are true figures: the server has answered, and there are no transactions.
test.each<[PageName, string]>([
  ['user-count-detail', '暂无相关数据'],
  ['revenue-list', '暂时还没有数据'],
])('a user without transactions sees an empty %s', async (page, text) => {
  startApp(page, { as: 'newcomer' });
  await screen.findByText(text);
  expect(screen.getAllByText('0')).toHaveLength(2);
});

// A zero would look like a real balance or total, so a page that got no figures has to say so and
// offer to load them again.
test.each<PageName>([
  'user-count-detail',
  'user-count-packet',
  'user-count-packet1',
  'user-count-detail-month',
  'oa-wait-income',
  'oa-income-detail',
  'oa-income-detail-month',
])('%s offers a retry instead of showing 0 when the server refuses', async page => {
  setServerFailure({ kind: 'refused' });
  startApp(page);
  await screen.findByText(/点击重试/);
  expect(screen.queryAllByText('0')).toEqual([]);
});

test('a double tap gives bamboo to a friend only once', async () => {
  const user = startApp('user-gold-bamboo');
  await screen.findByText('41200');
  const [, number, tel] = screen.getAllByRole('textbox');
  await user.type(number!, '1200');
  await user.type(tel!, getDemoUser('merchant').tel);
  await fillIn(user, '共发多少个', '600');
  const button = screen.getByRole('button', { name: '立即赠送' });
  // Two direct clicks follow each other without a pause, so the second one comes before the page
  // can react to the first. Awaited taps would leave it time to do so.
  button.click();
  button.click();
  await answerDialogContaining('赠送1200个红包');
  await screen.findByText('40000');
  // A second question would mean that the second tap had started another gift.
  expect(dialog.value).toBeUndefined();
  // The gift empties its own two fields and leaves the 600 of the other form alone.
  expect(
    [number, tel, screen.getByPlaceholderText('共发多少个')].map(field => (field as HTMLInputElement).value),
  ).toEqual(['', '', '600']);
  // Checks both sides of the gift: 41200 less 1200 for the owner, and 1200 for the merchant.
  expect([getBalance('bamboo'), getBalance('bamboo', 'merchant')]).toEqual(['40000.00', '1200.00']);
});

test('paid red packets can still be shared after the user has logged out and in again', async () => {
  const user = startApp('user-gold-bamboo');
  await fillIn(user, '共发多少个', '1200');
  await fillIn(user, '分成几份', '6');
  // Cancelling closes the share dialog after the packets have been paid for, so they are left over
  // to be shared later.
  await tapOnScreen(user, '发红包', '取消');
  sendEvent('loginOut', { content: '请重新登录' });
  await answerDialogContaining('请重新登录');
  await vi.waitFor(() => expect(joinWindowNames()).toBe('root'));
  // Another user on the same phone must not be offered the owner's packets.
  saveSession(getDemoUser('partner'));
  openInWin({ name: 'other', page: 'user-gold-bamboo' });
  await screen.findByText('购买数量');
  expect(screen.queryByText('去分享')).toBeNull();
  pressBack();
  saveSession(getDemoUser('owner'));
  openInWin({ name: 'again', page: 'user-gold-bamboo' });
  // A failed share must not use up the packets, so they can be opened again from their row.
  await tapOnScreen(user, '去分享', '分享给微信好友', '分享失败');
  await tapOnScreen(user, '1200个，分成6份', '分享给微信好友', '分享成功');
  // The share sheet of a phone says so as soon as it opens.
  await screen.findByText('再次分享');
  pressBack();
  vi.useFakeTimers({ toFake: ['Date'] });
  // Moves the date eight days ahead. By then the packets are no longer offered for sharing.
  vi.setSystemTime(Date.now() + 8 * 86_400_000);
  openInWin({ name: 'later', page: 'user-gold-bamboo' });
  await screen.findByText('购买数量');
  expect(screen.queryByText('再次分享')).toBeNull();
});

test.each(['预览', '取消'])(
  'after "%s" in the share dialog, the form is empty and red packets aren\'t paid for twice',
  async action => {
    const user = startApp('user-gold-bamboo');
    await fillIn(user, '共发多少个', '1200');
    await fillIn(user, '分成几份', '6');
    await tapOnScreen(user, '发红包', action);
    // The preview opens a window on top, which has to be closed before the form can be used again.
    if (action === '预览') {
      await vi.waitFor(() => expect(joinWindowNames()).toMatch(/web$/));
      pressBack();
    }
    // The form is empty now, so this tap ends at the missing number instead of paying again.
    await user.click(await screen.findByRole('button', { name: '发红包' }));
    await expectToast('请填写红包总数！');
    await tapOnScreen(user, '1200个，分成6份', '预览');
    // 41200 less one payment of 1200. A second payment would leave 38800.
    expect(getBalance('bamboo')).toBe('40000.00');
  },
);

test('red packets whose reply is lost are paid for once and can be shared after a retry', async () => {
  const user = startApp('user-gold-bamboo');
  await fillIn(user, '共发多少个', '1200');
  await fillIn(user, '分成几份', '6');
  // Fails once, so the retry gets its reply. The form keeps its values, and the second tap needs
  // no typing.
  setServerFailure({ kind: 'lost', path: 'My/sendBamboo', times: 1 });
  await tapOnScreen(user, '发红包');
  await expectToast('网络故障,请稍后再试。');
  await waitForRequests();
  await tapOnScreen(user, '发红包', '取消', '1200个，分成6份');
  // The server took the money at the first attempt, and the retry must not take it again.
  expect(getBalance('bamboo')).toBe('40000.00');
});

test.each([
  ['使用完毕', '跳转成功'],
  ['打开失败', '跳转失败'],
])('when the mini program of a wash coupon ends with "%s", the app shows "%s"', async (ending, message) => {
  const user = startApp('user-my-coupon');
  await user.click((await screen.findByText('小程序洗车券')).closest('article')!.querySelector('button')!);
  await user.click(await screen.findByRole('button', { name: ending }));
  await screen.findByText(message);
});

// The first three coupons open a card with a code on the same page, so the windows stay as they
// are. The last two have no card and lead to another page, or back to the root window.
test.each([
  ['机油保养抵扣券', ['机油保养抵扣券使用规则', 'JY20268801'], 'root userMyCoupon'],
  ['精致洗车券', ['免费洗车券', '川A8Z66K'], 'root userMyCoupon'],
  ['全合成机油券', ['机油券'], 'root userMyCoupon'],
  ['道路救援券', [], 'root userMyCoupon userResque'],
  ['商城优惠券', [], 'root'],
])('using the coupon "%s" shows its code or opens the matching page', async (coupon, texts, open) => {
  const user = startApp('user-my-coupon');
  const row = (await screen.findByText(coupon)).closest('article')!;
  await user.click(row.querySelector('button')!);
  for (const text of texts) await screen.findByText(text);
  // Skipped for coupons that lead elsewhere, as they have no code.
  if (texts.length) expect((await screen.findByAltText<HTMLImageElement>('二维码')).src).toContain('svg');
  await vi.waitFor(() => expect(joinWindowNames()).toBe(open));
});

// The coupon would otherwise lead to a page that can't accept it, so the user stays on the list of
// coupons.
test('the app says whom to ask about a coupon for insurance, as no insurance on sale takes it', async () => {
  const user = startApp('user-my-coupon');
  await user.click((await screen.findByText('车险抵扣券')).closest('article')!.querySelector('button')!);
  await screen.findByText(/^请联系客服.*了解使用方法$/);
  expect(joinWindowNames()).toBe('root userMyCoupon');
});

test('the app informs the server each time it shows the code of a wash coupon', async () => {
  const user = startApp('user-my-coupon');
  const row = (await screen.findByText('精致洗车券')).closest('article')!;
  // The second round proves that the app doesn't reuse the first reply: the server has to be told
  // before every scan.
  for (const times of [1, 2]) {
    await user.click(row.querySelector('button')!);
    await vi.waitFor(() => expect(getRequests('before_write_off')).toHaveLength(times));
    await tapOnScreen(user, '确定');
    // Waits for the first card to go, so that the second tap meets the list and not a card that is
    // still closing.
    await vi.waitFor(() => expect(screen.queryByText('川A8Z66K')).toBeNull());
  }
});
