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

test.each([
  ['oa-team-management', 'holder_info', '团队里还没有股东和服务商'], ['oa-my-community', 'shejiao', '0合伙人'], ['oa-group-tree', 'teamFirst', '暂时还没有数据'],
  ['user-mb-select-packages', 'mealList', '该城市暂无会员套餐'], ['user-mb-gift', 'mealList', '该城市暂无会员套餐'], ['member-month', 'getBanner', '暂时还没有数据'],
  ['bx-money-list', 'bxMoneyLog', '暂时还没有数据'],
] as const)('%s has nothing to show when its server says so in words', async (page, path, shown) => {
  const answered = vi.mocked(fetch).getMockImplementation()!;
  vi.mocked(fetch).mockImplementation(async (url, sent) => String(url).includes(path) ? Response.json({ status: 201, msg: '暂无数据' }) : answered(url, sent));
  startApp(page);
  await vi.waitFor(() => expect(document.body.textContent).toContain(shown));
  await quiet();
  expect(document.body.textContent).not.toContain('点击重试');
});
