import { beforeEach, expect, test } from 'vitest';
import { coupons, giveCoupon, setCouponOfOrder, countUnusedCoupons, getUsableCoupons } from './coupons';
import { cancelBill, prepareBill, addMovement, payFromWallet, refund } from './money';
import { getDemoUser } from './world';

const user = getDemoUser('newcomer');
const countUsable = (order?: string) => getUsableCoupons(user, 'CQ', order).length;

beforeEach(() => {
  addMovement(user, 'wallet', 'IN', 100, '充值');
  const coupon = giveCoupon(user, { coupon_name: '喷漆抵扣券', free: '¥50', ev_type: 'CQ' });
  prepareBill(user, { number: 'order-1', amount: 80, name: '喷漆', goodsCode: 'CQ' });
  setCouponOfOrder('order-1', coupon);
});

test('a reserved coupon is usable only for its order, until that is cancelled', () => {
  expect([countUsable(), countUsable('order-2'), countUsable('order-1')]).toEqual([0, 0, 1]);
  cancelBill('order-1');
  expect(countUsable()).toBe(1);
});

test('a coupon is spent when its order is paid, and returned once all is refunded', () => {
  payFromWallet(user, 'order-1');
  expect([countUnusedCoupons(user), countUsable('order-1')]).toEqual([0, 0]);
  refund('order-1', { part: 'door', amount: 30 });
  expect(countUsable()).toBe(0);
  refund('order-1', { part: 'roof', amount: 50 });
  expect(countUsable()).toBe(1);
});

test('a coupon that is removed from its order is usable again', () => {
  setCouponOfOrder('order-1');
  expect(countUsable()).toBe(1);
  expect(coupons.filter(({ order }) => order)).toEqual([]);
});
