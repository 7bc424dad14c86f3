import { expect, test } from 'vitest';
import { countUnusedCoupons, getUsableCoupons } from '../coupons';
import { pressCaseButton } from '../decisions';
import { calculateBalance, payFromWallet } from '../money';
import { getDemoUser, update } from '../world';
import { checkoutHandlers } from './checkout';
import { getOrderLines, orders } from './orders';
import { returnHandlers, goodsReturns } from './returns';

const user = getDemoUser('owner');
const readBalances = () => [
  calculateBalance(user, 'wallet').toFixed(2),
  calculateBalance(user, 'red').toFixed(2),
  countUnusedCoupons(user),
];

test('returning all goods one by one refunds the whole payment, the red packets and the coupon', () => {
  const before = readBalances();
  const createdOrder = checkoutHandlers['Shop/createOrder'](
    {
      ids: 'cart-1,cart-2,cart-3',
      person: '林知夏',
      tel: '13800000001',
      addr: '成都市',
      zip: '5101',
      paymentType: 'BAGEPAY',
      orderMyin: '1500',
      payPrice: '381.15',
      coupon_guid: getUsableCoupons(user, 'SHOP')[0]!.guid,
    } as Parameters<(typeof checkoutHandlers)['Shop/createOrder']>[0],
    { user },
  );
  expect(createdOrder).toHaveProperty('data');
  const order = orders[0]!;
  expect(payFromWallet(user, order.number)).toBeUndefined();
  expect(readBalances()).not.toEqual(before);
  for (const { id } of getOrderLines(order)) {
    returnHandlers['My/createApply'](
      { itemGuid: id, userGuid: '', type: 'TUI', cause: '质量问题', tel: '', message: '', img: '', num: '1' },
      { user },
    );
    update(goodsReturns[0]!, { state: 'UFH' });
    expect(pressCaseButton({ kind: '商城售后', id: goodsReturns[0]!.number, label: '收货并退款' })).toBe('');
  }
  expect(readBalances()).toEqual(before);
});
