import { screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { balance, bills, move } from '../../../../standin/money';
import { coupons } from '../../../../standin/coupons';
import { dashcams } from '../../../../standin/dashcams/world';
import { failNow } from '../../../../standin/failure';
import { accountUser } from '../../../../standin/world';
import { answerTo, enterPassword, names, see, tap } from '../../../../tests/hand';
import { startApp } from '../../../../tests/phone';

const [ETC, PLAIN] = [0, 1];
const dayOf = (place: number) => new Date(dashcams[place]!.paidUntil);
const paid = () => bills.filter(one => one.paid).map(({ amount, way }) => [amount, way]);
/** Years by which the service now ends later. */
function yearsMore(place: number) {
  const before = dayOf(place).getFullYear();
  return () => dayOf(place).getFullYear() - before;
}

test('from the hub two years are paid from the wallet once, though no answer came at first, and the hub shows the new date', async () => {
  const more = yearsMore(ETC);
  const user = startApp('vtl-shebei-fun');
  await tap(user, '立即充值');
  move(accountUser('owner'), 'wallet', 'IN', 2000, '充值');
  await tap(user, '730.00元');
  failNow({ kind: 'lost', path: 'Custom/zova_pay', times: 1 });
  vi.spyOn(console, 'error').mockImplementation(() => {});
  await tap(user, '支付');
  await enterPassword();
  await answerTo('可能已经付款', 0);
  await tap(user, '支付');
  await enterPassword();
  await see('充值成功！');
  expect([paid(), more()]).toEqual([[['730.00', 'BAGEPAY']], 2]);
  expect(coupons[0]!.coupon_name).toContain('机油');
  await tap(user, '返回我的设备');
  expect(names()).toBe('root vtl-shebei-fun');
  const day = dayOf(ETC).toISOString().slice(0, 10);
  await see(`服务到期：${day}`);
});

test('a wallet that is short says so, and another way pays once it isn\'t cancelled', async () => {
  const more = yearsMore(PLAIN);
  const owner = accountUser('owner');
  move(owner, 'wallet', 'OUT', balance(owner, 'wallet').minus(296), '消费');
  // The hub has told an older balance.
  const user = startApp('vtl2-rechange-fw', { data: { id: 'eye-2', user_zova_money: '5000.00' } });
  await see('余额 ¥296.00');
  await tap(user, '297.00元', '支付');
  await answerTo('余额不足', 0);
  await tap(user, '微信');
  await tap(user, '支付');
  await answerTo('确认Vantrel续费297元', 0);
  await user.click(await screen.findByRole('button', { name: '取消' }));
  await answerTo('支付失败', 0);
  await tap(user, '支付');
  await answerTo('确认Vantrel续费297元', 0);
  await user.click(await screen.findByRole('button', { name: '确认付款' }));
  await see('充值成功！');
  expect(screen.queryByText('查看兑换券')).toBeNull();
  expect([paid(), bills.length, more()]).toEqual([[['297.00', 'WXPAY']], 1, 3]);
});
