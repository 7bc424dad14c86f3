import { expect, test, vi } from 'vitest';
import { progress, toast } from '@/engine/dialogs';
import { failNow } from '../../standin/failure';
import { see } from '../../tests/hand';
import { quiet } from '../../tests/pages';
import { startApp } from '../../tests/phone';

test.each(['srb-mutual-aid-record', 'user_integral', 'yuyue-maintain-record', 'oa-wait-income-detail-month', 'remoy0', 'vtl-etc'] as const)('only the first page of %s has a loader', async page => {
  const loader = vi.spyOn(progress, 'shown', 'set');
  startApp(page);
  // Some lists of this month are empty on its first morning.
  await see(/^(没有更多了|暂无更多|暂无数据)$/);
  expect(loader.mock.calls.filter(([shown]) => shown)).toHaveLength(1);
});

test.each(['login-leaders', 'car-wash-server-list', 'business-lists-screen', 'wb-details', 'life-map', 'cardian', 'charge'] as const)('%s says once that no answer came', async page => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  failNow({ kind: 'silent' });
  startApp(page);
  await see('没有加载出来，点击重试');
  await quiet();
  expect(toast.value).toBeUndefined();
});
