import { screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { DISMISSED, answerDialog, dialog } from '@/engine/dialogs';
import { setServerFailure } from '../../../../standin/failure';
import { getDemoUser } from '../../../../standin/world';
import { logIn, waitForRequests } from '../../../../tests/actions';
import { startApp } from '../../../../tests/start-app';
import { countProtectedDays } from './report';

const waitForDialog = () => vi.waitUntil(() => dialog.value);

test.each([
  ['owner', 3, '是养家最稳的城市菁英'],
  // Members without a claim have a page less.
  ['partner', 2, '累计享受了66天的保障'],
] as const)(
  'the report of the %s has %s pages after the first, and ends with a card to save and share',
  async (as, pages, line) => {
    const user = startApp('srb-presentation', { as });
    // A double tap skips no page.
    await user.dblClick(
      await vi.waitFor(() => {
        const start = screen.getByRole<HTMLButtonElement>('button', { name: '开始打印报告' });
        expect(start.disabled).toBe(false);
        return start;
      }),
    );
    expect(screen.getAllByRole('heading').map(({ textContent }) => textContent)).toEqual([
      'Sorbel周报',
      '你的互助申请历史',
    ]);
    for (let page = 1; page < pages; page++) await user.click(screen.getAllByLabelText('下一页')[page - 1]!);
    await user.click(screen.getByLabelText('查看关键词'));
    await screen.findByText(line);
    await waitForRequests();
    await screen.findByAltText('二维码');
    await user.click(screen.getByText('保存图片'));
    await screen.findByText('已交给浏览器下载');
    await user.click(screen.getByText('分享我的数据报告'));
    await waitForDialog();
    answerDialog(1);
    expect((await waitForDialog()).text).toContain('分享到朋友圈\n1张图片');
    answerDialog(1);
    await screen.findByText('分享失败');
  },
);

test("the protected days don't include the observation period", () => {
  expect([66, 20].map(days => countProtectedDays({ days }))).toEqual([36, 0]);
});

test("an invitation link contains the company's code if the user has none", async () => {
  getDemoUser('owner').share_code = '';
  const user = startApp('share-srb');
  await screen.findByText('5268753');
  await waitForRequests();
  for (const choice of [DISMISSED, 0]) {
    await user.click(screen.getByText('立即赚钱'));
    await waitForDialog();
    answerDialog(choice);
  }
  const { text } = await waitForDialog();
  expect(text).toMatch(/s=5268753&time=\d{10}000$/);
  answerDialog(0);
  await screen.findByText('分享成功');
  getDemoUser('owner').share_code = '880001';
});

test('the invitation page offers a retry when its request is refused', async () => {
  setServerFailure({ kind: 'refused', path: 'getInviteList', times: 1 });
  const user = startApp('share-srb');
  await user.click(await screen.findByText('加载失败，点击重试'));
  await screen.findByAltText('二维码');
});

test('a guest logs in before recommending the plan, and the link contains the share code', async () => {
  const user = startApp('srb-la-tj', { as: 'guest' });
  await user.click(await screen.findByText('立即推荐'));
  expect(dialog.value).toBeUndefined();
  await logIn(user);
  await waitForDialog();
  answerDialog(0);
  expect((await waitForDialog()).text).toMatch(/\?s=1&c=880001&g=[\da-f]{32}&s=880001&type=WX$/);
});
