import { expect, test, vi } from 'vitest';
import { sendEvent } from '@/engine/events';
import { closeWin } from '@/engine/windows';
import { saveSession } from '@/widget/script/session';
import { getDemoUser } from '../../../standin/world';
import { joinWindowNames, waitForText } from '../../../tests/actions';
import { startApp } from '../../../tests/start-app';

test.each([
  ['Appointment-add', 'merchant', '米洛养车·天府三街店'],
  ['Car-paint', 'owner', '远途 M7'],
  ['Car-paint-order', 'owner', '待使用'],
] as const)('%s asks a guest to log in before it requests data', async (page, account, words) => {
  startApp(page, { as: 'guest' });
  await vi.waitFor(() => expect(joinWindowNames()).toMatch(/ login$/));
  expect(vi.mocked(fetch).mock.calls.filter(([url]) => /Custom|paint/i.test(String(url)))).toEqual([]);
  saveSession(getDemoUser(account));
  closeWin('login');
  sendEvent('loginggo');
  await waitForText(words);
});
