import { render, screen, within } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { defineComponent, h } from 'vue';
import { startApp } from '../../tests/start-app';
import AppScreen from './AppScreen.vue';
import { answerDialog, chooseButton, dialog, type DialogButtons, showAlert, showToast, toast } from './dialogs';
import { closeWin, type DynamicPage, openWin, resetWindows } from './windows';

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

test("a covered page's notice waits until the user comes back to it, but not the start page's", async () => {
  const pageWithNotice = (text: string) => async () => ({
    default: defineComponent(() => {
      void showAlert(text);
      return () => h('p', text);
    }),
  });
  resetWindows({ start: pageWithNotice('请重新登录'), order: pageWithNotice('暂无价格'), top: pageWithNotice('欢迎') });
  for (const name of ['start', 'order', 'top']) openWin({ name, page: name as DynamicPage, enter: 'none' });
  render(AppScreen);
  const shown: (string | undefined)[] = [];
  for (let i = 0; i < 2; i++) {
    await vi.waitUntil(() => dialog.value);
    shown.push(dialog.value?.text);
    answerDialog(0);
  }
  expect(shown.sort()).toEqual(['欢迎', '请重新登录']);
  expect(dialog.value).toBeUndefined();
  closeWin('top');
  await vi.waitFor(() => expect(dialog.value?.text).toBe('暂无价格'));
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
