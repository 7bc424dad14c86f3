/*
 * Checks how users join the lab activity and how its countdown behaves. The page tests follow the
 * stack of windows to see where a user ends up, and the table checks the text of the countdown by
 * itself.
 */
import { screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { answerDialog, dialog } from '@/engine/dialogs';
import { formatRemaining } from '@/widget/script/countdown';
import { joinWindowNames } from '../../../../tests/actions';
import { startApp } from '../../../../tests/start-app';

test("a merchant who has joined the lab isn't offered to join again", async () => {
  const user = startApp('tl-index');
  // The first press comes without consent and must lead only to the request to accept the terms.
  await user.click(await screen.findByText('立即参与'));
  await screen.findByText('请阅读并同意参与Mirelo养车实验室活动');
  await user.click(screen.getByText('已阅读活动条款，并同意参与Mirelo养车实验室活动'));
  await user.click(screen.getByText('立即参与'));
  await user.click(await screen.findByText('活动详情'));
  await vi.waitFor(() => expect(joinWindowNames()).toBe('root tlIndex'));
  expect(screen.queryByText('立即参与')).toBeNull();
});

test("a user who isn't a member is sent to the membership page", async () => {
  const user = startApp('tl-index', { as: 'newcomer', data: { userType: 0 } });
  await user.click(await screen.findByText('已阅读活动条款，并同意参与Mirelo养车实验室活动'));
  await user.click(screen.getByText('立即参与'));
  await vi.waitUntil(() => dialog.value?.text?.includes('您还不是会员'));
  answerDialog(1);
  await vi.waitFor(() => expect(joinWindowNames()).toBe('root tlIndex userActivity'));
});

test('the countdown is still right after the phone has slept', async () => {
  startApp('tl-center', { as: 'partner' });
  // Accepts 2 or 3 minutes, since some time passes between start and check.
  await screen.findByText(/^0天0时[23]分\d+秒$/);
  // Moves the clock by 240 seconds, more than the 3分59秒 that can be left at most. A countdown that
  // merely counted its own ticks would still show time.
  vi.setSystemTime(Date.now() + 4 * 60_000);
  await screen.findByText('已过期');
});

test.each([
  [183_845, '2天3时4分5秒'],
  [59, '0天0时0分59秒'],
  [0, '已过期'],
  [-5, '已过期'],
])('a remaining time of %i seconds is shown as %s', (seconds, text) => {
  // 183845 is 2 × 86400 + 3 × 3600 + 4 × 60 + 5, hence 2天3时4分5秒. Zero already counts as expired.
  expect(formatRemaining(seconds)).toBe(text);
});
