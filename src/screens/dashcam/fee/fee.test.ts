import { screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { toast } from '@/engine/dialogs';
import { openInWin } from '@/widget/script/win';
import { balance, bills, move } from '../../../../standin/money';
import { coupons } from '../../../../standin/coupons';
import { dashcams } from '../../../../standin/dashcams/world';
import { failNow } from '../../../../standin/failure';
import { accountUser } from '../../../../standin/world';
import { answerTo, changeAnswers, enterPassword, names, see, tap } from '../../../../tests/hand';
import { quiet } from '../../../../tests/pages';
import { startApp } from '../../../../tests/phone';
import { hubParam } from '../examples';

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

test('while the service hasn\'t heard of a payment by Alipay, the hub doesn\'t show the old day, nor remind of it', async () => {
  vi.useFakeTimers({ shouldAdvanceTime: true });
  const user = startApp('vtl-shebei-fun');
  await tap(user, '立即充值', '支付宝');
  failNow({ kind: 'late' });
  await tap(user, '支付');
  await answerTo('确认Vantrel续费365元', 0);
  await user.click(await screen.findByRole('button', { name: '确认付款' }));
  await tap(user, '返回我的设备');
  await see('服务到期：已续费，稍后更新');
  openInWin({ name: 'vtl-shebei-fun', page: 'vtl-shebei-fun', title: '我的设备', data: hubParam });
  await see('服务到期：已续费，稍后更新');
  expect(screen.queryByText('立即充值')).toBeNull();
  await vi.advanceTimersByTimeAsync(21_000);
  await see(`服务到期：${dayOf(ETC).toISOString().slice(0, 10)}`);
  expect(paid()).toEqual([['365.00', 'ALIPAY']]);
});

test('a hub and its fee without an answer to show say nothing of their own accord', async () => {
  changeAnswers('Custom/vt_recharge', /^.*$/g, '{"status":201,"msg":"该设备未开通服务"}');
  const user = startApp('vtl-shebei-fun');
  await see('服务到期：0000-00-00');
  await quiet();
  expect([toast.value, screen.queryByText(/点击重试/)]).toEqual([undefined, null]);
  await tap(user, '服务费充值', '支付');
  await answerTo('该设备未开通服务', 0);
});
