import { screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { dialog } from '@/engine/dialogs';
import { windows } from '@/engine/windows';
import { settings } from '@/widget/script/settings';
import { REFUSAL_REASON, setServerFailure } from '../../../../standin/failure';
import { answerDialogOfKind, pressButton, waitForRequests } from '../../../../tests/actions';
import { startApp } from '../../../../tests/start-app';

test.each([
  ['分享成功', '分享成功'],
  ['分享失败', '分享失败'],
])('the card is shared as a picture, and the app shows the result: %s', async (ending, message) => {
  const user = startApp('user-recommend-courteous');
  await screen.findByText('晓峰');
  await pressButton(user, '分享名片');
  await answerDialogOfKind('sheet', 1);
  expect(await answerDialogOfKind('app', ending)).toContain('1张图片');
  await screen.findByText(message);
});

test('the card page offers a retry when its request is refused', async () => {
  setServerFailure({ kind: 'refused', path: 'getInviteList', times: 1 });
  const user = startApp('user-recommend-courteous');
  await user.click(await screen.findByText('加载失败，点击重试'));
  await screen.findByAltText('二维码');
});

test("all shares from one visit use the same link with the user's share code", async () => {
  settings.shareHost = 'http://share.example';
  const user = startApp('jy-new-people');
  const links: string[] = [];
  for (const scene of [0, 1]) {
    await pressButton(user, '分享');
    await answerDialogOfKind('sheet', scene);
    links.push((await answerDialogOfKind('app', '取消')).split('\n').at(-1)!);
  }
  expect(links[0]).toMatch(
    /^http:\/\/share\.example\/weixin\/share-jylx\.php\?a=1&c=880001&g=[0-9a-f]{32}&u=user-owner$/,
  );
  expect(links[1]).toBe(links[0]);
});

test('a guest is asked to log in before sharing', async () => {
  const user = startApp('jygm-fengxiang', { as: 'guest' });
  await pressButton(user, '分享');
  await vi.waitFor(() => expect(windows.at(-1)!.name).toContain('login'));
  expect(dialog.value).toBeUndefined();
});

test('a refused invitation picture shows the reason', async () => {
  setServerFailure({ kind: 'refused', path: 'img2' });
  const user = startApp('member-month');
  await pressButton(user, '分享');
  await answerDialogOfKind('sheet', 1);
  await screen.findByText(REFUSAL_REASON);
});

test('the picture of an invitation can be shared only after it has loaded', async () => {
  setServerFailure({ kind: 'silent', path: 'img2', times: 1 });
  const user = startApp('member-month');
  await pressButton(user, '分享');
  await answerDialogOfKind('sheet', 1);
  await screen.findByText('请稍后...');
  await waitForRequests();
  await pressButton(user, '分享');
  await answerDialogOfKind('sheet', 1);
  expect(await answerDialogOfKind('app', 0)).toContain('1张图片');
  await pressButton(user, '分享');
  await answerDialogOfKind('sheet', 0);
  expect(await answerDialogOfKind('app', 0)).toContain('pages/loadingPage/loadingPage?share_code=880001');
});
