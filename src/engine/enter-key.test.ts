import { fireEvent } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { waitForText } from '../../tests/actions';
import { startApp } from '../../tests/start-app';
import { listenForBrowserBack } from './back';
import { chooseButton, dialog, showAlert } from './dialogs';
import { listenForEnterKey } from './enter-key';
import { windows } from './windows';

test('Enter answers open alerts one by one, and taps the focused row only when none is left', async () => {
  listenForEnterKey();
  const user = startApp('user-setting');
  const row = (await waitForText('Mirelo养车隐私协议')).closest<HTMLElement>('[role=button]')!;
  row.focus();
  void showAlert('已保存');
  void showAlert('还有一条');
  await user.keyboard('{Enter}');
  expect([dialog.value?.text, windows.length]).toEqual(['还有一条', 2]);
  await user.keyboard('{Enter}');
  expect([dialog.value, windows.length]).toEqual([undefined, 2]);
  await user.keyboard('{Enter}');
  await vi.waitFor(() => expect(windows).toHaveLength(3));
});

test('a confirm dialog takes the focus, and gives it back to the field once answered', async () => {
  const user = startApp('user-feed-back', { data: { type: 'opinion' } });
  const field = await vi.waitUntil(() => document.querySelector('textarea'));
  field.focus();
  const answer = chooseButton('要退出吗？');
  await vi.waitFor(() => expect(document.activeElement?.textContent).toContain('要退出吗？'));
  await user.keyboard('{Enter}');
  expect(dialog.value).toBeDefined();
  await user.tab();
  await user.keyboard('{Enter}');
  expect(await answer).toBe(1);
  await vi.waitFor(() => expect(document.activeElement).toBe(field));
});

test('Escape closes the window, but not during IME input or outside the phone screen', async () => {
  listenForBrowserBack();
  startApp('user-feed-back', { data: { type: 'opinion' } });
  const field = await vi.waitUntil(() => document.querySelector('textarea'));
  const panel = document.body.appendChild(document.createElement('input'));
  await fireEvent.keyDown(panel, { key: 'Escape' });
  await fireEvent.keyDown(field, { key: 'Escape', isComposing: true });
  await fireEvent.keyDown(field, { key: 'Escape', keyCode: 229 });
  expect(windows).toHaveLength(2);
  await fireEvent.keyDown(field, { key: 'Escape' });
  expect(windows).toHaveLength(1);
  panel.remove();
});
