/*
 * Opens the partner pages with ordinary data and then with responses of status 201. Some pages
 * must still show the data that comes with it, others the reason for the refusal.
 */
import { expect, test, vi } from 'vitest';
import type { PageName } from '@/engine/windows';
import { setServerFailure } from '../../../standin/failure';
import { waitForText } from '../../../tests/actions';
import { testEveryPage } from '../../../tests/every-page';
import { startApp } from '../../../tests/start-app';

testEveryPage('partner', [
  // Tell why there is nothing.
  'oa-share-item',
  'win-cash',
  'oa-cash-partner',
]);

// Expected texts come from the data itself, so a page that shows just its frame fails.
test.each<[PageName, RegExp | string]>([
  ['oa-new-tree', '苏思远'],
  ['oa-newtree-byjz', '未知'],
  ['oa-group-tree', '何建业'],
  ['oa-team-management', '用户昵称：林子涵'],
  ['oa-member-info', '注册时间'],
  ['user_integral', '290'],
  ['oa-check', '审核失败'],
  ['oa-partner-pay', '¥365'],
  ['oa-roll-out', /^\(余额¥\d/],
  ['oa-income-detail', /^[1-9]\d+\.\d\d$/],
  ['oa-wait-income', /^[1-9]\d+\.\d\d$/],
])('%s shows the data of a response with status 201', async (name, expectedText) => {
  // Set before the start, because pages send their first requests on opening.
  setServerFailure({ kind: 'no', path: '/user/' });
  startApp(name);
  await waitForText(expectedText);
});

test.each<PageName>(['oa-index', 'oa-month-income', 'oa-withdrawal', 'oa-share'])(
  '%s shows the reason in a response with status 201, and offers no retry',
  async name => {
    setServerFailure({ kind: 'no', path: '/user/' });
    startApp(name);
    await waitForText('您还不是商家用户');
    // A refusal is final, so trying again must not be suggested.
    await vi.waitFor(() => expect(document.body.textContent).not.toContain('点击重试'));
  },
);
