import { expect, test } from 'vitest';
import { inbox } from './inbox';
import { calculateBalance, cancelBill, prepareBill, payFromWallet, refund, refundAndNotify, settleBill } from './money';
import { getDemoUser } from './world';

const owner = () => getDemoUser('owner');
const readBalances = () => [
  calculateBalance(owner(), 'wallet').toFixed(2),
  calculateBalance(owner(), 'red').toFixed(2),
];
const bill = { number: 'order-1', amount: 90, red: 10, name: '洗车', goodsCode: 'WASH' };

test('an order can change its payment method, but is paid once and refunded once', () => {
  expect(readBalances()).toEqual(['2718.40', '234.60']);
  prepareBill(owner(), bill, 'ALIPAY');
  expect(prepareBill(owner(), bill, 'WXPAY')).toMatchObject({
    orderNum: 'order-1',
    order_info: { prepay_id: 'order-1' },
  });
  expect(payFromWallet(owner(), 'order-1')).toBeUndefined();
  expect(payFromWallet(owner(), 'order-1')).toBe('订单已支付');
  expect(prepareBill(owner(), bill, 'ALIPAY')).toMatchObject({ msg: '订单已支付' });
  expect(readBalances()).toEqual(['2628.40', '224.60']);
  expect([refund('order-1'), refund('order-1')]).toEqual([true, false]);
  expect(readBalances()).toEqual(['2718.40', '234.60']);
});

test('partial refunds of an Alipay order never exceed it, and reach the wallet only on request', () => {
  prepareBill(owner(), { ...bill, red: 0 }, 'ALIPAY');
  expect(refund('order-1')).toBe(false);
  settleBill('order-1', 'ALIPAY');
  expect(['a', 'a', 'b', 'c'].map(part => refund('order-1', { part, amount: 40, toWallet: part === 'b' }))).toEqual([
    true,
    false,
    true,
    false,
  ]);
  expect(readBalances()).toEqual(['2758.40', '234.60']);
});

test('a cancelled order can no longer be paid', () => {
  prepareBill(owner(), bill, 'ALIPAY');
  cancelBill('order-1');
  expect([settleBill('order-1', 'ALIPAY'), payFromWallet(owner(), 'order-1')]).toEqual([false, '订单不存在']);
});

test.each([
  ['ALIPAY', '已原路退回'],
  ['BAGEPAY', '已退回钱包'],
])('after a refund of an order paid by %s the user gets one message, which says "%s"', (payWay, words) => {
  prepareBill(owner(), bill, payWay);
  settleBill('order-1', payWay);
  const before = inbox.length;
  expect([refundAndNotify('order-1'), refundAndNotify('order-1')]).toEqual([true, false]);
  expect(inbox).toHaveLength(before + 1);
  expect(inbox[0]).toMatchObject({ user: owner().guid, msg: `您的洗车订单退款90.00元，${words}。` });
});
