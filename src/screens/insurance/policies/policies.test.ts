import { fireEvent, screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { pressBack } from '@/engine/back';
import { exampleOf } from '@/screens/examples';
import { decide } from '../../../../standin/decisions';
import { failNow } from '../../../../standin/failure';
import { billOf, bills, paidBefore } from '../../../../standin/money';
import { policies, policyAnswers } from '../../../../standin/insurance/policies';
import { accounts, accountUser } from '../../../../standin/world';
import { answerTo, enterPassword, names, says, see, tap, top } from '../../../../tests/hand';
import { quiet } from '../../../../tests/pages';
import { startApp } from '../../../../tests/phone';

test('each policy shows its state and leads to its page', async () => {
  const user = startApp('my-bx');
  await tap(user, 'BJBXP3');
  await see('等待出单');
  await tap(user, '确定');
  await tap(user, 'SY2026880104');
  await see('生效中');
  expect(top().queryByText('车险续保')).toBeNull();
  pressBack();

  // The answer for the first tab comes after the second one has been opened.
  failNow({ kind: 'slow', path: 'myBx', times: 1 });
  await tap(user, '其他', '交强险');
  await see('信息有误');
  await quiet();
  expect(top().queryByText('暂无其他数据')).toBeNull();
  await tap(user, '川A0H55P');
  expect(names()).toBe('root myBx');
  await tap(user, 'BJBXP6');
  await see('交强险车船税(出单中)');
  expect(top().getAllByText('出单中')).toHaveLength(1);
});

test('a tab without an answer can be asked again, and a refused refresh takes nothing away', async () => {
  const user = startApp('my-bx');
  await see('川A5D22Q');
  await quiet();
  vi.spyOn(console, 'error').mockImplementation(() => {});
  failNow({ kind: 'silent', path: 'myBx', times: 1 });
  await tap(user, '交强险', '没有加载出来，点击重试');
  await see('川A0H55P');
  failNow({ kind: 'refused', path: 'myBx', times: 1 });
  // Nothing scrolls here, and Vant asks the window.
  vi.stubGlobal('scrollTop', 0);
  const list = document.querySelector('.van-pull-refresh__track')!;
  await fireEvent.touchStart(list, { touches: [{ clientX: 0, clientY: 0 }] });
  await fireEvent.touchMove(list, { touches: [{ clientX: 0, clientY: 300 }] });
  await fireEvent.touchEnd(list);
  await says('服务器繁忙，请稍后再试');
  await see('川A0H55P');
});

test('an insurer that finds the data faulty gives the money for that insurance back', async () => {
  paidBefore(accounts.owner, 'BXP6', { amount: 4597.08, name: '全年商业险', goods: 'YEAR' }, 'BAGEPAY', 0);
  expect(decide({ kind: '保险出单', id: 'p6', label: '信息有误', typed: '发动机号不符' })).toBe('');
  expect(billOf('BXP6')!.refunds).toEqual({ JQX: '1215.00' });
  const user = startApp('my-bx');
  await tap(user, '交强险');
  await see('发动机号不符');
});

const feesOf = (bxGuid: string) => (policyAnswers['Bx/bxMoneyLog']({ bxGuid }, { user: accountUser('owner') }) as { list: object[] }).list;

test('a daily fee stays as it was charged, and the next day adds one', () => {
  const now = Date.now(), before = feesOf('p1');
  vi.setSystemTime(now + 3_600_000);
  expect(feesOf('p1')).toEqual(before);
  vi.setSystemTime(now + 86_400_000);
  expect(feesOf('p1').slice(1, -1)).toEqual(before.slice(0, -2));
});

test('a daily policy is renewed by WeChat Pay', async () => {
  const user = startApp('bx-run');
  await tap(user, '车险续保', '90天', '确定', '支付');
  await answerTo('支付金额：\n864.00元', 0);
  await user.click(await screen.findByRole('button', { name: '确认付款' }));
  await see('支付成功!');
  expect(bills).toMatchObject([{ amount: '864.00', way: 'WXPAY', goods: 'BNT', paid: true }]);
  expect(feesOf('p2')[0]).toMatchObject({ tip: '续保支付', money: '864.00' });
  expect(policies.find(({ guid }) => guid === 'p2')).toMatchObject({ days: 180 });
});

test('a renewal whose payment has no known end is read again on the policy below', async () => {
  const user = startApp('bx-run');
  await see('34');
  await tap(user, '车险续保', '30天', '确定', '钱包', '支付');
  vi.spyOn(console, 'error').mockImplementation(() => {});
  failNow({ kind: 'lost', path: 'orderZovaPay', times: 1 });
  await enterPassword();
  await answerTo('可能已经付款', 0);
  await screen.findByText('64');
});

test('the policy of the order stands, however late that of the car comes', async () => {
  const [issued] = policies.filter(({ guid }) => guid === 'p5');
  policies.unshift({ ...issued!, guid: 'older', order: 'BXOLDER' });
  failNow({ kind: 'slow', path: 'Bx/getJqx', times: 1 });
  startApp('jqx-info');
  await see('BXP5');
  await quiet();
  await see('BXP5');
  await see('已发货');
});

test.each([
  ['BNT', 90, '开车 已购天数 履约保证金'],
  ['BNT', 365, '开车 已购天数 支付金额'],
  ['LMK', 365, '开车 停驶 履约保证金'],
  ['YEAR', 365, '已购天数 支付金额'],
  ['CRL', 365, '开车 履约保证金'],
] as const)('the electronic policy for %s and %i days tells: %s', async (bao_type, buy_day, expected) => {
  startApp('bx-list', { data: { ...exampleOf('bx-list').data as object, bao_type, buy_day, szx: 'NO', jjrfb: 'NO', hhx: 'YES', zrx: 'YES' } });
  await see('2.座位险司机:5万');
  await see('2.自燃险');
  await vi.waitFor(() => expect(['开车', '停驶', '已购天数', '支付金额', '履约保证金'].filter(text => top().queryByText(text)).join(' ')).toBe(expected));
});
