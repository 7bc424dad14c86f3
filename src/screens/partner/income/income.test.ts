import { expect, test, vi } from 'vitest';
import { pressBack } from '@/engine/back';
import { dialog, toast } from '@/engine/dialogs';
import { pressCaseButton, listPendingDecisions } from '../../../../standin/decisions';
import { setServerFailure } from '../../../../standin/failure';
import { findCityShareFigures, getIncomeFigures } from '../../../../standin/income';
import { calculateBalance } from '../../../../standin/money';
import { getDemoUser } from '../../../../standin/world';
import { expectToast, waitForText, tap, getTopWindowQueries } from '../../../../tests/actions';
import { getRequests } from '../../../../tests/requests';
import { startApp } from '../../../../tests/start-app';

const partner = () => getDemoUser('partner');
/**
 * Whole cents make sums exact. Rounding is needed because 0.29 * 100 gives 28.999999999999996.
 * Number accepts a leading + or -, so signed rows need no preparation.
 */
const toCents = (text: string | null) => Math.round(Number(text) * 100);
/**
 * A function, because the count is wanted at several moments of a test.
 */
const transfers = () => getRequests('moneyToWallet');
/** Amount below this label. */
const getAmountBelow = (name: string) => getTopWindowQueries().getByText(name).nextElementSibling!.textContent;

test('the rows of the income ledger add up to the totals on the page', async () => {
  const user = startApp('oa-income-detail');
  // The end of the list must be reached first, or the sum would miss rows of later pages.
  await waitForText('没有更多数据了~');
  const amounts = getTopWindowQueries()
    .getAllByText(/^[+-]\d/)
    .map(row => toCents(row.textContent));
  const sum = (of: number[]) => of.reduce((all, one) => all + one, 0);
  // Expenses are negative in the rows but positive in the total, hence the minus before the second
  // sum.
  expect([sum(amounts.filter(one => one > 0)), -sum(amounts.filter(one => one < 0))]).toEqual([
    toCents(getAmountBelow('总收入(元)')),
    toCents(getAmountBelow('总支出(元)')),
  ]);
  expect(getAmountBelow('总收入(元)')).toBe(getIncomeFigures(partner()).incomeTotal);
  await tap(user, '按月份查询');
  await waitForText('没有更多了');
  expect(getAmountBelow('总收入(元)')).toBe(getIncomeFigures(partner()).monthIncome);
  // Opening the month view must ask the server once, not repeatedly.
  expect(getRequests('monthMoneyList')).toHaveLength(1);
});

test('a partner can transfer the whole income to the wallet, but no more than that', async () => {
  const user = startApp('oa-index');
  const { income } = getIncomeFigures(partner());
  await tap(user, '可转出(元)');
  await waitForText(income);
  await tap(user, '转出到钱包');
  const field = () => getTopWindowQueries().getByPlaceholderText('请输入转出金额');
  const button = () => getTopWindowQueries().getByRole('button', { name: '确认转出' });
  await waitForText(`请输入转出金额(可转出¥${income})`);
  // One cent above the available income and a negative amount mark the two limits. Both are turned
  // down on the page itself, as the count of 0 transfers after the loop shows.
  for (const [amount, reason] of [
    [(Number(income) + 0.01).toFixed(2), '转出金额不得大于可转出金额！'],
    ['-1', '转出金额不得小于0元！'],
  ] as const) {
    await user.clear(field());
    await user.type(field(), amount);
    await user.click(button());
    await expectToast(reason);
  }
  expect(transfers()).toHaveLength(0);
  await user.clear(field());
  await user.click(button());
  await expectToast('请输入正确的转出金额');

  await tap(user, '全部转出');
  // Two clicks without a pause send two requests, counted below. The wallet must still grow from
  // 3000 by the income just once.
  button().click();
  button().click();
  await expectToast('转出成功');
  await waitForText('请输入转出金额(可转出¥0.00)');
  await waitForText(`(余额¥${(3000 + Number(income)).toFixed(2)})`);
  expect(transfers()).toHaveLength(2);
  // After the transfer the limit is 0.00, so even one cent is too much.
  await user.type(field(), '0.01');
  await user.click(button());
  await expectToast('转出金额不得大于可转出金额！');
  // Going back has to refresh both the transferable amount and the figure on the centre page,
  // which were loaded before the transfer.
  pressBack();
  await waitForText('0.00');
  pressBack();
  expect((await waitForText('可转出(元)')).textContent).toBe('0.00可转出(元)');
  await tap(user, '收入详情');
  await waitForText(`-${income}`);
});

// In the first case just the transfer's own reply is lost. 'Partner/' also matches the query for
// the available income, so the page can't learn the outcome and has to say so.
test.each([
  ['moneyToWallet', '转出成功'],
  ['Partner/', '没有收到转出的结果'],
])('a transfer is reported although the replies of “%s” are lost, and the form is emptied', async (path, message) => {
  const user = startApp('oa-roll-out');
  await tap(user, '全部转出');
  setServerFailure({ kind: 'lost', path });
  await tap(user, '确认转出');
  // The message comes as a toast in one case and may come in a dialog in the other, so whichever
  // is present is checked.
  await vi.waitFor(() => expect(toast.value?.text ?? dialog.value?.text).toContain(message));
  setServerFailure();
  if (dialog.value) await tap(user, /点击重试/);
  await waitForText('请输入转出金额(可转出¥0.00)');
  expect(getTopWindowQueries().getByPlaceholderText<HTMLInputElement>('请输入转出金额').value).toBe('');
  // The money has left the income account on the server, although its reply was lost.
  expect(calculateBalance(partner(), 'income').toFixed(2)).toBe('0.00');
});

test('a transfer that never reached the server can be sent again', async () => {
  const user = startApp('oa-roll-out');
  await tap(user, '全部转出');
  // Fails once, so the same form can be sent again without entering the amount anew.
  setServerFailure({ kind: 'silent', path: 'moneyToWallet', times: 1 });
  await tap(user, '确认转出');
  await expectToast('网络故障,请稍后再试。');
  await tap(user, '确认转出');
  await expectToast('转出成功');
});

test("income can't be transferred until the available amount has loaded", async () => {
  // Set before the start, so that the very first query for the amount goes unanswered.
  setServerFailure({ kind: 'silent' });
  const user = startApp('oa-roll-out');
  await waitForText('加载失败，点击重试');
  expect(getTopWindowQueries().getByRole<HTMLButtonElement>('button', { name: '确认转出' }).disabled).toBe(true);
  setServerFailure();
  await tap(user, '加载失败，点击重试');
  await waitForText(`请输入转出金额(可转出¥${getIncomeFigures(partner()).income})`);
  await waitForText('(余额¥3000.00)');
});

test('a user without city shares sees a message instead of figures', async () => {
  startApp('oa-Operatorse', { as: 'newcomer' });
  await waitForText('您还不是城市股东');
  expect(getTopWindowQueries().getAllByText('--')).toHaveLength(4);
});

test('income that the company pays out changes from pending to transferable', async () => {
  startApp('oa-wait-income');
  const before = getIncomeFigures(partner());
  await waitForText('没有更多数据了~');
  // The list's first row must belong to the first pending payout found below, since their amounts
  // are compared.
  const [nextRow] = getTopWindowQueries().getAllByText(/^\+/);
  const { kind, id } = listPendingDecisions().find(one => one.kind === '合伙人待收入')!;
  expect(pressCaseButton({ kind, id, label: '现在到账' })).toBe('');
  const after = getIncomeFigures(partner());
  // What leaves the pending income must arrive in the transferable income, to the cent.
  expect([toCents(before.wait) - toCents(after.wait), toCents(after.income) - toCents(before.income)]).toEqual([
    toCents(nextRow!.textContent),
    toCents(nextRow!.textContent),
  ]);
  startApp('oa-withdrawal');
  await waitForText(after.income);
});

test("the monthly income of a city adds up to the total of the partner's shares", async () => {
  const user = startApp('oa-Operatorse');
  await waitForText(/^\d{4}-\d\d$/);
  const months = getTopWindowQueries().getAllByText(/^\d{4}-\d\d$/);
  // Keeps the sum below from being tested on a nearly empty list.
  expect(months.length).toBeGreaterThan(3);
  // Rows are collected after each month has been clicked, so that the sum spans the months on the
  // page.
  for (const month of months) await user.click(month);
  const rows = getTopWindowQueries()
    .getAllByText(/^\+/)
    .map(row => toCents(row.textContent));
  expect(rows.reduce((all, one) => all + one, 0)).toBe(toCents(findCityShareFigures(partner())!.my_fix));
});
