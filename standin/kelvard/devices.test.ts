/*
 * Checks that accepting a returned mall order takes back the device given for it, both from its
 * car and from the device list.
 */
import { expect, test } from 'vitest';
import { pressCaseButton } from '../decisions';
import { findOrderByLine, getOrderLines } from '../mall/orders';
import { goodsReturns } from '../mall/returns';
import { vehicles } from '../vehicles';
import { giveKelvardDevice, kelvardDevices } from './devices';

test("a returned device is removed from its car and from the user's devices", async () => {
  const { lineId: id, number } = goodsReturns.find(({ state }) => state === 'UFH')!;
  const order = findOrderByLine(id)!;
  // Makes the returned line a device purchase.
  getOrderLines(order).find(line => line.id === id)!.goods = 'goods-obd';
  giveKelvardDevice(order.user, order.number);
  const car = vehicles[2]!;
  // Binds the newest device directly, so there is a link to undo.
  car.obd = kelvardDevices.at(-1)!.number;
  expect(pressCaseButton({ kind: '商城售后', id: number, label: '收货并退款' })).toBe('');
  expect([car.obd, kelvardDevices.some(one => one.order === order.number)]).toEqual(['NO', false]);
});
