import { beforeEach, expect, test } from 'vitest';
import { coupons, giveCoupon, reserveCoupon, unusedCoupons, usableCoupons } from './coupons';
import { cancelBill, charge, move, payFromWallet, refund } from './money';
import { accountUser } from './world';

const user = accountUser('newcomer');
const usable = (order?: string) => usableCoupons(user, 'CQ', order).length;

beforeEach(() => {
  move(user, 'wallet', 'IN', 100, '充值');
  const coupon = giveCoupon(user, { coupon_name: '喷漆抵扣券', free: '¥50', ev_type: 'CQ' });
  charge(user, { number: 'order-1', amount: 80, name: '喷漆', goods: 'CQ' });
  reserveCoupon('order-1', coupon);
});

test('a coupon belongs to its order alone, and is free again when that is cancelled', () => {
  expect([usable(), usable('order-2'), usable('order-1')]).toEqual([0, 0, 1]);
  cancelBill('order-1');
  expect(usable()).toBe(1);
});

test('it is spent when its order is paid, and comes back with the money', () => {
  payFromWallet(user, 'order-1');
  expect([unusedCoupons(user), usable('order-1')]).toEqual([0, 0]);
  refund('order-1', { part: 'door', amount: 30 });
  expect(usable()).toBe(0);
  refund('order-1', { part: 'roof', amount: 50 });
  expect(usable()).toBe(1);
});

test('an order that takes another coupon, or none, gives the first one back', () => {
  reserveCoupon('order-1');
  expect(usable()).toBe(1);
  expect(coupons.filter(({ order }) => order)).toEqual([]);
});
