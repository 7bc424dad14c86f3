import { expect, test } from 'vitest';
import { balance, cancelBill, charge, payFromWallet, refund, settleBill } from './money';
import { accountUser } from './world';

const owner = () => accountUser('owner');
const owned = () => [balance(owner(), 'wallet').toFixed(2), balance(owner(), 'red').toFixed(2)];
const bill = { number: 'order-1', amount: 90, red: 10, name: '洗车', goods: 'WASH' };

test('an order is signed again for another way, paid once, and gives its money back once', () => {
  expect(owned()).toEqual(['2718.40', '234.60']);
  charge(owner(), bill, 'ALIPAY');
  expect(charge(owner(), bill, 'WXPAY')).toMatchObject({ orderNum: 'order-1', order_info: { prepay_id: 'order-1' } });
  expect(payFromWallet(owner(), 'order-1')).toBeUndefined();
  expect(payFromWallet(owner(), 'order-1')).toBe('订单已支付');
  expect(charge(owner(), bill, 'ALIPAY')).toMatchObject({ msg: '订单已支付' });
  expect(owned()).toEqual(['2628.40', '224.60']);
  expect([refund('order-1'), refund('order-1')]).toEqual([true, false]);
  expect(owned()).toEqual(['2718.40', '234.60']);
});

test('parts are refunded one by one, never more than was paid, and into the wallet only where it came from or is told to go', () => {
  charge(owner(), { ...bill, red: 0 }, 'ALIPAY');
  expect(refund('order-1')).toBe(false);
  settleBill('order-1', 'ALIPAY');
  expect(['a', 'a', 'b', 'c'].map(part => refund('order-1', { part, amount: 40, toWallet: part === 'b' }))).toEqual([true, false, true, false]);
  expect(owned()).toEqual(['2758.40', '234.60']);
});

test('a cancelled order takes no money any more', () => {
  charge(owner(), bill, 'ALIPAY');
  cancelBill('order-1');
  expect([settleBill('order-1', 'ALIPAY'), payFromWallet(owner(), 'order-1')]).toEqual([false, '订单不存在']);
});
