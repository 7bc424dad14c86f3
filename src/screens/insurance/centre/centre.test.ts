import { screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { answerDialog, dialog, progress } from '@/engine/dialogs';
import { phone } from '@/engine/phone';
import { closeWin, callPage, windows } from '@/engine/windows';
import { joinWindowNames, waitForRequests } from '../../../../tests/actions';
import { startApp } from '../../../../tests/start-app';

test.each(['车险保单', '人身保单', '车险报价一经生成立即生效', '自主报价', '车险报价单'])(
  'a guest who taps %s is asked to log in',
  async entry => {
    const user = startApp('bx-index', { as: 'guest' });
    await user.click(await screen.findByText(entry));
    await vi.waitFor(() => expect(joinWindowNames()).toBe('root bxIndex login'));
    expect(dialog.value).toBeUndefined();
  },
);

test('a guest can read insurance articles, and lands on the tapped page after logging in', async () => {
  const user = startApp('bx-index', { as: 'guest' });
  await user.click(await screen.findByText('理赔流程'));
  expect(windows.at(-1)).toMatchObject({
    name: 'web',
    param: { title: '理赔流程', url: expect.stringMatching(/bxlipei\.html\?time=\d+$/) as string },
  });
  closeWin('web');
  await user.click(screen.getByText('车险报价单'));
  await user.type(await screen.findByPlaceholderText('手机号'), '13800000001');
  await user.click(screen.getByText('密码登录'));
  await user.type(await screen.findByPlaceholderText('密码'), '123456');
  await user.click(screen.getByRole('button', { name: '登录' }));
  await vi.waitFor(() => expect(joinWindowNames()).toBe('root bxIndex bxLogList'));
  await waitForRequests();
  callPage('bxIndex', 'bxIndex', 'appInit');
  expect(progress.shown).toBe(false);
  await waitForRequests();
  expect(screen.getAllByText('理赔流程')).toHaveLength(1);
});

test("the self-service quote page informs the user if WeChat isn't installed", async () => {
  phone.wechat = false;
  const user = startApp('zizhuBx');
  await screen.findByText('当前设备未安装微信，请安装后再试');
  phone.wechat = true;
  await user.click(screen.getByText('打开微信'));
  await vi.waitUntil(() => dialog.value?.title === '微信');
  answerDialog(0);
  await screen.findByText('请在微信中继续自主报价');
});
