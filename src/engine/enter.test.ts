import { expect, test, vi } from 'vitest';
import { see } from '../../tests/hand';
import { startApp } from '../../tests/phone';
import { dialog, showAlert } from './dialogs';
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
