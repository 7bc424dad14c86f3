import { expect, test, vi } from 'vitest';
import type { PageName } from '@/engine/windows';
import { setServerFailure } from '../../../standin/failure';
import { waitForText } from '../../../tests/actions';
import { testEveryPage } from '../../../tests/every-page';
import { startApp } from '../../../tests/start-app';

testEveryPage('car-care', [
  // Asks for a car: 201 means that the user has none.
  'Car-paint',
  // These then show no wallet balance, and say why.
  'car-wash-paymoney',
  'Car-paint-pay',
  'Car-paint-pays',
]);

const REFUSAL_REASON = '您还不是商家用户';
test.each<[PageName, RegExp | string]>([
  ['business-lists-screen', '净界精致洗护'],
  ['business-all-comments', '小满'],
  ['business-detail', '评分5分'],
  ['business-carwash-evaluate', '环境整洁'],
  ['business-carwash-evalutedetail', '删除该评论'],
  ['yuyue-maintain-record', '大保养'],
  ['car-wash-coupon', '小程序洗车券'],
  ['car-wash-yuyue', '外观标准洗车'],
  ['Car-paint-order', '待使用'],
  ['car-wash-server-list', '内外精洗'],
  ['Car-paint-detail', REFUSAL_REASON],
  ['Appointment-details', REFUSAL_REASON],
  ['car-wash-server-detail', REFUSAL_REASON],
  ['car-wash-order-qx', REFUSAL_REASON],
  ['car-wash-order-evaluate', REFUSAL_REASON],
])('%s shows the data of a response with status 201, or the reason if there is none', async (name, words) => {
  setServerFailure({
    kind: 'no',
    path: name.startsWith('car-wash') && name !== 'car-wash-coupon' ? '/wash/' : '/user/',
  });
  startApp(name);
  await waitForText(words);
  await vi.waitFor(() => expect(document.body.textContent).not.toContain('点击重试'));
});
