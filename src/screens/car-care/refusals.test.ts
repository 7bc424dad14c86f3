import { screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { setServerFailure } from '../../../standin/failure';
import { waitForText, tap, waitForRequests } from '../../../tests/actions';
import { startApp } from '../../../tests/start-app';

test.each([
  ['yuyue-maintain-record', 'list_baoyao', '还没有预约记录'],
  ['business-lists-screen', 'bus_list', '附近暂无可使用免费洗车券的门店'],
  ['business-all-comments', 'comment_list', '还没有评价'],
  ['Car-paint', 'getCar', '请先添加车辆'],
  ['car-wash-coupon', 'getCouponList', '没有可用的洗车优惠券'],
  ['car-wash-order-list', 'OrderList', '暂时还没有数据'],
  ['car-wash-yuyue', 'service_detail', '外观标准洗车'],
  ['win-wash-time', 'order_time', '当天没有可预约的时间'],
] as const)(
  '%s offers a retry after a refused request instead of showing an empty result',
  async (page, path, words) => {
    setServerFailure({ kind: 'unable', path });
    const user = startApp(page);
    await waitForText(/点击重试/);
    expect(screen.queryAllByText(words)).toEqual([]);
    setServerFailure();
    await tap(user, /点击重试/);
    await waitForRequests();
    await vi.waitFor(() => expect(screen.queryByText(/点击重试/)).toBeNull());
  },
);
