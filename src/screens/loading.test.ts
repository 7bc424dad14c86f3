import { expect, test, vi } from 'vitest';
import { progress, toast } from '@/engine/dialogs';
import { setServerFailure } from '../../standin/failure';
import { waitForText, waitForRequests } from '../../tests/actions';
import { answerWith } from '../../tests/requests';
import { startApp } from '../../tests/start-app';

test.each([
  'srb-mutual-aid-record',
  'user_integral',
  'yuyue-maintain-record',
  'oa-wait-income-detail-month',
  'remoy0',
  'vtl-etc',
] as const)('%s shows a loader only for its first page of rows', async page => {
  const loader = vi.spyOn(progress, 'shown', 'set');
  startApp(page);
  // On the first day of a month some lists are empty.
  await waitForText(/^(没有更多了|暂无更多|暂无数据|无更多预约记录)$/);
  expect(loader.mock.calls.filter(([shown]) => shown)).toHaveLength(1);
});

test.each([
  'login-leaders',
  'car-wash-server-list',
  'business-lists-screen',
  'wb-details',
  'life-map',
  'cardian',
  'charge',
] as const)('%s shows a retry, but no toast, when it gets no response', async page => {
  setServerFailure({ kind: 'silent' });
  startApp(page);
  await waitForText('加载失败，点击重试');
  await waitForRequests();
  expect(toast.value).toBeUndefined();
});

test.each([
  ['oa-team-management', 'holder_info', '团队里还没有股东和服务商'],
  ['oa-my-community', 'shejiao', '0合伙人'],
  ['oa-group-tree', 'teamFirst', '暂时还没有数据'],
  ['user-mb-select-packages', 'mealList', '该城市暂无会员套餐'],
  ['user-mb-gift', 'mealList', '该城市暂无会员套餐'],
  ['member-month', 'getBanner', '暂时还没有数据'],
  ['bx-money-list', 'bxMoneyLog', '暂时还没有数据'],
] as const)(
  '%s shows an empty state, not a retry, when the server answers that there is no data',
  async (page, path, emptyText) => {
    answerWith(path, { status: 201, msg: '暂无数据' });
    startApp(page);
    await vi.waitFor(() => expect(document.body.textContent).toContain(emptyText));
    await waitForRequests();
    expect(document.body.textContent).not.toContain('点击重试');
  },
);
