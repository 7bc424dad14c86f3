import { cleanup, screen } from '@testing-library/vue';
import type { UserEvent } from '@testing-library/user-event';
import { expect, test, vi } from 'vitest';
import { windows } from '@/engine/windows';
import { bills } from '../../../../standin/money';
import { ordersOf } from '../../../../standin/service-orders';
import { accountUser } from '../../../../standin/world';
import { enterPassword, says, see, tap, top } from '../../../../tests/hand';
import { quiet } from '../../../../tests/pages';
import { changeAnswers, startApp } from '../../../../tests/phone';

const fill = async (user: UserEvent, fields: Record<string, string>) => {
  for (const [hint, text] of Object.entries(fields)) await user.type(top().getByPlaceholderText(hint), text);
};
const value = (hint: string) => top().getByPlaceholderText<HTMLInputElement>(hint).value;
const person = { 姓名: '林知夏', 联系电话号码: '13800000001' };

test.each([
  ['油卡充值', { 油卡卡号: '9130010020268866' }, '500元', '475.00'],
  ['话费充值', {}, '200元', '190.00'],
])('%s: what is missing is told, a cancelled order keeps its fields, a paid one empties them', async (kind, more, amount, paid) => {
  const user = startApp('index-frame5');
  await see(/95到账100$/);
  await tap(user, kind, '立即充值');
  await says('油卡卡号' in more ? '请输入卡号' : '请输入姓名');
  await fill(user, { ...more, ...person });
  await tap(user, amount, '立即充值');
  await user.click(await screen.findByText('取消'));
  await tap(user, '微信', '立即充值');
  await user.click(await screen.findByText('确认付款'));
  await says('支付成功');
  expect(value('姓名')).toBe('');
  expect(bills.filter(bill => bill.paid).map(bill => bill.amount)).toEqual([paid]);
});

test('a new user\'s coupon makes the first fuel card cheaper, and the orders show it', async () => {
  for (const [coupon, card] of [['50元现金券', '9130010020268866'], ['0元现金券', '1000111100020268877']] as const) {
    const user = startApp('index-frame5', { as: 'newcomer' });
    await see(coupon);
    await fill(user, { 油卡卡号: card, ...person });
    // The order of a payment that was broken off gives its coupon to the next.
    for (const ending of ['取消', '确认付款']) {
      await tap(user, '立即充值');
      await user.click(await screen.findByText(ending));
      await quiet();
    }
    cleanup();
  }
  expect(ordersOf(accountUser('newcomer')).map(({ state, amount }) => `${state} ${amount}`).sort()).toEqual(['已完成 900.00', '已完成 950.00', '用户取消 900.00', '用户取消 950.00']);
  startApp('user-my-order', { as: 'newcomer' });
  await vi.waitFor(() => expect(top().getAllByText('加油卡充值')).toHaveLength(4));
});

test('a coupon that leaves nothing to pay is settled by the wallet', async () => {
  changeAnswers('My/recharge', order => { order.payMoney = '0.00'; });
  const user = startApp('index-frame5');
  await tap(user, '话费充值');
  await fill(user, person);
  await tap(user, '立即充值');
  await enterPassword();
  await says('支付成功');
  expect(bills.map(({ way, paid }) => [way, paid])).toEqual([['BAGEPAY', true]]);
});

test('electricity also needs the region, and a refusal leaves everything as it was', async () => {
  const user = startApp('index-frame5');
  await tap(user, '电费充值');
  await fill(user, { 户号: '51010000', ...person });
  await tap(user, '立即充值');
  await says('请选择区域');
  await tap(user, '请选择使用区域');
  await tap(user, '市辖区', '东城区');
  await tap(user, '确定');
  await see('北京市 北京市 东城区');
  await tap(user, '立即充值');
  await says('电费号码不存在，请核对后再试');
  expect([value('户号'), bills.length]).toEqual(['51010000', 0]);
});

test('a new user has coupons, no card of 500, and an offer to share, after which the page starts afresh', async () => {
  const user = startApp('index-frame5', { as: 'newcomer' });
  await see(/元加油现金券可用/);
  await tap(user, '500元');
  expect(top().getByRole('button', { pressed: true }).textContent).toBe('1000元');
  await tap(user, '话费充值', '点我立即分享吧');
  await user.click(await screen.findByText('预览'));
  expect(windows.at(-1)!.param).toMatchObject({ url: expect.stringMatching(/kind=tel&c=880002&g=&u=user-newcomer$/) as string });
  windows.pop();
  await tap(user, '点我立即分享吧');
  for (const button of ['分享给微信好友', '分享成功']) await user.click(await screen.findByText(button));
  await says('分享成功,数据监测已建立!');
  await see(/元加油现金券可用/);
});
