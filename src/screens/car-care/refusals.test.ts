import { screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { failNow } from '../../../standin/failure';
import { see, tap } from '../../../tests/hand';
import { quiet } from '../../../tests/pages';
import { startApp } from '../../../tests/phone';

test.each([
  ['yuyue-maintain-record', 'list_baoyao', '还没有预约记录'],
  ['business-lists-screen', 'bus_list', '附近还没有可使用的门店'],
  ['business-all-comments', 'comment_list', '还没有评价'],
  ['Car-paint', 'getCar', '请先添加车辆'],
  ['car-wash-coupon', 'getCouponList', '没有可用的洗车优惠券'],
  ['car-wash-order-list', 'OrderList', '暂时还没有数据'],
  ['car-wash-yuyue', 'service_detail', '外观标准洗车'],
  ['win-wash-time', 'order_time', '当天没有可预约的时间'],
] as const)('%s doesn\'t take a refusal for an answer, and offers another try', async (page, path, words) => {
  failNow({ kind: 'unable', path });
  const user = startApp(page);
  await see(/点击重试/);
  expect(screen.queryAllByText(words)).toEqual([]);
  failNow();
  await tap(user, /点击重试/);
  await quiet();
  await vi.waitFor(() => expect(screen.queryByText(/点击重试/)).toBeNull());
});
