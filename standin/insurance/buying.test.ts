/*
 * Walks one package order through the handlers in the order a purchase needs: place it, check it,
 * settle its bill. The device offer and the number of the user's devices are read before and
 * after, so the test shows that payment delivers the device.
 */
import { createHash } from 'node:crypto';
import { expect, test } from 'vitest';
import { kelvardDevices } from '../kelvard/devices';
import { settleBill } from '../money';
import { uploadedFiles } from '../storage';
import { getDemoUser } from '../world';
import { buyingHandlers } from './buying';
import { type Quote, quotes } from './quotes';

test('a device bought with an insurance package is delivered and not offered again', () => {
  const caller = { user: getDemoUser('partner') };
  // A copied quote under this user and car passes the ownership check when ordering.
  quotes.push({ ...quotes[0]!, guid: 'quote-of-partner', user: caller.user.guid, car: 'car-6' } satisfies Quote);
  uploadedFiles.set('pic/sign.png', { type: 'image/png', size: 1, fileDescriptor: 0 });
  const readOffer = () => buyingHandlers['Bx/obdInfo']({ baoType: 'LMK', carGuid: 'car-6' }, caller).car_obd;
  const countDevices = () => kelvardDevices.filter(({ user }) => user === caller.user.guid).length;
  expect([readOffer(), countDevices()]).toEqual(['NO', 1]);

  // The amount includes the device, and no compulsory insurance is bought.
  const order = {
    bxLogGuid: 'quote-of-partner',
    bxType: 'LMK',
    buyJqx: 'NO',
    signImg: 'sign.png',
    obdBuy: 'YES',
    waitPayMoney: '1419.00',
  };
  const { orderNum } = buyingHandlers['Bx/createBxOrder'](
    order as Parameters<(typeof buyingHandlers)['Bx/createBxOrder']>[0],
    caller,
  ) as { orderNum: string };
  const payment = {
    orderNum,
    payMoney: '1419.00',
    payType: 'ALIPAY',
    encryptData: createHash('md5').update(`${orderNum}1419.00`).digest('hex'),
  };
  // This call prepares the bill that `settleBill` then settles.
  buyingHandlers['Bx/checkBxOrder'](payment as Parameters<(typeof buyingHandlers)['Bx/checkBxOrder']>[0], caller);
  expect(settleBill(orderNum, 'ALIPAY')).toBe(true);
  expect([readOffer(), countDevices()]).toEqual(['YES', 2]);
});
