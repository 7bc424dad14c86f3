import { cleanup, screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { dialog, toast } from '@/engine/dialogs';
import { windows } from '@/engine/windows';
import { getExample, openExample } from '@/screens/examples';
import type { NewsArticle } from '@/widget/requests';
import { setServerFailure } from '../../../../standin/failure';
import { answerDialogOfKind, expectToast, waitForRequests } from '../../../../tests/actions';
import { answerWith, getRequests } from '../../../../tests/requests';
import { startApp } from '../../../../tests/start-app';

test('each news channel shows its own articles', async () => {
  const user = startApp('index-frame3');
  await screen.findAllByText(/^来源/);
  const before = document.querySelector('.article-row')!.textContent;
  await user.click(screen.getByText('国内'));
  await vi.waitFor(() => expect(document.querySelector('.article-row')?.textContent ?? before).not.toBe(before));
  await waitForRequests();
  expect(getRequests('getNews').length).toBeGreaterThan(1);
});

test('articles are listed even if the response has status 201', async () => {
  setServerFailure({ kind: 'no', path: 'getNews' });
  startApp('index-frame3');
  await screen.findAllByText(/^来源/);
});

test('the user adds an article to the favourites and removes it again', async () => {
  const user = startApp('win-group');
  await screen.findByLabelText('收藏');
  await waitForRequests();
  // The star changes without reading the state again.
  setServerFailure({ kind: 'silent', path: 'checkCollection' });
  await user.click(await screen.findByLabelText('收藏'));
  await user.click(await screen.findByLabelText('已收藏'));
  await screen.findByLabelText('收藏');
  await screen.findByText('已取消收藏');
});

test('removing an article from the favourites succeeds although the reply is lost', async () => {
  const user = startApp('win-group');
  await user.click(await screen.findByLabelText('收藏'));
  const star = await screen.findByLabelText('已收藏');
  setServerFailure({ kind: 'lost', path: 'delateCollection' });
  await user.click(star);
  await expectToast('已取消收藏');
  await screen.findByLabelText('收藏');
});

test("a tap on the star doesn't remove a favourite whose state failed to load", async () => {
  let user = startApp('win-group');
  await user.click(await screen.findByLabelText('收藏'));
  await screen.findByLabelText('已收藏');
  cleanup();
  setServerFailure({ kind: 'silent', path: 'checkCollection', times: 1 });
  user = startApp('win-group');
  await waitForRequests();
  await user.click(screen.getByLabelText('收藏'));
  await screen.findByLabelText('已收藏');
  expect(getRequests('delateCollection')).toHaveLength(0);
});

test.each([
  ['user-collectnew', '文章收藏'],
  ['user-collect', '商铺收藏'],
] as const)('a favourite article is listed on %s and opens from there', async (page, tab) => {
  const user = startApp('win-group');
  await user.click(await screen.findByLabelText('收藏'));
  await screen.findByLabelText('已收藏');
  openExample(page);
  await user.click(await screen.findByText(tab));
  await user.click(await screen.findByText(/^来源/));
  expect(windows.at(-1)).toMatchObject({
    name: 'aticalDetail',
    param: { title: '冬季用车指南：气温骤降，这些保养项目别忽略' },
  });
});

test('the star is set if the server answers "已收藏", and any other refusal shows its reason', async () => {
  answerWith('checkCollection', { error_code: 2, msg: '已收藏' });
  startApp('win-group');
  await screen.findByLabelText('已收藏');
  await waitForRequests();
  expect(toast.value).toBeUndefined();
  cleanup();
  answerWith('checkCollection', { error_code: 2, msg: '系统繁忙' });
  startApp('win-group');
  await expectToast('系统繁忙');
  screen.getByLabelText('收藏');
});

test('an article without a text can be shared', async () => {
  const { param } = structuredClone(getExample('win-group')) as { param: { data: { obj: Partial<NewsArticle> } } };
  delete param.data.obj.allList;
  const user = startApp('win-group', { param });
  await user.click(await screen.findByLabelText('分享'));
  await answerDialogOfKind('sheet', '分享到微信朋友圈');
  await vi.waitFor(() => expect(dialog.value?.kind).toBe('app'));
});

test('a guest has to log in to add an article to the favourites', async () => {
  const user = startApp('win-group', { as: 'guest' });
  await user.click(await screen.findByLabelText('收藏'));
  expect(windows.at(-1)!.name).toBe('login');
});
