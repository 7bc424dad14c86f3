/*
 * Checks the week of the check-in page under a clock that each date-dependent test sets for
 * itself. `setToday` has to run before `startApp`, because both the server's records and the page
 * depend on the current day. The seven states are then compared as one string, Monday first.
 */
import { screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { sendEvent } from '@/engine/events';
import { resetWorld } from '../../../../standin/world';
import { answerDialogContaining } from '../../../../tests/actions';
import { getRequests } from '../../../../tests/requests';
import { startApp } from '../../../../tests/start-app';

const getDayStates = () =>
  [...document.querySelectorAll('[data-state]')].map(day => day.getAttribute('data-state')).join(' ');
/**
 * The clock moves before the reset, so that the new records can refer to that day. The time has no
 * zone and is therefore local.
 */
const setToday = (day: string) => {
  vi.setSystemTime(new Date(`${day}T10:00:00`));
  resetWorld();
};

test('a user checks in once a day and can make up a missed day', async () => {
  setToday('2026-12-02');
  const user = startApp('redmoy');
  // Today is a Wednesday: Monday is done, Tuesday was missed but can be made up, and today is
  // still open.
  await vi.waitFor(() => expect(getDayStates()).toBe('checkedIn makeUp open open open open open'));
  await user.click(screen.getByText('签到领红包', { selector: '.van-button__text' }));
  await answerDialogContaining('签到成功，获得0.11元红包', 0);
  await user.click(await screen.findByText('已签到'));
  await answerDialogContaining('今天已经签到', 0);
  await user.click(screen.getByLabelText('补签周二'));
  await answerDialogContaining('补签成功', 0);
  await vi.waitFor(() => expect(getDayStates()).toBe('checkedIn checkedIn checkedIn open open open open'));
});

test('on the first of a month, the user can make up the last day of the previous month', async () => {
  setToday('2026-12-01');
  const user = startApp('redmoy');
  await user.click(await screen.findByLabelText('补签周一'));
  await answerDialogContaining('补签成功', 0);
  // Today is a Tuesday, so its Monday lies in the previous month. The request must carry that
  // earlier date, not today's.
  expect(getRequests('pointSign')[0]!.get('time')).toMatch(/^2026-11-30 10:00/);
});

// On a Monday no day of the week has passed yet. On the Sunday, Wednesday is too long ago to be
// made up, while Saturday still can be.
test.each([
  ['a Monday', '2026-12-21', 'open open open open open open open'],
  ['a Sunday', '2026-12-27', 'checkedIn checkedIn missed checkedIn checkedIn makeUp open'],
])('on %s, the week shows the right state for each day', async (_, day, expectedStates) => {
  setToday(day);
  startApp('redmoy');
  await vi.waitFor(() => expect(getDayStates()).toBe(expectedStates));
});

test('the check-in page left open overnight moves on to the new day', async () => {
  setToday('2026-12-01');
  startApp('redmoy');
  await vi.waitFor(() => expect(getDayStates()).toBe('makeUp open open open open open open'));
  // Only the clock moves on, without a reset, as it would overnight. The `resume` event then makes
  // the page notice the new day.
  vi.setSystemTime(new Date('2026-12-02T08:00:00'));
  sendEvent('resume');
  await vi.waitFor(() => expect(getDayStates()).toBe('makeUp makeUp open open open open open'));
});

test('without points the check-in is refused', async () => {
  // The example for `redmoy` names the owner in its `param`, so the user has to be changed there
  // as well as in `as`.
  const user = startApp('redmoy', { as: 'merchant', param: { user_guid: 'user-merchant' } });
  await user.click(await screen.findByText('签到领红包', { selector: '.van-button__text' }));
  await answerDialogContaining('您还没有积分', 0);
});
