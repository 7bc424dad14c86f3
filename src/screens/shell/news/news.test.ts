import { cleanup, screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { toast } from '@/engine/dialogs';
import { windows } from '@/engine/windows';
import { openExample } from '@/screens/examples';
import { failNow } from '../../../../standin/failure';
import { changeAnswers, says } from '../../../../tests/hand';
import { startApp } from '../../../../tests/phone';
import { quiet } from '../../../../tests/pages';

test('a channel shows its own articles, those with a picture', async () => {
  const user = startApp('index-frame3');
  await screen.findAllByText(/^来源/);
  const before = document.querySelector('.article-row')!.textContent;
  await user.click(screen.getByText('国内'));
  await vi.waitFor(() => expect(document.querySelector('.article-row')?.textContent ?? before).not.toBe(before));
  await quiet();
  expect(vi.mocked(fetch).mock.calls.filter(([url]) => String(url).endsWith('getNews')).length).toBeGreaterThan(1);
});

test('articles are listed whatever number the answer has', async () => {
  failNow({ kind: 'no', path: 'getNews' });
  startApp('index-frame3');
  await screen.findAllByText(/^来源/);
});

test('an article is collected once, kept, and let go again', async () => {
  const user = startApp('win-group');
  await screen.findByLabelText('收藏');
  await quiet();
  // The star follows what was done, not another question.
  failNow({ kind: 'silent', path: 'checkCollection' });
  await user.click(await screen.findByLabelText('收藏'));
  await user.click(await screen.findByLabelText('已收藏'));
  await screen.findByLabelText('收藏');
  await screen.findByText('已取消收藏');
});

test('a star that was taken off over a lost line is off, and the next tap doesn’t put it back by mistake', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const user = startApp('win-group');
  await user.click(await screen.findByLabelText('收藏'));
  const star = await screen.findByLabelText('已收藏');
  failNow({ kind: 'lost', path: 'delateCollection' });
  await user.click(star);
  await says('已取消收藏');
  await screen.findByLabelText('收藏');
});

test('an article that was collected before stays so when its state comes late', async () => {
  let user = startApp('win-group');
  await user.click(await screen.findByLabelText('收藏'));
  await screen.findByLabelText('已收藏');
  cleanup();
  vi.spyOn(console, 'error').mockImplementation(() => {});
  failNow({ kind: 'silent', path: 'checkCollection', times: 1 });
  user = startApp('win-group');
  await quiet();
  await user.click(screen.getByLabelText('收藏'));
  await screen.findByLabelText('已收藏');
  expect(vi.mocked(fetch).mock.calls.filter(([url]) => String(url).endsWith('delateCollection'))).toHaveLength(0);
});

test.each([['user-collectnew', '文章收藏'], ['user-collect', '商铺收藏']] as const)('a collected article stands in %s and opens again', async (page, tab) => {
  const user = startApp('win-group');
  await user.click(await screen.findByLabelText('收藏'));
  await screen.findByLabelText('已收藏');
  openExample(page);
  await user.click(await screen.findByText(tab));
  await user.click(await screen.findByText(/^来源/));
  expect(windows.at(-1)).toMatchObject({ name: 'aticalDetail', param: { title: '冬季用车指南：气温骤降，这些保养项目别忽略' } });
});

test('an article is collected unless the service says 0, and nobody knows while it is busy', async () => {
  changeAnswers('checkCollection', /.+/gs, '{"error_code":2,"msg":"已收藏"}');
  startApp('win-group');
  await screen.findByLabelText('已收藏');
  await quiet();
  expect(toast.value).toBeUndefined();
  cleanup();
  changeAnswers('checkCollection', /.+/gs, '{"error_code":2,"msg":"系统繁忙"}');
  startApp('win-group');
  await says('系统繁忙');
  screen.getByLabelText('收藏');
});

test('a guest logs in to collect', async () => {
  const user = startApp('win-group', { as: 'guest' });
  await user.click(await screen.findByLabelText('收藏'));
  expect(windows.at(-1)!.name).toBe('login');
});
