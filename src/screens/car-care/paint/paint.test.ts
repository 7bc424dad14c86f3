import { cleanup, screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { pressBack } from '@/engine/back';
import { add } from '@/widget/script/money';
import { coupons } from '../../../../standin/coupons';
import { decide } from '../../../../standin/decisions';
import { failNow, REASON } from '../../../../standin/failure';
import { balance } from '../../../../standin/money';
import { paintAnswers, paintOrders } from '../../../../standin/paint';
import { vehicles } from '../../../../standin/vehicles';
import { accountUser } from '../../../../standin/world';
import { quiet } from '../../../../tests/pages';
import { changeAnswers, startApp } from '../../../../tests/phone';
import { answer, answerTo, enterPassword, names, says, see, tap, top } from '../../../../tests/hand';
import { toggled } from './panels';
import type { PaintPriceQuote } from './requests';

test.each([
  [['前保险杠', '左前车门', '车顶'], '前保险杠,左前车门,车顶'],
  [['前保险杠', '左前车门', '前保险杠'], '左前车门'],
  [['前保险杠', '左前车门', '整车喷漆'], '整车喷漆'],
  [['整车喷漆', '整车改色'], '整车改色'],
  [['整车改色', '整车改色'], ''],
  [['整车改色', '后车盖'], '后车盖'],
])('tapping %j leaves %s', (taps, left) => {
  expect(taps.reduce(toggled, []).join()).toBe(left);
});

test('the discount and what is left of the price make up the whole, to the cent', () => {
  const { normal, high } = paintAnswers['Paint/calcula']({ postions: '前保险杠,前车盖,车顶,左裙边,左后视镜' }) as PaintPriceQuote;
  for (const { or_price, youhui, pay_price } of [normal, high]) expect(add(youhui, pay_price)).toBe(Number(or_price));
});

const wallet = () => balance(accountUser('owner'), 'wallet').toNumber();
const coupon = () => coupons.find(({ ev_type, ev_status }) => ev_type === 'CQ' && ev_status === 'NO')!;

test('panels are priced, an order with a coupon is paid from the wallet, used by its code, and another one is refunded', async () => {
  const user = startApp('Car-paint');
  const before = wallet();
  await see('远途 M7');
  await tap(user, '选择产品', '前保险杠', '选择产品');
  await see('¥299.00');
  await tap(user, '高端漆');
  await see('¥399.00');
  await tap(user, '标准漆', '确定');
  await vi.waitFor(() => expect(names()).toBe('root car-paint car-paint-pay'));
  await see('林知夏 13800000001');
  await tap(user, '优惠券', /喷漆抵扣券/, '确定');
  await see('-¥50');
  const pay = top().getByRole('button', { name: '立即支付（¥249.00）' });
  pay.click();
  pay.click();
  expect(await answer()).toContain('249.00元');
  await enterPassword();
  await vi.waitFor(() => expect(names()).toContain('payok'));
  expect(before - wallet()).toBeCloseTo(249);
  const order = paintOrders[0]!;
  expect([paintOrders.filter(({ postions, is_pay }) => postions === '前保险杠' && is_pay === 'YES').length, order.coupon_guid]).toEqual([1, 'coupon-CQ20268813']);
  expect(coupon()).toBeUndefined();

  cleanup();
  const again = startApp('Car-paint-detail', { data: { order_num: order.order_num } });
  await see(order.code);
  await tap(again, '申请退款');
  expect(await answer()).toBe('确认退款');
  await see('已退款');
  expect(wallet()).toBeCloseTo(before);
  const other = paintOrders.find(({ is_pay }) => is_pay === 'YES')!;
  expect(decide({ kind: '喷漆核销', id: other.order_num, label: '扫码核销' })).toBe('');
  expect(other.is_pay).toBe('USED');
});

test('a car that was added on the way to choose one is taken without being chosen', async () => {
  startApp('Car-paint', { as: 'newcomer' });
  expect(await answer()).toContain('请先添加车辆');
  await vi.waitFor(() => expect(names()).toBe('root car-paint chooseCar'));
  vehicles.push({ ...vehicles[0]!, car_guid: 'car-new', user: accountUser('newcomer').guid });
  pressBack();
  await see('远途 M7');
});

test('a car that nobody can tell now is asked for again by whoever chooses a product', async () => {
  failNow({ kind: 'refused', path: 'Paint/getCar' });
  const user = startApp('Car-paint');
  await see(/点击重试/);
  await tap(user, '前保险杠', '选择产品');
  await says(REASON);
  failNow();
  await tap(user, '选择产品');
  await see('¥299.00');
});

test.each([[undefined, '标准漆'], ['NO', '高端漆']] as const)('the paint is the owner\'s choice unless the service says NO (%s)', async (allowed, first) => {
  changeAnswers('Paint/is_select_normal', reply => Object.assign(reply, { status: allowed ? 200 : 201, is_select_normal: allowed }));
  const user = startApp('Car-paint');
  if (!allowed) await answerTo('暂无当前车型价格区间');
  await see('远途 M7');
  await tap(user, '前保险杠', '选择产品');
  const isChosen = (paint: string) => vi.waitFor(() => expect(top().getByRole('button', { name: new RegExp(`^${paint}`) }).getAttribute('aria-pressed')).toBe('true'));
  await isChosen(first);
  await tap(user, '高端漆');
  await isChosen('高端漆');
  await tap(user, '标准漆');
  if (allowed) await says('30万以上的车无法选择普通漆');
  await isChosen(allowed ? '高端漆' : '标准漆');
});

test('a cancelled payment leaves an open order, which is paid from the orders and not made twice', async () => {
  const user = startApp('Car-paint-pay');
  await see('林知夏 13800000001');
  const count = paintOrders.length;
  await tap(user, '支付宝', /立即支付/);
  await answer();
  await user.click(await screen.findByRole('button', { name: '取消' }));
  await vi.waitFor(() => expect(paintOrders).toHaveLength(count + 1));
  expect(paintOrders[0]!.is_pay).toBe('NO');

  cleanup();
  const again = startApp('Car-paint-detail', { data: { order_num: paintOrders[0]!.order_num } });
  await tap(again, '立即支付');
  await vi.waitFor(() => expect(names()).toContain('car-paint-pays'));
  await tap(again, '微信', '立即支付');
  await answer();
  await again.click(await screen.findByRole('button', { name: '确认付款' }));
  await vi.waitFor(() => expect(paintOrders[0]!.is_pay).toBe('YES'));
  expect(paintOrders).toHaveLength(count + 1);
});

test('whoever tries again gets a new order, and its coupon counts each time, also for an order that is found again', async () => {
  const before = wallet();
  // What the record of an order has, and no more.
  changeAnswers('paint/order_info', answer => { for (const field of ['payMoney', 'order_info'] as const) delete answer[field]; });
  const user = startApp('Car-paint-pay');
  await see('林知夏 13800000001');
  await tap(user, '优惠券', /喷漆抵扣券/, '确定');
  await tap(user, '支付宝');
  for (let tries = 0; tries < 2; tries++) {
    await tap(user, /立即支付/);
    await answer();
    await user.click(await screen.findByRole('button', { name: '取消' }));
    await quiet();
  }
  expect(paintOrders.slice(0, 2).map(({ is_pay, free }) => [is_pay, free])).toEqual([['NO', '50'], ['CANCEL', '50']]);

  cleanup();
  const again = startApp('Car-paint-detail', { data: { order_num: paintOrders[0]!.order_num } });
  await tap(again, '立即支付', /^钱包/, '立即支付');
  await answer();
  await enterPassword();
  await see('支付成功!');
  await see('¥1003.36');
  expect(before - wallet()).toBeCloseTo(1003.36);
});

test('coupons that didn\'t come are asked for again before the full price is paid', async () => {
  failNow({ kind: 'refused', path: 'get_coupon', times: 1 });
  const user = startApp('Car-paint-pay');
  await tap(user, '点击重试', /喷漆抵扣券/, '确定');
  await see('-¥50');
});

test('a wallet that holds too little says so and can\'t be chosen', async () => {
  const user = startApp('Car-paint-pay', { as: 'newcomer' });
  await user.click(await screen.findByText('余额不足'));
  expect(screen.getAllByRole('radio').map(way => way.getAttribute('aria-checked'))).toEqual(['false', 'true', 'false']);
});

test('a coupon in an order that was never paid goes to the next one, which ends the first', async () => {
  for (const ending of ['取消', '确认付款']) {
    const user = startApp('Car-paint-pay');
    await see('林知夏 13800000001');
    await tap(user, '优惠券', /喷漆抵扣券/, '确定', '支付宝', /立即支付/);
    await answer();
    await user.click(await screen.findByRole('button', { name: ending }));
    await quiet();
    cleanup();
  }
  expect(paintOrders.slice(0, 2).map(({ is_pay, free }) => [is_pay, free])).toEqual([['YES', '50'], ['CANCEL', '50']]);
});

test.each([['YES', '申请退款', 'paint/tui', '已退款'], ['NO', '取消订单', 'paint/cancel', '已取消']])('an order in state %s shows what became of it though the answer to "%s" was lost', async (state, button, path, shown) => {
  const user = startApp('Car-paint-detail', { data: { order_num: paintOrders.find(({ is_pay }) => is_pay === state)!.order_num } });
  vi.spyOn(console, 'error').mockImplementation(() => {});
  failNow({ kind: 'lost', path });
  await tap(user, button);
  await answer();
  await see(shown);
  expect(screen.queryByText(button)).toBeNull();
});
