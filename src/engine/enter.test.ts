import { fireEvent } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { see } from '../../tests/hand';
import { startApp } from '../../tests/phone';
import { followBrowserBack } from './back';
import { askConfirm, dialog, showAlert } from './dialogs';
import { followEnter } from './enter';
import { windows } from './windows';

test('Enter answers a message, taps a row that has the focus, and nothing that lies below a dialog', async () => {
  followEnter();
  const user = startApp('user-setting');
  const row = (await see('Mirelo养车隐私协议')).closest<HTMLElement>('[role=button]')!;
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

test('a question has the focus, which then goes back to the field that had it', async () => {
  const user = startApp('user-feed-back', { data: { type: 'opinion' } });
  const field = await vi.waitUntil(() => document.querySelector('textarea'));
  field.focus();
  const answer = askConfirm('要退出吗？');
  await vi.waitFor(() => expect(document.activeElement?.textContent).toContain('要退出吗？'));
  await user.keyboard('{Enter}');
  expect(dialog.value).toBeDefined();
  await user.tab();
  await user.keyboard('{Enter}');
  expect(await answer).toBe(0);
  await vi.waitFor(() => expect(document.activeElement).toBe(field));
});

test('Escape leads back, but not while a word is being written, nor beside the screen', async () => {
  followBrowserBack();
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
