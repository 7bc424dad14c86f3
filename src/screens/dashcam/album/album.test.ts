import { screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { pressBack } from '@/engine/back';
import { dialog, toast } from '@/engine/dialogs';
import { sendEvent } from '@/engine/events';
import { phone } from '@/engine/phone';
import { store } from '@/engine/store';
import { closeToWin, windows } from '@/engine/windows';
import { answerTo, says, see, tap } from '../../../../tests/hand';
import { startApp } from '../../../../tests/phone';
import { dashcams } from '../../../../standin/dashcams/world';
import { failNow } from '../../../../standin/failure';
import { hubParam } from '../examples';
import { addToSections } from './media';

const cam = () => dashcams[0]!;
const tiles = (name = '视频') => screen.findAllByRole('button', { name: new RegExp(`^${name} \\d\\d:\\d\\d$`) });
const headings = () => screen.getAllByRole('heading', { level: 2 }).map(({ textContent }) => textContent);
/** The names of what the phone's album got. */
function album() {
  const saved: string[] = [];
  vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (this: HTMLAnchorElement) { saved.push(this.download); });
  return saved;
}

test('all videos show step by step under their days, and the album counts again after one was deleted', async () => {
  const user = startApp('vtl-album');
  await tap(user, '25');
  await vi.waitFor(async () => expect(await tiles()).toHaveLength(24));
  const shown = headings();
  expect(shown).toEqual([expect.stringMatching(/^\d{4}年\d+月\d+日上午$/), expect.stringMatching('下午'), expect.stringMatching('上午'), expect.stringMatching('下午')]);
  await vi.waitFor(async () => expect(await tiles()).toHaveLength(25));
  expect(headings()).toEqual(shown);
  const scroller = [...document.querySelectorAll('.page-scroll')].at(-1)!;
  // The end of the page on a screen whose pixels are fractions.
  Object.defineProperties(scroller, { scrollTop: { value: 98.6 }, scrollHeight: { value: 100 } });
  scroller.dispatchEvent(new Event('scroll'));
  await says('暂无更多视频');

  await user.click((await tiles())[0]!);
  expect((await screen.findByLabelText('视频')).getAttribute('src')).toBe('/hotspot/VT365-001/file/video?id=20');
  await tap(user, '删除');
  await answerTo('是否删除', 0);
  await answerTo('删除视频成功', 0);
  await vi.waitFor(() => expect(windows.at(-1)!.name).toBe('vtl-edit-video'));
  pressBack();
  await vi.waitFor(() => expect(screen.getAllByText('24')).toHaveLength(2));
});

test('of three chosen videos two are saved, and the user learns that one is missing', async () => {
  const saved = album();
  const user = startApp('vtl-edit-video');
  await tiles();
  await tap(user, '下载');
  await answerTo('请点选中视频进行操作', 0);
  await tap(user, '编辑视频');
  for (const tile of (await tiles()).slice(0, 3)) await user.click(tile);
  failNow({ kind: 'silent', path: '/file/video', times: 1 });
  await tap(user, '下载');
  await answerTo('确认下载', 0);
  await answerTo('下载完成，1个文件下载失败', 0);
  expect(saved).toEqual([expect.stringMatching(/^\d{13}\.mp4$/), expect.stringMatching(/\.mp4$/)]);
});

test('videos that come after "编辑视频" was tapped can be ticked, and none is chosen unseen', async () => {
  cam().answers = 'silent';
  const user = startApp('vtl-edit-video');
  await tap(user, '编辑视频', '全选');
  await see('没有加载出来，点击重试');
  cam().answers = 'usual';
  sendEvent('actinfo');
  await vi.waitUntil(() => store.get('imeitoken'));
  await tap(user, '没有加载出来，点击重试');
  const ticked = async () => (await tiles()).map(tile => tile.getAttribute('aria-pressed'));
  expect(new Set(await ticked())).toEqual(new Set(['false']));
  await tap(user, '删除');
  await answerTo('请点选中视频进行操作', 0);
  await tap(user, '全选');
  expect(new Set(await ticked())).toEqual(new Set(['true']));
  await tap(user, '取消', '删除');
  await answerTo('请点选中视频进行操作', 0);
  expect(cam().normal.filter(({ type }) => type === 0)).toHaveLength(25);
});

test('all photos are deleted at once, unless the dashcam refuses', async () => {
  const user = startApp('vtl-edit-photo');
  await tiles('照片');
  await tap(user, '编辑照片', '全选');
  cam().answers = 'refuses';
  await tap(user, '删除');
  await answerTo('是否删除', 0);
  await answerTo('删除失败', 0);
  expect(await tiles('照片')).toHaveLength(4);
  cam().answers = 'usual';
  await tap(user, '删除');
  await answerTo('是否删除', 0);
  await answerTo('删除完成', 0);
  await see('暂无照片');
  expect(cam().normal.filter(({ type }) => type === 1)).toEqual([]);
  expect(cam().normal).toHaveLength(25);
});

test('videos whose deletion got no answer are found to be gone, from the album too', async () => {
  const user = startApp('vtl-album');
  await tap(user, '25');
  await tap(user, '编辑视频');
  for (const tile of (await tiles()).slice(0, 2)) await user.click(tile);
  vi.spyOn(console, 'error').mockImplementation(() => {});
  await tap(user, '删除');
  await vi.waitUntil(() => dialog.value);
  failNow({ kind: 'lost', path: '/device/', times: 1 });
  await answerTo('是否删除', 0);
  await answerTo('删除完成', 0);
  await vi.waitFor(async () => expect(await tiles()).toHaveLength(23));
  pressBack();
  await see('23');
});

test('the album counts each list by itself, and asks again for what is missing', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  failNow({ kind: 'silent', path: '/device/', times: 1 });
  const user = startApp('vtl-album');
  const counts = () => [...document.querySelectorAll('.van-cell__value')].map(cell => cell.textContent);
  await vi.waitFor(() => expect(counts()).toEqual(['', '24', '']));
  await tap(user, /点击重试/);
  await vi.waitFor(() => expect(counts()).toEqual(['25', '24', '4']));
  expect(toast.value).toBeUndefined();
});

test.each([
  ['vtl-photo-detail', '/file/image', '已存入相册', 'jpg'],
  ['vtl-video-detail', '/file/video', '视频已存入相册', 'mp4'],
] as const)('%s saves, tells when nothing came, and stays when its file can\'t be deleted', async (page, path, done, ending) => {
  const saved = album();
  const user = startApp(page);
  await tap(user, '下载');
  await answerTo('确认下载', 1);
  await tap(user, '下载');
  await answerTo('确认下载', 0);
  await answerTo(done, 0);
  expect(saved).toEqual([expect.stringMatching(new RegExp(`^\\d{13}\\.${ending}$`))]);
  failNow({ kind: 'silent', path });
  await tap(user, '下载');
  await answerTo('确认下载', 0);
  await answerTo('下载失败', 0);
  phone.wifi = '';
  await tap(user, '删除');
  await answerTo('是否删除', 0);
  await answerTo('删除失败', 0);
  expect(windows.at(-1)!.name).toBe(page);
});

test('halves of a day begin at midnight and noon; later steps fill the sections that are there', () => {
  const at = (...time: [number, number, number, number, number?, number?]) => ({ id: time.join(), type: 0 as const, create_time: new Date(2026, ...time).getTime(), filename: '' });
  const first = addToSections([], [at(11, 9, 12, 0), at(11, 9, 11, 59), at(11, 9, 0, 0), at(11, 8, 23, 59)], ['上午', '下午']);
  const all = addToSections(first, [at(11, 8, 12, 1), at(11, 8, 9, 0)], ['上午', '下午']);
  expect(all.map(({ day, half, items }) => [day, half, items.map(({ id }) => id)])).toEqual([
    ['2026年12月9日', '上午', ['11,9,11,59', '11,9,0,0']], ['2026年12月9日', '下午', ['11,9,12,0']],
    ['2026年12月8日', '下午', ['11,8,23,59', '11,8,12,1']], ['2026年12月8日', '上午', ['11,8,9,0']],
  ]);
});

test('an album that a claim has opened speeds the dashcam up while it is in front, however it closes', async () => {
  store.set('limit_speed', 200);
  const limit = (speed: number) => vi.waitFor(() => expect(cam().limit).toBe(speed));
  startApp('vtl-album', { data: { token: hubParam.bind_token, type: 2 } });
  await limit(204_800);
  sendEvent('pause');
  await limit(200);
  sendEvent('resume');
  await limit(204_800);
  closeToWin('root');
  await limit(200);
  expect(store.get('is_inrecorder')).toBeUndefined();
});
