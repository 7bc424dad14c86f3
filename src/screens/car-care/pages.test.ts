import { expect, test, vi } from 'vitest';
import type { PageName } from '@/engine/windows';
import { failNow } from '../../../standin/failure';
import { see } from '../../../tests/hand';
import { everyPageStands } from '../../../tests/pages';
import { startApp } from '../../../tests/phone';

everyPageStands('car-care', {
  'asks for a car, of which 201 says that there is none': ['Car-paint'],
  'tells why the wallet can\'t be asked': ['car-wash-paymoney', 'Car-paint-pay', 'Car-paint-pays'],
});

const NO = '您还不是商家用户';
test.each<[PageName, RegExp | string]>([
  ['business-lists-screen', '净界精致洗护'], ['business-all-comments', '小满'], ['business-detail', '评分5分'], ['business-carwash-evaluate', '环境整洁。'],
  ['business-carwash-evalutedetail', '删除该评论'], ['yuyue-maintain-record', '大保养'], ['car-wash-coupon', '小程序洗车券'], ['car-wash-yuyue', '外观标准洗车'],
  ['Car-paint-order', '待使用'], ['car-wash-server-list', '内外精洗'],
  ['Car-paint-detail', NO], ['Appointment-details', NO], ['car-wash-server-detail', NO], ['car-wash-order-qx', NO], ['car-wash-order-evaluate', NO],
])('%s goes by what it is given with 201, or has in its place why there is nothing', async (name, words) => {
  failNow({ kind: 'no', path: name.startsWith('car-wash') && name !== 'car-wash-coupon' ? '/wash/' : '/user/' });
  startApp(name);
  await see(words);
  await vi.waitFor(() => expect(document.body.textContent).not.toContain('点击重试'));
});
