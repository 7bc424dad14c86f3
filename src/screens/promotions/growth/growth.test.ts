import { screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { pressBack } from '@/engine/back';
import { sendEvent } from '@/engine/events';
import { windows } from '@/engine/windows';
import { openExample } from '@/screens/examples';
import { setServerFailure, REFUSAL_REASON } from '../../../../standin/failure';
import { expectToast, waitForText, tap } from '../../../../tests/actions';
import { startApp } from '../../../../tests/start-app';
import { getLevelColour, getProgressPercent } from './level';

test('a check-in at the task centre updates its figures and those of the growth centre', async () => {
  const user = startApp('user-grown-center');
  await user.click(await screen.findByText('去提升'));
  // The refusal is used up by one request, so the second tap gets through. The count of 9 days
  // afterwards shows that the refused attempt wasn't counted.
  setServerFailure({ kind: 'refused', path: 'My/sign', times: 1 });
  await tap(user, '签到');
  await expectToast(REFUSAL_REASON);
  await tap(user, '签到');
  await screen.findByText('已累计签到9天，继续加油哦~');
  expect(document.querySelector('.tasks header')?.textContent).toContain('4085Mirelo体重');
  expect(screen.getByText('41210')).toBeTruthy();
  // The tasks still open are picked by position, so the index depends on the order in which the
  // server lists them.
  await user.click(screen.getAllByText('去完成')[2]!);
  expect(windows.at(-1)!.name).toBe('hd-kanJia');
  pressBack();
  await user.click(screen.getAllByText('去完成')[1]!);
  expect(windows.at(-1)!.name).toBe('userMallOrders');
  // The growth centre has to show the same 4085 as the task centre without being opened again.
  await vi.waitFor(() => expect(document.querySelector('.grounded header b')?.textContent).toBe('4085g'));
});

test('a task that was done on another page shows as done, with its reward', async () => {
  const user = startApp('user-grown-center');
  await tap(user, '去提升');
  await user.click((await screen.findAllByText('去完成'))[1]!);
  await tap(user, '待评价', '评价', '提交评价');
  await vi.waitFor(() => expect(screen.getByText('评价商城订单').parentElement!.textContent).toContain('已完成'));
  await vi.waitFor(() => expect(document.querySelector('.tasks header')?.textContent).toMatch(/4085Mirelo体重.*41210/));
  await vi.waitFor(() => expect(document.querySelector('.grounded header b')?.textContent).toBe('4085g'));
});

test('the task centre left open overnight accepts the check-in of the new day', async () => {
  // The clock is set before the start, so that the first check-in belongs to 2 December. The later
  // jump to 08:00 crosses midnight while the page stays open.
  vi.setSystemTime('2026-12-02T20:00:00');
  const user = startApp('user-mission-center');
  await tap(user, '签到');
  await waitForText('已累计签到9天，继续加油哦~');
  vi.setSystemTime('2026-12-03T08:00:00');
  sendEvent('resume');
  await waitForText('今日任务签到未完成');
  await tap(user, '签到');
  await waitForText('已累计签到10天，继续加油哦~');
});

test('starting a bargain with friends completes the task for it', async () => {
  const user = startApp('user-mission-center');
  // Finds the task anew on each call, because the list may be drawn again. The text of the whole
  // row includes the state of its button.
  const task = async () => (await screen.findByText('发起好友砍价')).parentElement!.textContent;
  expect(await task()).toContain('去完成');
  openExample('hd-kanJia');
  await user.click(await screen.findByRole('button', { name: '分享给好友砍价' }));
  await user.click(await screen.findByText('分享到微信好友'));
  await vi.waitFor(async () => expect(await task()).toContain('已完成'));
});

test('a check-in counts as done although the reply is lost', async () => {
  const user = startApp('user-grown-center');
  await tap(user, '去提升');
  // The server carries out the check-in, but its reply doesn't arrive. The page must still report
  // success, and 9 days instead of 10 shows that nothing was counted twice.
  setServerFailure({ kind: 'lost', path: 'My/sign' });
  await tap(user, '签到');
  await expectToast('签到成功');
  await waitForText('已累计签到9天，继续加油哦~');
  await vi.waitFor(() => expect(document.querySelector('.grounded header b')?.textContent).toBe('4085g'));
});

test.each([
  [1000, '#a9b1bf'],
  [1001, '#1fbf8f'],
  [3000, '#1c87ff'],
  [8000, '#8e5bd8'],
  [15000, '#d9a441'],
])('a growth of %i g has the colour of its level', (growth, colour) => {
  // 1000 is still grey because the limit for green is exclusive, whereas 3000, 8000 and 15000
  // already have the colour of the band they start.
  expect(getLevelColour(growth)).toBe(colour);
});
test.each([
  [1500, 3000, 50],
  [9000, 3000, 100],
  [10, 0, 0],
])('a growth of %i of %i fills %i %% of the progress bar', (growth, next, rate) => {
  // 1500 of 3000 gives 50. 9000 of 3000 would give 300 and is capped at 100. A next value of 0
  // gives 0 before any division.
  expect(getProgressPercent(growth, next)).toBe(rate);
});
