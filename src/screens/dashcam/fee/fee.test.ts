import { screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { dialog, toast } from '@/engine/dialogs';
import { openInWin } from '@/widget/script/win';
import { coupons } from '../../../../standin/coupons';
import { dashcams } from '../../../../standin/dashcams/devices';
import { setServerFailure } from '../../../../standin/failure';
import { calculateBalance, bills, addMovement } from '../../../../standin/money';
import { formatDate } from '../../../../standin/times';
import { getDemoUser } from '../../../../standin/world';
import {
  answerDialogContaining,
  enterPassword,
  joinWindowNames,
  waitForText,
  tap,
  waitForRequests,
} from '../../../../tests/actions';
import { answerWith } from '../../../../tests/requests';
import { startApp } from '../../../../tests/start-app';
import { hubParam } from '../examples';

const [ETC, PLAIN] = [0, 1];
const getExpiry = (index: number) => new Date(dashcams[index]!.paidUntil);
const getPaidBills = () => bills.filter(bill => bill.isPaid).map(({ amount, payWay }) => [amount, payWay]);
/** Counts the years added since this call. */
function createYearCounter(index: number) {
  const before = getExpiry(index).getFullYear();
  return () => getExpiry(index).getFullYear() - before;
}

test('two years of dashcam service are charged to the wallet once although a reply is lost', async () => {
  const countAddedYears = createYearCounter(ETC);
  const user = startApp('vtl-shebei-fun');
  await answerDialogContaining('还有5天到期', 1);
  addMovement(getDemoUser('owner'), 'wallet', 'IN', 2000, '充值');
  await tap(user, '730.00元');
  setServerFailure({ kind: 'lost', path: 'Custom/zova_pay', times: 1 });
  await tap(user, '支付');
  await enterPassword();
  await answerDialogContaining('可能已经付款', 0);
  await tap(user, '支付');
  await enterPassword();
  await waitForText('充值成功！');
  expect([getPaidBills(), countAddedYears()]).toEqual([[['730.00', 'BAGEPAY']], 2]);
  expect(coupons[0]!.coupon_name).toContain('机油');
  await tap(user, '返回我的设备');
  expect(joinWindowNames()).toBe('root vtl-shebei-fun');
  const day = formatDate(getExpiry(ETC).getTime());
  await waitForText(`服务到期：${day}`);
});

test('no reminder of the fee opens over the page on which the user pays it', async () => {
  setServerFailure({ kind: 'slow', path: 'Custom/vt_recharge', times: 1 });
  const user = startApp('vtl-shebei-fun');
  await tap(user, '服务费充值', '730.00元');
  await waitForRequests();
  expect(dialog.value).toBeUndefined();
});

test('a user with too little money in the wallet pays the dashcam fee by WeChat Pay', async () => {
  const countAddedYears = createYearCounter(PLAIN);
  const owner = getDemoUser('owner');
  addMovement(owner, 'wallet', 'OUT', calculateBalance(owner, 'wallet').minus(296), '消费');
  // The hub's balance is outdated.
  const user = startApp('vtl2-rechange-fw', { data: { id: 'eye-2', user_zova_money: '5000.00' } });
  await waitForText('余额 ¥296.00');
  await tap(user, '297.00元');
  await waitForText('余额不足');
  await tap(user, '微信');
  await tap(user, '支付');
  await answerDialogContaining('确认Vantrel续费297元', 0);
  await user.click(await screen.findByRole('button', { name: '取消' }));
  await answerDialogContaining('支付失败', 0);
  await tap(user, '支付');
  await answerDialogContaining('确认Vantrel续费297元', 0);
  await user.click(await screen.findByRole('button', { name: '确认付款' }));
  await waitForText('充值成功！');
  expect(screen.queryByText('查看兑换券')).toBeNull();
  expect([getPaidBills(), countAddedYears()]).toEqual([[['297.00', 'WXPAY']], 3]);
});

test.each([
  ['取消', '支付失败'],
  ['没有返回结果', '可能已经付款'],
])('the wallet pays an order of its own after a payment by WeChat that ended with "%s"', async (ending, said) => {
  const countAddedYears = createYearCounter(PLAIN);
  const user = startApp('vtl2-rechange-fw');
  await tap(user, '微信', '支付');
  await answerDialogContaining('确认Vantrel续费99元', 0);
  await user.click(await screen.findByRole('button', { name: ending }));
  await answerDialogContaining(said, 0);
  await tap(user, /^钱包/, '支付');
  await enterPassword();
  if (ending !== '取消') await answerDialogContaining('重新下单并付款');
  await waitForText('充值成功！');
  expect([getPaidBills(), countAddedYears()]).toEqual([[['99.00', 'BAGEPAY']], 1]);
});

test('after an Alipay payment, the hub hides the old expiry date until the service updates it', async () => {
  vi.useFakeTimers({ shouldAdvanceTime: true });
  const user = startApp('vtl-shebei-fun');
  await answerDialogContaining('还有5天到期', 1);
  await tap(user, '支付宝');
  setServerFailure({ kind: 'late' });
  await tap(user, '支付');
  await answerDialogContaining('确认Vantrel续费365元', 0);
  await user.click(await screen.findByRole('button', { name: '确认付款' }));
  await tap(user, '返回我的设备');
  await waitForText('服务到期：已续费，稍后更新');
  openInWin({ name: 'vtl-shebei-fun', page: 'vtl-shebei-fun', title: '我的设备', data: hubParam });
  await waitForText('服务到期：已续费，稍后更新');
  expect(dialog.value).toBeUndefined();
  await vi.advanceTimersByTimeAsync(21_000);
  await waitForText(`服务到期：${formatDate(getExpiry(ETC).getTime())}`);
  expect(getPaidBills()).toEqual([['365.00', 'ALIPAY']]);
});

test('the hub shows why there is no service fee only when the user tries to pay', async () => {
  answerWith('Custom/vt_recharge', { status: 201, msg: '该设备未开通服务' });
  const user = startApp('vtl-shebei-fun');
  await waitForText('服务到期：--');
  await waitForRequests();
  expect([toast.value, screen.queryByText(/点击重试/)]).toEqual([undefined, null]);
  await tap(user, '服务费充值', '支付');
  await answerDialogContaining('该设备未开通服务', 0);
});
