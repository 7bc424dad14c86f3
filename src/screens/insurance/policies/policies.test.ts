import { fireEvent, screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { pressBack } from '@/engine/back';
import { getExample, openExample } from '@/screens/examples';
import { refreshAllPages } from '@/widget/script/auto-refresh';
import { pressCaseButton } from '../../../../standin/decisions';
import { inbox } from '../../../../standin/inbox';
import { setServerFailure } from '../../../../standin/failure';
import { policies, policyHandlers } from '../../../../standin/insurance/policies';
import { findBill, bills } from '../../../../standin/money';
import { getDemoUser } from '../../../../standin/world';
import {
  answerDialogContaining,
  enterPassword,
  joinWindowNames,
  expectToast,
  waitForText,
  tap,
  getTopWindowQueries,
  waitForRequests,
} from '../../../../tests/actions';
import { startApp } from '../../../../tests/start-app';

test('each policy shows its state and leads to its page', async () => {
  const user = startApp('my-bx');
  await tap(user, 'BJBXP3');
  await waitForText('等待出单');
  await tap(user, '确定');
  await tap(user, 'SY2026880104');
  await waitForText('生效中');
  expect(getTopWindowQueries().queryByText('车险续保')).toBeNull();
  pressBack();

  // The reply for 其他 comes after 交强险 has been opened.
  setServerFailure({ kind: 'slow', path: 'myBx', times: 1 });
  await tap(user, '其他', '交强险');
  await waitForText('信息有误');
  await waitForRequests();
  expect(getTopWindowQueries().queryByText('暂无交强险数据')).toBeNull();
  await tap(user, '川A0H55P');
  expect(joinWindowNames()).toBe('root myBx');
  await tap(user, 'BJBXP6');
  await waitForText('交强险车船税(出单中)');
  expect(getTopWindowQueries().getAllByText('出单中')).toHaveLength(1);
});

test('a policy is in force from its first day to its last one, and a late renewal counts from the day it is paid', async () => {
  const [policy] = policies.filter(({ guid }) => guid === 'p2');
  const day = 86_400_000;
  const user = startApp('bx-run');
  for (const [from, until, state] of [
    [1, 90, '未生效'],
    [-90, -1, '已到期'],
    [-90, 0, '生效中'],
    [0, 90, '生效中'],
  ] as const) {
    Object.assign(policy!, { from: Date.now() + from * day, until: Date.now() + until * day });
    refreshAllPages();
    await waitForText(state);
  }
  policy!.until = Date.now() - 20 * day;
  refreshAllPages();
  await waitForText('已到期');
  openExample('my-bx');
  await waitForText('已到期');
  expect(getTopWindowQueries().getAllByText('有效')).toHaveLength(2);
  expect(getTopWindowQueries().getAllByText('出单中')).toHaveLength(1);
  pressBack();
  await tap(user, '车险续保', '30天', '确定', '钱包', '支付');
  await enterPassword();
  await waitForText('支付成功!');
  expect(policy!.until).toBeGreaterThan(Date.now() + 29 * day);
});

test('a policy tab without a reply offers a retry, and a refused refresh keeps the list', async () => {
  const user = startApp('my-bx');
  await waitForText('川A5D22Q');
  await waitForRequests();
  setServerFailure({ kind: 'silent', path: 'myBx', times: 1 });
  await tap(user, '交强险', '加载失败，点击重试');
  await waitForText('川A0H55P');
  setServerFailure({ kind: 'refused', path: 'myBx', times: 1 });
  // Vant reads the scroll position of the window.
  vi.stubGlobal('scrollTop', 0);
  const list = document.querySelector('.van-pull-refresh__track')!;
  await fireEvent.touchStart(list, { touches: [{ clientX: 0, clientY: 0 }] });
  await fireEvent.touchMove(list, { touches: [{ clientX: 0, clientY: 300 }] });
  await fireEvent.touchEnd(list);
  await expectToast('服务器繁忙，请稍后再试');
  await waitForText('川A0H55P');
});

test('an insurer that finds wrong data refunds that insurance', async () => {
  Object.assign(findBill('BXP6')!, { amount: '4597.08', name: '全年商业险', payWay: 'BAGEPAY' });
  expect(pressCaseButton({ kind: '保险出单', id: 'p6', label: '信息有误', typed: '发动机号不符' })).toBe('');
  expect(findBill('BXP6')!.refunds).toEqual({ JQX: '1215.00' });
  expect(inbox[0]!.msg).toBe('您的交强险车船税 川AF61288订单退款1215.00元，已退回钱包。');
  const user = startApp('my-bx');
  await tap(user, '交强险');
  await waitForText('发动机号不符');
});

const getFees = (bxGuid: string) =>
  (policyHandlers['Bx/bxMoneyLog']({ bxGuid }, { user: getDemoUser('owner') }) as { list: object[] }).list;

test('a daily policy is renewed by WeChat Pay', async () => {
  const user = startApp('bx-run');
  await tap(user, '车险续保', '90天', '确定', '支付');
  await answerDialogContaining('支付金额：\n864.00元', 0);
  await user.click(await screen.findByRole('button', { name: '确认付款' }));
  await waitForText('支付成功!');
  expect(bills).toMatchObject([{ amount: '864.00', payWay: 'WXPAY', goodsCode: 'BNT', isPaid: true }]);
  expect(getFees('p2')[0]).toMatchObject({ tip: '续保支付', money: '864.00' });
  expect(policies.find(({ guid }) => guid === 'p2')).toMatchObject({ days: 180 });
});

test('the policy page shows the renewal although the reply to its payment is lost', async () => {
  const user = startApp('bx-run');
  await waitForText('34');
  await tap(user, '车险续保', '30天', '确定', '钱包', '支付');
  setServerFailure({ kind: 'lost', path: 'orderZovaPay', times: 1 });
  await enterPassword();
  await answerDialogContaining('可能已经付款', 0);
  await screen.findByText('64');
});

test("a late reply for the car doesn't replace the policy of the order", async () => {
  const [issued] = policies.filter(({ guid }) => guid === 'p5');
  policies.unshift({ ...issued!, guid: 'older', order: 'BXOLDER' });
  setServerFailure({ kind: 'slow', path: 'Bx/getJqx', times: 1 });
  startApp('jqx-info');
  await waitForText('BXP5');
  await waitForRequests();
  await waitForText('BXP5');
  await waitForText('已发货');
});

test.each([
  ['BNT', 90, '开车 已购天数 履约保证金'],
  ['BNT', 365, '开车 已购天数 支付金额'],
  ['LMK', 365, '开车 停驶 履约保证金'],
  ['YEAR', 365, '已购天数 支付金额'],
  ['CRL', 365, '开车 履约保证金'],
] as const)('the electronic policy for %s and %i days lists: %s', async (bao_type, buy_day, expected) => {
  startApp('bx-list', {
    data: {
      ...(getExample('bx-list').data as object),
      bao_type,
      buy_day,
      szx: 'NO',
      jjrfb: 'NO',
      hhx: 'YES',
      zrx: 'YES',
    },
  });
  await waitForText('2.座位险司机:5万');
  await waitForText('2.自燃险');
  await vi.waitFor(() =>
    expect(
      ['开车', '停驶', '已购天数', '支付金额', '履约保证金']
        .filter(text => getTopWindowQueries().queryByText(text))
        .join(' '),
    ).toBe(expected),
  );
});
