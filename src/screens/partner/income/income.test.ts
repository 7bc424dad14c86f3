import { expect, test, vi } from 'vitest';
import { pressBack } from '@/engine/back';
import { dialog, toast } from '@/engine/dialogs';
import { decide, openCases } from '../../../../standin/decisions';
import { failNow } from '../../../../standin/failure';
import { cityIncome, incomeFigures } from '../../../../standin/income';
import { balance } from '../../../../standin/money';
import { accountUser } from '../../../../standin/world';
import { says, see, tap, top } from '../../../../tests/hand';
import { startApp } from '../../../../tests/phone';

const partner = () => accountUser('partner');
const cents = (text: string | null) => Math.round(Number(text) * 100);
const transfers = () => vi.mocked(fetch).mock.calls.filter(([url]) => String(url).endsWith('moneyToWallet'));
/** The figure under a name. */
const figure = (name: string) => top().getByText(name).nextElementSibling!.textContent;

test('the ledger, read to its end, adds up to its totals, and its months to the same', async () => {
  const user = startApp('oa-income-detail');
  await see('没有更多数据了~');
  const amounts = top().getAllByText(/^[+-]\d/).map(row => cents(row.textContent));
  const sum = (of: number[]) => of.reduce((all, one) => all + one, 0);
  expect([sum(amounts.filter(one => one > 0)), -sum(amounts.filter(one => one < 0))]).toEqual([cents(figure('总收入(元)')), cents(figure('总支出(元)'))]);
  expect(figure('总收入(元)')).toBe(incomeFigures(partner()).incomeTotal);
  await tap(user, '按月份查询');
  await see('没有更多了');
  expect(figure('总收入(元)')).toBe(incomeFigures(partner()).monthIncome);
  expect(vi.mocked(fetch).mock.calls.filter(([url]) => String(url).endsWith('monthMoneyList'))).toHaveLength(1);
});

test('all of the income moves into the wallet once, and not a cent more', async () => {
  const user = startApp('oa-index');
  const { income } = incomeFigures(partner());
  await tap(user, '可转出(元)');
  await see(income);
  await tap(user, '转出到钱包');
  const field = () => top().getByPlaceholderText('请输入转出金额');
  const button = () => top().getByRole('button', { name: '确认转出' });
  await see(`请输入转出金额(可转出¥${income})`);
  for (const [amount, reason] of [[(Number(income) + 0.01).toFixed(2), '转出金额不得大于可转出金额！'], ['-1', '转出金额不得小于0元！']] as const) {
    await user.clear(field());
    await user.type(field(), amount);
    await user.click(button());
    await says(reason);
  }
  expect(transfers()).toHaveLength(0);
  await user.clear(field());
  await user.click(button());
  await says('请输入正确的转出金额');

  await tap(user, '全部转出');
  button().click();
  button().click();
  await says('转出成功');
  await see('请输入转出金额(可转出¥0.00)');
  await see(`(余额¥${(3000 + Number(income)).toFixed(2)})`);
  expect(transfers()).toHaveLength(2);
  await user.type(field(), '0.01');
  await user.click(button());
  await says('转出金额不得大于可转出金额！');
  pressBack();
  await see('0.00');
  pressBack();
  expect((await see('可转出(元)')).textContent).toBe('0.00可转出(元)');
  await tap(user, '收入详情');
  await see(`-${income}`);
});

test.each([['moneyToWallet', '转出成功'], ['Partner/', '没有收到转出的结果']])('a transfer is told as it went when the answers of “%s” are lost, and not sent again', async (path, told) => {
  const user = startApp('oa-roll-out');
  await tap(user, '全部转出');
  vi.spyOn(console, 'error').mockImplementation(() => {});
  failNow({ kind: 'lost', path });
  await tap(user, '确认转出');
  await vi.waitFor(() => expect(toast.value?.text ?? dialog.value?.text).toContain(told));
  failNow();
  if (dialog.value) await tap(user, /点击重试/);
  await see('请输入转出金额(可转出¥0.00)');
  expect(top().getByPlaceholderText<HTMLInputElement>('请输入转出金额').value).toBe('');
  expect(balance(partner(), 'income').toFixed(2)).toBe('0.00');
});

test('a transfer that never reached the server can be sent again', async () => {
  const user = startApp('oa-roll-out');
  await tap(user, '全部转出');
  vi.spyOn(console, 'error').mockImplementation(() => {});
  failNow({ kind: 'silent', path: 'moneyToWallet', times: 1 });
  await tap(user, '确认转出');
  await says('网络故障,请稍后再试。');
  await tap(user, '确认转出');
  await says('转出成功');
});

test('while nobody knows what can be moved, nothing is sent', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  failNow({ kind: 'silent' });
  const user = startApp('oa-roll-out');
  await see('没有加载出来，点击重试');
  expect(top().getByRole<HTMLButtonElement>('button', { name: '确认转出' }).disabled).toBe(true);
  failNow();
  await tap(user, '没有加载出来，点击重试');
  await see(`请输入转出金额(可转出¥${incomeFigures(partner()).income})`);
  await see('(余额¥3000.00)');
});

test('whoever holds no share of a city hears so, and sees no figures', async () => {
  startApp('oa-Operatorse', { as: 'newcomer' });
  await see('您还不是城市股东');
  expect(top().getAllByText('--')).toHaveLength(4);
});

test('income that the company pays out is awaited no more, and can be moved', async () => {
  startApp('oa-wait-income');
  const before = incomeFigures(partner());
  await see('没有更多数据了~');
  const [next] = top().getAllByText(/^\+/);
  const { kind, id } = openCases().find(one => one.kind === '合伙人待收入')!;
  expect(decide({ kind, id, label: '现在到账' })).toBe('');
  const after = incomeFigures(partner());
  expect([cents(before.wait) - cents(after.wait), cents(after.income) - cents(before.income)]).toEqual([cents(next!.textContent), cents(next!.textContent)]);
});

test('the months of a city open and close, and add up to what its shares have earned', async () => {
  const user = startApp('oa-Operatorse');
  await see(/^\d{4}-\d\d$/);
  const months = top().getAllByText(/^\d{4}-\d\d$/);
  expect(months.length).toBeGreaterThan(3);
  for (const month of months) await user.click(month);
  const rows = top().getAllByText(/^\+/).map(row => cents(row.textContent));
  expect(rows.reduce((all, one) => all + one, 0)).toBe(cents(cityIncome(partner())!.my_fix));
});
