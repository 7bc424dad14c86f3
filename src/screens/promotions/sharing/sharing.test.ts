import type { UserEvent } from '@testing-library/user-event';
import { screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { answerDialog, dialog } from '@/engine/dialogs';
import { windows } from '@/engine/windows';
import { failNow } from '../../../../standin/failure';
import { quiet } from '../../../../tests/pages';
import { startApp } from '../../../../tests/phone';

const press = async (user: UserEvent, name: string) => {
  const button = (await screen.findAllByRole('button', { name })).at(-1)!;
  await vi.waitFor(() => expect(button).toHaveProperty('disabled', false));
  await user.click(button);
};
const choose = async (kind: string, button: number | string) => {
  await vi.waitUntil(() => dialog.value?.kind === kind);
  const { text = '' } = dialog.value!;
  answerDialog(typeof button === 'number' ? button : dialog.value!.buttons.indexOf(button));
  await quiet();
  return text;
};

test.each([['分享成功', '分享成功'], ['分享失败', '分享失败']])('the card goes out as a picture: %s', async (ending, told) => {
  const user = startApp('user-recommend-courteous');
  await screen.findByText('晓峰');
  await press(user, '分享名片');
  await choose('sheet', 1);
  expect(await choose('partner', ending)).toContain('1张图片');
  await screen.findByText(told);
});

test('a card that was refused is asked for again in the place of its code', async () => {
  failNow({ kind: 'refused', path: 'getInviteList', times: 1 });
  const user = startApp('user-recommend-courteous');
  await user.click(await screen.findByText('没有加载出来，点击重试'));
  await screen.findByAltText('二维码');
});

test('shares from one visit count as one, under the code of who shares', async () => {
  const user = startApp('jy-new-people');
  const links: string[] = [];
  for (const scene of [0, 1]) {
    await press(user, '分享');
    await choose('sheet', scene);
    links.push((await choose('partner', '取消')).split('\n').at(-1)!);
  }
  expect(links[0]).toMatch(/\/weixin\/share-jylx\.php\?a=1&c=880001&g=[0-9a-f]{32}&u=user-owner$/);
  expect(links[1]).toBe(links[0]);
});

test('a guest logs in first', async () => {
  const user = startApp('jygm-fengxiang', { as: 'guest' });
  await press(user, '分享');
  await vi.waitFor(() => expect(windows.at(-1)!.name).toContain('login'));
  expect(dialog.value).toBeUndefined();
});

test('the last picture of the month invites; without the ready-made picture the friends have to wait', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  failNow({ kind: 'silent', path: 'img2', times: 1 });
  const user = startApp('member-month');
  await press(user, '分享');
  await choose('sheet', 1);
  await screen.findByText('请稍后...');
  await quiet();
  await press(user, '分享');
  await choose('sheet', 1);
  expect(await choose('partner', 0)).toContain('1张图片');
  await press(user, '分享');
  await choose('sheet', 0);
  expect(await choose('partner', 0)).toContain('pages/loadingPage/loadingPage?share_code=880001');
});
