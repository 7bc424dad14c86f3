import { createHash } from 'node:crypto';
import { expect, test } from 'vitest';
import { devices } from '../kelvard';
import { settleBill } from '../money';
import { storage } from '../storage';
import { accountUser } from '../world';
import { buyingAnswers } from './buying';
import { type Quote, quotes } from './quotes';

test('a device that is paid for with a package is sent, and not offered again', () => {
  const caller = { user: accountUser('partner') };
  quotes.push({ ...quotes[0]!, guid: 'quote-of-partner', user: caller.user.guid, car: 'car-6' } satisfies Quote);
  storage.set('pic/sign.png', { type: 'image/png', size: 1, file: 0 });
  const offered = () => buyingAnswers['Bx/obdInfo']({ baoType: 'LMK', carGuid: 'car-6' }, caller).car_obd;
  const own = () => devices.filter(({ user }) => user === caller.user.guid).length;
  expect([offered(), own()]).toEqual(['NO', 1]);

  const order = { bxLogGuid: 'quote-of-partner', bxType: 'LMK', buyJqx: 'NO', signImg: 'sign.png', obdBuy: 'YES', waitPayMoney: '1419.00' };
  const { orderNum } = buyingAnswers['Bx/createBxOrder'](order as Parameters<typeof buyingAnswers['Bx/createBxOrder']>[0], caller) as { orderNum: string };
  const payment = { orderNum, payMoney: '1419.00', payType: 'ALIPAY', encryptData: createHash('md5').update(`${orderNum}1419.00`).digest('hex') };
  buyingAnswers['Bx/checkBxOrder'](payment as Parameters<typeof buyingAnswers['Bx/checkBxOrder']>[0], caller);
  expect(settleBill(orderNum, 'ALIPAY')).toBe(true);
  expect([offered(), own()]).toEqual(['YES', 2]);
});
