import { screen, within } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { startApp } from '../../tests/start-app';
import { chooseButton, type DialogButtons, showToast, toast } from './dialogs';

test('a toast still disappears after the clock was set back', async () => {
  showToast('网络不可用');
  vi.setSystemTime(Date.now() - 86_400_000);
  showToast('网络已恢复', 'bottom', 100);
  await vi.waitFor(() => expect(toast.value?.text).toBe('网络已恢复'), 2000);
  await vi.waitFor(() => expect(toast.value).toBeUndefined(), 2000);
});

test("a toast without a text doesn't show", () => {
  showToast('');
  expect(toast.value).toBeUndefined();
});

test.each<[listed: DialogButtons | undefined, shown: string[]]>([
  [undefined, ['取消', '确定']],
  [
    ['取消', '开始报价'],
    ['取消', '开始报价'],
  ],
  [
    ['重试', '退出', '联系客服'],
    ['退出', '联系客服', '重试'],
  ],
])('of the buttons %s, the declining one stands at the left and the main one at the right', async (listed, shown) => {
  const user = startApp('index');
  const answer = chooseButton('继续吗？', { buttons: listed });
  const labels = within(await screen.findByRole('dialog')).getAllByRole('button');
  expect(labels.map(({ textContent }) => textContent)).toEqual(shown);
  await user.click(labels.at(-1)!);
  expect((listed ?? ['确定'])[await answer]).toBe(shown.at(-1));
});
