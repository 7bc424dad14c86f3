import type { UserEvent } from '@testing-library/user-event';
import { cleanup, screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { windows } from '@/engine/windows';
import { bills } from '../../../../standin/money';
import { expireAndListServiceOrders } from '../../../../standin/service-orders';
import { getDemoUser } from '../../../../standin/world';
import {
  answerDialogContaining,
  answerDialogOfKind,
  enterPassword,
  expectToast,
  waitForText,
  tap,
  getTopWindowQueries,
  waitForRequests,
} from '../../../../tests/actions';
import { editResponses, getRequests } from '../../../../tests/requests';
import { startApp } from '../../../../tests/start-app';

const fill = async (user: UserEvent, fields: Record<string, string>) => {
  for (const [hint, text] of Object.entries(fields))
    await user.type(getTopWindowQueries().getByPlaceholderText(hint), text);
};
const value = (hint: string) => getTopWindowQueries().getByPlaceholderText<HTMLInputElement>(hint).value;
const person = { 姓名: '林知夏', 联系电话号码: '13800000001' };

test.each([
  ['油卡充值', { 油卡卡号: '9130010020268866' }, '500元', '475.00', '卡号：9130010020268866'],
  ['话费充值', {}, '200元', '190.00', '电话号码：13800000001'],
])(
  '%s: the form keeps its fields after a cancelled payment and empties after a paid one',
  async (kind, more, amount, paid, number) => {
    const user = startApp('index-frame5');
    await waitForText(/只付95元$/);
    await tap(user, kind, '立即充值');
    await expectToast('油卡卡号' in more ? '请输入卡号' : '请输入姓名');
    await fill(user, { ...more, ...person });
    await tap(user, amount, '立即充值');
    await answerDialogContaining(`支付金额：${paid}元`);
    await answerDialogOfKind('app', '取消');
    await tap(user, '微信', '立即充值');
    await answerDialogContaining(`支付金额：${paid}元`);
    await answerDialogOfKind('app', '确认付款');
    await answerDialogContaining(`${kind}${amount}\n${number}\n已支付${paid}元`);
    expect(value('姓名')).toBe('');
    expect(bills.filter(bill => bill.isPaid).map(bill => bill.amount)).toEqual([paid]);
  },
);

test('no order is made for a fuel card whose number is too short', async () => {
  const user = startApp('index-frame5');
  await waitForText('立即充值');
  await fill(user, { 油卡卡号: '13800000001', ...person });
  await tap(user, '立即充值');
  await expectToast('油卡卡号应为16位或19位数字');
  expect(getRequests('My/recharge')).toEqual([]);
});

test("a new user's coupon reduces the price of the first fuel card recharge", async () => {
  for (const [coupon, card] of [
    ['50元现金券', '9130010020268866'],
    ['0元现金券', '1000111100020268877'],
  ] as const) {
    const user = startApp('index-frame5', { as: 'newcomer' });
    await waitForText(coupon);
    await fill(user, { 油卡卡号: card, ...person });
    // After a cancelled payment, the next order gets the coupon.
    for (const ending of ['取消', '确认付款']) {
      await tap(user, '立即充值');
      await answerDialogContaining('支付金额');
      await answerDialogOfKind('app', ending);
      await waitForRequests();
    }
    await answerDialogContaining('已支付');
    cleanup();
  }
  expect(
    expireAndListServiceOrders(getDemoUser('newcomer'))
      .map(({ state, amount, card }) => `${state} ${amount} ${card!.flue_idcard}`)
      .sort(),
  ).toEqual([
    '已完成 900.00 9130010020268866',
    '已完成 950.00 1000111100020268877',
    '用户取消 900.00 9130010020268866',
    '用户取消 950.00 1000111100020268877',
  ]);
  startApp('user-my-order', { as: 'newcomer' });
  await vi.waitFor(() => expect(getTopWindowQueries().getAllByText('加油卡充值')).toHaveLength(4));
});

test('a recharge that costs nothing after a coupon is paid from the wallet', async () => {
  editResponses('My/recharge', order => {
    order.payMoney = '0.00';
  });
  const user = startApp('index-frame5');
  await tap(user, '话费充值');
  await fill(user, person);
  await tap(user, '立即充值');
  await enterPassword();
  await answerDialogContaining('已支付0.00元');
  expect(bills.map(({ payWay, isPaid }) => [payWay, isPaid])).toEqual([['BAGEPAY', true]]);
  // The next recharge doesn't go to the wallet, which the page doesn't offer.
  expect(screen.getByRole('radio', { name: '支付宝' }).getAttribute('aria-checked')).toBe('true');
});

test('an electricity recharge needs a region, and a refusal keeps the form filled in', async () => {
  const user = startApp('index-frame5');
  await tap(user, '电费充值');
  await fill(user, { 户号: '51010000', ...person });
  await tap(user, '立即充值');
  await expectToast('请选择区域');
  await tap(user, '请选择使用区域');
  await tap(user, '市辖区', '东城区');
  await tap(user, '确定');
  await waitForText('北京市 北京市 东城区');
  await tap(user, '立即充值');
  await expectToast('电费号码不存在，请核对后再试');
  expect([value('户号'), bills.length]).toEqual(['51010000', 0]);
});

test("a new user sees coupons, can't choose 500 yuan for a fuel card, and can share the offer", async () => {
  const user = startApp('index-frame5', { as: 'newcomer' });
  await waitForText(/元加油现金券可用/);
  await tap(user, '500元');
  expect(getTopWindowQueries().getByRole('button', { pressed: true }).textContent?.trim()).toBe('1000元');
  await tap(user, '话费充值', '点我立即分享吧');
  await user.click(await screen.findByText('预览'));
  expect(windows.at(-1)!.param).toMatchObject({
    url: expect.stringMatching(/kind=tel&c=880002&g=&u=user-newcomer$/) as string,
  });
  windows.pop();
  await tap(user, '点我立即分享吧');
  for (const button of ['分享给微信好友', '分享成功']) await user.click(await screen.findByText(button));
  await expectToast('分享成功');
  await waitForText(/元加油现金券可用/);
});
