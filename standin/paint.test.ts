import Big from 'big.js';
import { expect, test } from 'vitest';
import type { PaintPriceQuote } from '@/screens/car-care/paint/requests';
import { paintHandlers } from './paint';

test('the discount and the price to pay add up exactly to the original price', () => {
  const { normal, high } = paintHandlers['Paint/calcula']({
    postions: '前保险杠,前车盖,车顶,左裙边,左后视镜',
  }) as PaintPriceQuote;
  for (const { or_price, youhui, pay_price } of [normal, high])
    expect(new Big(youhui).plus(pay_price).toFixed(2)).toBe(or_price);
});
