import { expect, test, vi } from 'vitest';
import { sendEvent } from '@/engine/events';
import { startApp } from '../../../tests/start-app';

test.each([
  ['today-journey', '2027-01-31', '2027-02-01'],
  ['car-danger', '2027-01-31', '2027-02-01'],
  ['car-limited-drive', '2027-01-31', '2027-02-01'],
  ['oa-holder-contract', '自2027年1月31日起', '自2027年2月1日起'],
  ['user-count-detail-month', '2027年1月', '2027年2月'],
] as const)('%s, left open over midnight, goes on to the new day', async (page, yesterday, today) => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2027, 0, 31, 23, 50) });
  startApp(page);
  const expectOnScreen = (date: string) =>
    vi.waitFor(() => {
      const fieldValues = [...document.querySelectorAll('input')].map(({ value }) => value);
      expect([document.body.textContent, ...fieldValues].join()).toContain(date);
    });
  await expectOnScreen(yesterday);
  vi.setSystemTime(new Date(2027, 1, 1, 0, 10));
  sendEvent('resume');
  await expectOnScreen(today);
});
