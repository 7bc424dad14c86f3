import { expect, test } from 'vitest';
import { unusedCoupons, usableCoupons } from '../coupons';
import { decide } from '../decisions';
import { balance, payFromWallet } from '../money';
import { accountUser } from '../world';
import { afterSaleAnswers, cases } from './after-sales';
import { checkoutAnswers } from './checkout';
import { linesOf, orders } from './orders';

const user = accountUser('owner');
const owned = () => [balance(user, 'wallet').toFixed(2), balance(user, 'red').toFixed(2), unusedCoupons(user)];

test('goods that are returned one by one bring back every cent, the red packets and the coupon', () => {
  const before = owned();
  const made = checkoutAnswers['Shop/createOrder']({
    ids: 'cart-1,cart-2,cart-3', person: '林知夏', tel: '13800000001', addr: '成都市', zip: '5101', paymentType: 'BAGEPAY', orderMyin: '1500', payPrice: '381.15', coupon_guid: usableCoupons(user, 'SHOP')[0]!.guid,
  } as Parameters<typeof checkoutAnswers['Shop/createOrder']>[0], { user });
  expect(made).toHaveProperty('data');
  const order = orders[0]!;
  expect(payFromWallet(user, order.number)).toBeUndefined();
  expect(owned()).not.toEqual(before);
  for (const { id } of linesOf(order)) {
    afterSaleAnswers['My/createApply']({ itemGuid: id, userGuid: '', type: 'TUI', cause: '质量问题', tel: '', message: '', img: '', num: '1' }, { user });
    Object.assign(cases[0]!, { state: 'UFH' });
    expect(decide({ kind: '商城售后', id: cases[0]!.number, label: '收货并退款' })).toBe('');
  }
  expect(owned()).toEqual(before);
});
