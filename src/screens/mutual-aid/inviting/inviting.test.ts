import { screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { DISMISSED, answerDialog, dialog } from '@/engine/dialogs';
import { quiet } from '../../../../tests/pages';
import { logIn } from '../../../../tests/hand';
import { startApp } from '../../../../tests/phone';
import { failNow } from '../../../../standin/failure';
import { accountUser } from '../../../../standin/world';
import { protectedDays } from './report';

const asked = () => vi.waitUntil(() => dialog.value);

test.each([
  ['owner', 3, '是养家最稳的城市菁英'],
  // Who never asked for aid has no worst day.
  ['partner', 2, '累计享受了66天的保障'],
] as const)('the report of %s leads over %s pages to a card that is saved and shared', async (as, pages, line) => {
  const user = startApp('srb-presentation', { as });
  // A page that is tapped twice isn't skipped.
  await user.dblClick(await vi.waitFor(() => {
    const start = screen.getByRole<HTMLButtonElement>('button', { name: '开始打印报告' });
    expect(start.disabled).toBe(false);
    return start;
  }));
  expect(screen.getAllByRole('heading').map(({ textContent }) => textContent)).toEqual(['你的互助申请历史']);
  for (let page = 1; page < pages; page++) await user.click(screen.getAllByLabelText('下一页')[page - 1]!);
  await user.click(screen.getByLabelText('查看关键词'));
  await screen.findByText(line);
  await quiet();
  await screen.findByAltText('二维码');
  await user.click(screen.getByText('保存图片'));
  await screen.findByText('Sorbel数据报告已保存到相册！');
  await user.click(screen.getByText('分享我的数据报告'));
  await asked();
  answerDialog(1);
  expect((await asked()).text).toContain('分享到朋友圈\n1张图片');
  answerDialog(1);
  await screen.findByText('分享失败');
});

test('the days of protection begin behind the observation', () => {
  expect([66, 20].map(days => protectedDays({ days }))).toEqual([36, 0]);
});

test('an invitation carries its time once, is cancelled without a word, and uses the company\'s code when there is no own', async () => {
  accountUser('owner').share_code = '';
  const user = startApp('share-srb');
  await screen.findByText('5268753');
  await quiet();
  for (const choice of [DISMISSED, 0]) {
    await user.click(screen.getByText('立即赚钱'));
    await asked();
    answerDialog(choice);
  }
  const { text } = await asked();
  expect(text).toMatch(/s=5268753&time=\d{10}000$/);
  answerDialog(0);
  await screen.findByText('分享成功');
  accountUser('owner').share_code = '880001';
});

test('an invitation that was refused offers another try in place of its code', async () => {
  failNow({ kind: 'refused', path: 'getInviteList', times: 1 });
  const user = startApp('share-srb');
  await user.click(await screen.findByText('没有加载出来，点击重试'));
  await screen.findByAltText('二维码');
});

test('a recommendation names the member twice in its address, and a guest logs in first', async () => {
  const user = startApp('srb-la-tj', { as: 'guest' });
  await user.click(await screen.findByText('立即推荐'));
  expect(dialog.value).toBeUndefined();
  await logIn(user);
  await asked();
  answerDialog(0);
  expect((await asked()).text).toMatch(/\?s=1&c=880001&g=[\da-f]{32}&s=880001&type=WX$/);
});
