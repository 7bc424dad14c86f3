import { cleanup, screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { pressBack } from '@/engine/back';
import { refreshAllPages } from '@/widget/script/auto-refresh';
import { coupons } from '../../../../standin/coupons';
import { pressCaseButton } from '../../../../standin/decisions';
import { setServerFailure, REFUSAL_REASON } from '../../../../standin/failure';
import { calculateBalance } from '../../../../standin/money';
import { paintOrders } from '../../../../standin/paint';
import { vehicles } from '../../../../standin/vehicles';
import { getDemoUser } from '../../../../standin/world';
import {
  pressDialogButton,
  answerDialogContaining,
  enterPassword,
  joinWindowNames,
  expectToast,
  waitForText,
  tap,
  getTopWindowQueries,
  waitForRequests,
} from '../../../../tests/actions';
import { editResponses } from '../../../../tests/requests';
import { startApp } from '../../../../tests/start-app';
import { getSelectionAfterTap } from './panels';

test.each([
  [['前保险杠', '左前车门', '车顶'], '前保险杠,左前车门,车顶'],
  [['前保险杠', '左前车门', '前保险杠'], '左前车门'],
  [['前保险杠', '左前车门', '整车喷漆'], '整车喷漆'],
  [['整车喷漆', '整车改色'], '整车改色'],
  [['整车改色', '整车改色'], ''],
  [['整车改色', '后车盖'], '后车盖'],
])('after taps on the panels %j, the selection is "%s"', (taps, expected) => {
  expect(taps.reduce(getSelectionAfterTap, []).join()).toBe(expected);
});

const getWalletBalance = () => calculateBalance(getDemoUser('owner'), 'wallet').toNumber();
const findUnusedCoupon = () => coupons.find(({ ev_type, ev_status }) => ev_type === 'CQ' && ev_status === 'NO')!;

test('a paint order with a coupon is paid from the wallet once and can be refunded', async () => {
  const user = startApp('Car-paint');
  const before = getWalletBalance();
  await waitForText('远途 M7');
  await tap(user, '选择产品', '前保险杠', '选择产品');
  await waitForText('¥299.00');
  await tap(user, '高端漆');
  await waitForText('¥399.00');
  await tap(user, '标准漆', '确定');
  await vi.waitFor(() => expect(joinWindowNames()).toBe('root car-paint car-paint-pay'));
  await waitForText('林知夏 13800000001');
  await tap(user, '优惠券', /喷漆抵扣券/, '确定');
  await waitForText('-¥50');
  const pay = getTopWindowQueries().getByRole('button', { name: '立即支付（¥249.00）' });
  pay.click();
  pay.click();
  expect(await pressDialogButton()).toContain('249.00元');
  await enterPassword();
  await vi.waitFor(() => expect(joinWindowNames()).toContain('payok'));
  expect(before - getWalletBalance()).toBeCloseTo(249);
  const order = paintOrders[0]!;
  expect([
    paintOrders.filter(({ postions, is_pay }) => postions === '前保险杠' && is_pay === 'YES').length,
    order.coupon_guid,
  ]).toEqual([1, 'coupon-CQ20268813']);
  expect(findUnusedCoupon()).toBeUndefined();

  cleanup();
  const nextUser = startApp('Car-paint-detail', { data: { order_num: order.order_num } });
  await waitForText(order.code);
  await waitForText('¥249.00');
  await tap(nextUser, '申请退款');
  expect(await pressDialogButton()).toBe('确认退款');
  await waitForText('已退款');
  expect(getWalletBalance()).toBeCloseTo(before);
  const other = paintOrders.find(({ is_pay }) => is_pay === 'YES')!;
  expect(pressCaseButton({ kind: '喷漆核销', id: other.order_num, label: '扫码核销' })).toBe('');
  expect(other.is_pay).toBe('USED');
});

test('the drawing of one side also colours the chosen panels of another tab', async () => {
  const user = startApp('Car-paint');
  await tap(user, '前保险杠', '整车/车顶');
  const isColoured = (panel: string) => document.querySelector(`[data-panel=${panel}]`)!.classList.contains('lit');
  expect(['前保险杠', '前车盖', '车顶'].map(isColoured)).toEqual([true, false, false]);
});

test('the paint page selects the car that the user adds when asked for one', async () => {
  startApp('Car-paint', { as: 'newcomer' });
  expect(await pressDialogButton()).toContain('请先添加车辆');
  await vi.waitFor(() => expect(joinWindowNames()).toBe('root car-paint chooseCar'));
  vehicles.push({ ...vehicles[0]!, car_guid: 'car-new', user: getDemoUser('newcomer').guid });
  pressBack();
  await waitForText('远途 M7');
});

test('choosing a paint product loads the car again if the first request was refused', async () => {
  setServerFailure({ kind: 'refused', path: 'Paint/getCar' });
  const user = startApp('Car-paint');
  await waitForText(/点击重试/);
  await tap(user, '前保险杠', '选择产品');
  await expectToast(REFUSAL_REASON);
  setServerFailure();
  await tap(user, '选择产品');
  await waitForText('¥299.00');
});

test.each([
  [undefined, '标准漆'],
  ['NO', '高端漆'],
] as const)('the user can choose the standard paint unless the server answers NO (%s)', async (allowed, first) => {
  editResponses('Paint/is_select_normal', reply =>
    Object.assign(reply, { status: allowed ? 200 : 201, is_select_normal: allowed }),
  );
  const user = startApp('Car-paint');
  if (!allowed) await answerDialogContaining('暂无当前车型价格区间');
  await waitForText('远途 M7');
  await tap(user, '前保险杠', '选择产品');
  const isChosen = (paint: string) =>
    vi.waitFor(() =>
      expect(
        getTopWindowQueries()
          .getByRole('button', { name: new RegExp(`^${paint}`) })
          .getAttribute('aria-pressed'),
      ).toBe('true'),
    );
  await isChosen(first);
  await tap(user, '高端漆');
  await isChosen('高端漆');
  await tap(user, '标准漆');
  if (allowed) await expectToast('30万以上的车无法选择普通漆');
  await isChosen(allowed ? '高端漆' : '标准漆');
});

test('a paint order whose payment was cancelled can be paid later from its order page', async () => {
  const user = startApp('Car-paint-pay');
  await waitForText('林知夏 13800000001');
  const count = paintOrders.length;
  await tap(user, '支付宝', /立即支付/);
  await pressDialogButton();
  await user.click(await screen.findByRole('button', { name: '取消' }));
  await vi.waitFor(() => expect(paintOrders).toHaveLength(count + 1));
  expect(paintOrders[0]!.is_pay).toBe('NO');

  cleanup();
  const nextUser = startApp('Car-paint-detail', { data: { order_num: paintOrders[0]!.order_num } });
  await tap(nextUser, '立即支付');
  await vi.waitFor(() => expect(joinWindowNames()).toContain('car-paint-pays'));
  await tap(nextUser, '微信', '立即支付');
  await pressDialogButton();
  await nextUser.click(await screen.findByRole('button', { name: '确认付款' }));
  await vi.waitFor(() => expect(paintOrders[0]!.is_pay).toBe('YES'));
  expect(paintOrders).toHaveLength(count + 1);
});

test('after a cancelled payment, a paint order with a coupon is paid from the list of orders', async () => {
  const before = getWalletBalance();
  // The server answers without payment data.
  editResponses('paint/order_info', answer => {
    for (const field of ['payMoney', 'order_info'] as const) delete answer[field];
  });
  const count = paintOrders.length;
  const user = startApp('Car-paint-pay');
  await waitForText('林知夏 13800000001');
  await tap(user, '优惠券', /喷漆抵扣券/, '确定', '支付宝', /立即支付/);
  await pressDialogButton();
  await user.click(await screen.findByRole('button', { name: '取消' }));
  refreshAllPages();
  await waitForRequests();
  await tap(user, '立即支付（¥1003.36）');
  await pressDialogButton();
  await answerDialogContaining('请在“漆面订单”中支付上一笔订单，或取消它后重新下单');
  expect(paintOrders).toHaveLength(count + 1);

  await vi.waitFor(() => expect(joinWindowNames()).toContain('car-paint-order'));
  await tap(user, '¥1053.36', '应付金额：');
  for (const text of ['¥1053.36', '¥1003.36']) await waitForText(text);
  await tap(user, '立即支付', /^钱包/, '立即支付');
  await pressDialogButton();
  await enterPassword();
  await waitForText('支付成功!');
  await waitForText('¥1003.36');
  expect(before - getWalletBalance()).toBeCloseTo(1003.36);
});

test('a paint order whose reply is lost costs the same at the next try', async () => {
  const user = startApp('Car-paint-pay');
  await waitForText('林知夏 13800000001');
  await tap(user, '优惠券', /喷漆抵扣券/, '确定', '支付宝');
  setServerFailure({ kind: 'lost', path: 'paint/create_order' });
  await tap(user, '立即支付（¥1003.36）');
  await pressDialogButton();
  await waitForRequests();
  expect(paintOrders[0]!.is_pay).toBe('NO');
  refreshAllPages();
  await waitForRequests();
  await waitForText('立即支付（¥1003.36）');
});

test('the paint checkout offers a retry when its request for coupons is refused', async () => {
  setServerFailure({ kind: 'refused', path: 'get_coupon', times: 1 });
  const user = startApp('Car-paint-pay');
  await tap(user, '点击重试', /喷漆抵扣券/, '取消', '未选择', /喷漆抵扣券/, '确定');
  await waitForText('-¥50');
});

test("the wallet can't be chosen for a paint order if its balance is too low", async () => {
  const user = startApp('Car-paint-pay', { as: 'newcomer' });
  await user.click(await screen.findByText('余额不足'));
  expect(screen.getAllByRole('radio').map(way => way.getAttribute('aria-checked'))).toEqual(['false', 'true', 'false']);
});

test('the coupon of an unpaid paint order can be used again once the order is cancelled', async () => {
  let user = startApp('Car-paint-pay');
  await waitForText('林知夏 13800000001');
  await tap(user, '优惠券', /喷漆抵扣券/, '确定', '支付宝', /立即支付/);
  await pressDialogButton();
  await user.click(await screen.findByRole('button', { name: '取消' }));
  await waitForRequests();
  cleanup();
  user = startApp('Car-paint-detail', { data: { order_num: paintOrders[0]!.order_num } });
  await tap(user, '取消订单');
  await pressDialogButton();
  await waitForText('已取消');
  cleanup();
  user = startApp('Car-paint-pay');
  await tap(user, '优惠券', /喷漆抵扣券/, '确定');
  await waitForText('-¥50');
});

test.each([
  ['YES', '申请退款', 'paint/tui', '已退款'],
  ['NO', '取消订单', 'paint/cancel', '已取消'],
])(
  'a paint order in state %s shows its new state although the reply to "%s" is lost',
  async (state, button, path, shown) => {
    const user = startApp('Car-paint-detail', {
      data: { order_num: paintOrders.find(({ is_pay }) => is_pay === state)!.order_num },
    });
    setServerFailure({ kind: 'lost', path });
    await tap(user, button);
    await pressDialogButton();
    await waitForText(shown);
    expect(screen.queryByText(button)).toBeNull();
  },
);
