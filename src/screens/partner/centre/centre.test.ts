/*
 * Tests the partner centre through the running app: where the warrior button leads, what each role
 * sees, and how the page recovers or reloads. Most tests start the app, act as the user would and
 * then read the top window or the list of open windows. Only the first calls `runButtonAction`
 * directly.
 */
import { screen } from '@testing-library/vue';
import { expect, test } from 'vitest';
import { sendEvent } from '@/engine/events';
import { store } from '@/engine/store';
import { setServerFailure } from '../../../../standin/failure';
import { getDemoUser } from '../../../../standin/world';
import {
  pressDialogButton,
  joinWindowNames,
  waitForText,
  tap,
  getTopWindowQueries,
  waitForRequests,
} from '../../../../tests/actions';
import { startApp } from '../../../../tests/start-app';
import { runButtonAction } from './button-actions';
import type { PartnerHome } from './requests';

test.each([
  ['NO', 'zhifu', 'promotion'],
  ['NO', 'fail', 'promotionFail'],
  ['YES', 'checking', 'promotionChecking'],
  ['YES', 'success', 'promotionSuccess'],
  ['NO', 'checking', 'promotionChecking'],
  ['YES', 'fail', 'promotionFail'],
  ['YES', 'zhifu', ''],
] as const)(
  'a partner with the warrior flag %s and the status %s opens “%s”',
  async (is_yongshi, yongshiStatus, opened) => {
    startApp('oa-index');
    // The cast is enough because the warrior action reads only these two fields of the home data.
    const home = { user: { is_yongshi }, yongshiStatus } as PartnerHome;
    runButtonAction(
      { name: 'jinshengy', title: '', img: '' },
      { home, opener: { winName: 'oaCenterIndex', frameName: '' } },
    );
    // For the last row `opened` is empty, and `trim` removes the space left behind it.
    expect(joinWindowNames()).toBe(`root oaCenterIndex ${opened}`.trim());
    await waitForRequests();
  },
);

test("a partner sees the campaign and the income of the city, and a member doesn't", async () => {
  const user = startApp('oa-index');
  await waitForText('城市总收益(元)');
  await waitForText('还有49天');
  expect(getTopWindowQueries().getByText('已邀请2位合伙人').parentElement!.textContent).toContain('40%');
  await tap(user, '保证金');
  expect(await pressDialogButton()).toContain('退回钱包');
  await tap(user, '可转出(元)');
  expect(joinWindowNames()).toBe('root oaCenterIndex withdrawal');

  startApp('oa-index', { as: 'owner' });
  await waitForText('会员');
  // The hidden texts would also be missing while the page loads, so the replies must be in before
  // their absence proves anything.
  await waitForRequests();
  for (const hidden of ['晋升勇士组', '城市总收益(元)', /已邀请/])
    expect(getTopWindowQueries().queryByText(hidden)).toBeNull();
});

test('a retry after an outage also loads the campaign', async () => {
  setServerFailure({ kind: 'silent' });
  const user = startApp('oa-index');
  await waitForText('加载失败，点击重试');
  // Called without arguments, this ends the outage, so the retry can succeed.
  setServerFailure();
  await tap(user, '加载失败，点击重试');
  await waitForText('我的收入');
  await waitForText('还有49天');
});

test('the partner centre loads after a guest logs in, and reloads after a failed assessment', async () => {
  startApp('oa-index', { as: 'guest' });
  await waitForText(/^登录后/);
  const partner = getDemoUser('partner');
  // The guid and token go in before the event, so that a load started by it finds them.
  store.set('userGuid', partner.guid);
  store.set('user_token', partner.token);
  sendEvent('loginggo');
  await waitForText('苏晴');
  // The new name exists only in the server's data, so it can show up only if the page asks again.
  partner.name = '苏小晴';
  sendEvent('warriorFail');
  await screen.findByText('苏小晴');
});
