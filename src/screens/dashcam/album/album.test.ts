/*
 * Tests the album of a dashcam: its counts, its lists of videos and photos, downloads, deletion
 * and the grouping by half day. A simulated dashcam keeps its files in the array `normal`, where
 * type 0 is a video and type 1 a photo. Tests change that array or the way the dashcam answers,
 * then check tiles, headings, dialogs and files. An open list learns of new files through
 * refreshPaths with glmedia. One test calls groupIntoSections directly, without a page.
 */
import { screen } from '@testing-library/vue';
import { expect, onTestFinished, test, vi } from 'vitest';
import { watch } from 'vue';
import { pressBack } from '@/engine/back';
import { dialog, progress, toast } from '@/engine/dialogs';
import { sendEvent } from '@/engine/events';
import { phone } from '@/engine/phone';
import { store } from '@/engine/store';
import { closeWinsAbove, windows } from '@/engine/windows';
import { refreshPaths } from '@/widget/script/auto-refresh';
import { dashcams } from '../../../../standin/dashcams/devices';
import { setServerFailure } from '../../../../standin/failure';
import { answerDialogContaining, expectToast, waitForRequests, waitForText, tap } from '../../../../tests/actions';
import { startApp } from '../../../../tests/start-app';
import { hubParam } from '../examples';
import { groupIntoSections } from './media';

const getDashcam = () => dashcams[0]!;
/**
 * Matches buttons named like 视频 10:30, which leaves out 编辑视频 and files without a time. It fails if
 * there is no match, so it can't be used to show that a list is empty.
 */
const findTiles = (name = '视频') => screen.findAllByRole('button', { name: new RegExp(`^${name} \\d\\d:\\d\\d$`) });
const getHeadings = () => screen.getAllByRole('heading', { level: 2 }).map(({ textContent }) => textContent);
/** Names of the files saved on the phone. */
function collectDownloads() {
  // Returned at once and filled later, so a test keeps the array and reads it after the downloads.
  const saved: string[] = [];
  // Replaces the click that would start a download. It has to be a function and not an arrow,
  // since `this` is the clicked link.
  vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (this: HTMLAnchorElement) {
    saved.push(this.download);
  });
  return saved;
}

test('the album loads videos in steps, grouped by day, and updates its count after a deletion', async () => {
  const user = startApp('vtl-album');
  await tap(user, '25');
  // The first step brings 24 of the 25 videos.
  await vi.waitFor(async () => expect(await findTiles()).toHaveLength(24));
  const headings = getHeadings();
  // Two days with two halves each. The last video joins one of these sections, so the headings are
  // the same after the second step.
  expect(headings).toEqual([
    expect.stringMatching(/^\d{4}年\d+月\d+日上午$/),
    expect.stringMatching('下午'),
    expect.stringMatching('上午'),
    expect.stringMatching('下午'),
  ]);
  await vi.waitFor(async () => expect(await findTiles()).toHaveLength(25));
  expect(getHeadings()).toEqual(headings);
  // The windows below have scrollers too; the last one belongs to the window in front.
  const scroller = [...document.querySelectorAll('.page-scroll')].at(-1)!;
  // The end of the page, with a fractional scroll position.
  Object.defineProperties(scroller, { scrollTop: { value: 98.6 }, scrollHeight: { value: 100 } });
  // Setting the properties moves nothing, so the event is sent by hand. A remainder of 1.4 must
  // still count as the end.
  scroller.dispatchEvent(new Event('scroll'));
  await expectToast('暂无更多视频');

  await user.click((await findTiles())[0]!);
  expect((await screen.findByLabelText('视频')).getAttribute('src')).toBe('/hotspot/VT365-001/file/video?id=20');
  await tap(user, '删除');
  await answerDialogContaining('是否删除', 0);
  await answerDialogContaining('删除视频成功', 0);
  // The player closes after the deletion and leaves the list in front.
  await vi.waitFor(() => expect(windows.at(-1)!.name).toBe('vtl-edit-video'));
  pressBack();
  // Another count in the album is 24 already, so the text appears twice once the videos drop from
  // 25 to 24.
  await vi.waitFor(() => expect(screen.getAllByText('24')).toHaveLength(2));
});

test('videos that move up after a deletion leave no loader behind', async () => {
  // Makes the page look tall, so that it doesn't fill itself with the next step; the later 0 makes
  // it look short and load more.
  const scrollHeight = vi.spyOn(HTMLElement.prototype, 'scrollHeight', 'get').mockReturnValue(100);
  const user = startApp('vtl-edit-video');
  await user.click((await findTiles())[0]!);
  await tap(user, '删除');
  await answerDialogContaining('是否删除', 0);
  scrollHeight.mockReturnValue(0);
  await answerDialogContaining('删除视频成功', 0);
  // The loader must be seen first, or the check for its absence would pass without it ever having
  // shown.
  await vi.waitUntil(() => progress.shown);
  await vi.waitFor(async () => expect(await findTiles()).toHaveLength(24));
  expect(progress.shown).toBe(false);
});

test('when one of three downloads fails, the user can repeat it alone', async () => {
  const saved = collectDownloads();
  const user = startApp('vtl-edit-video');
  await findTiles();
  await tap(user, '下载');
  // Without a selection, the first tap on download just switches to selecting.
  await answerDialogContaining('请点选中视频进行操作', 0);
  await waitForText('全选');
  for (const tile of (await findTiles()).slice(0, 3)) await user.click(tile);
  // Affects a single request, so one of the three files fails and its repetition succeeds.
  setServerFailure({ kind: 'silent', path: '/file/video', times: 1 });
  await tap(user, '下载');
  const loaderTitles: string[] = [];
  // A synchronous watcher records each title, even if the next one follows within the same tick.
  // It stops when the test ends.
  onTestFinished(
    watch(
      () => progress.title,
      title => loaderTitles.push(title),
      { flush: 'sync' },
    ),
  );
  await answerDialogContaining('确认下载', 0);
  await vi.waitFor(() => expect(dialog.value?.text).toBe('1个文件下载失败'));
  expect(loaderTitles.slice(0, 2)).toEqual(['下载中', '已下载完成1']);
  // Two of three are saved, under names made of 13 digits and the ending.
  expect(saved).toEqual([expect.stringMatching(/^\d{13}\.mp4$/), expect.stringMatching(/\.mp4$/)]);
  await answerDialogContaining('1个文件下载失败', 0);
  await answerDialogContaining('已交给浏览器下载', 0);
  // The repetition adds one file; downloading the whole selection again would give five.
  expect(saved).toHaveLength(3);
});

test('"全选" selects only videos that have loaded, and "取消" clears the selection', async () => {
  getDashcam().answers = 'silent';
  const user = startApp('vtl-edit-video');
  // Nothing has loaded yet, so there is nothing to select.
  await tap(user, '编辑视频', '全选');
  await waitForText('加载失败，点击重试');
  getDashcam().answers = 'usual';
  await tap(user, '加载失败，点击重试');
  const getSelectedStates = async () => (await findTiles()).map(tile => tile.getAttribute('aria-pressed'));
  // The set shrinks the states to the distinct ones: the videos that came after the tap are all
  // unselected.
  expect(new Set(await getSelectedStates())).toEqual(new Set(['false']));
  await tap(user, '删除');
  await answerDialogContaining('请点选中视频进行操作', 0);
  await tap(user, '全选');
  expect(new Set(await getSelectedStates())).toEqual(new Set(['true']));
  await tap(user, '取消', '删除');
  await answerDialogContaining('请点选中视频进行操作', 0);
  // The refused deletions have removed nothing.
  expect(getDashcam().normal.filter(({ type }) => type === 0)).toHaveLength(25);
});

test('a new video appears in the open list beside the selected ones, also if the dashcam has recorded over all others', async () => {
  const user = startApp('vtl-edit-video');
  await vi.waitFor(async () => expect(await findTiles()).toHaveLength(25));
  await tap(user, '编辑视频', '全选');
  const { normal } = getDashcam();
  // The present time makes it the newest video, so its picture has to come first.
  normal.push({ ...normal[0]!, id: 'new', type: 0, create_time: Date.now() });
  refreshPaths(['glmedia']);
  await vi.waitFor(async () => expect(await findTiles()).toHaveLength(26));
  // The new tile joins unselected while the 25 others stay selected.
  expect((await findTiles()).filter(tile => tile.getAttribute('aria-pressed') === 'true')).toHaveLength(25);
  const getFirstPicture = () => document.querySelector('.tile img')?.getAttribute('src');
  expect(getFirstPicture()).toContain('id=new');
  // The copy of the first entry is made before splice empties the array, so just this one file
  // remains.
  normal.splice(0, normal.length, { ...normal[0]!, id: 'last', type: 0 });
  refreshPaths(['glmedia']);
  await vi.waitFor(() => expect(getFirstPicture()).toContain('id=last'));
});

// Sections already on screen must not swap places under the user's finger when files arrive.
test('half-days on screen keep their order when the dashcam records, and a new day comes first', async () => {
  const { normal } = getDashcam();
  const createVideo = (id: string, day: number, hour: number) => ({
    ...normal[0]!,
    id,
    type: 0 as const,
    create_time: new Date(2026, 4, day, hour).getTime(),
  });
  // The first step loads 24 videos, all of the afternoon.
  normal.splice(0, normal.length, ...Array.from({ length: 26 }, (_, i) => createVideo(`${i}`, 8, i < 2 ? 9 : 15)));
  startApp('vtl-edit-video');
  await vi.waitFor(async () => expect(await findTiles()).toHaveLength(26));
  expect(getHeadings()).toEqual(['2026年5月8日下午', '2026年5月8日上午']);
  normal.push(createVideo('afternoon', 8, 16));
  refreshPaths(['glmedia']);
  await vi.waitFor(async () => expect(await findTiles()).toHaveLength(27));
  // A video from 16:00 joins the existing afternoon and moves nothing.
  expect(getHeadings()).toEqual(['2026年5月8日下午', '2026年5月8日上午']);
  normal.push(createVideo('next day', 9, 8));
  refreshPaths(['glmedia']);
  await vi.waitFor(async () => expect(await findTiles()).toHaveLength(28));
  expect(getHeadings()).toEqual(['2026年5月9日上午', '2026年5月8日下午', '2026年5月8日上午']);
});

test('a list whose dashcam is gone reloads in silence', async () => {
  startApp('vtl-edit-photo');
  await findTiles('照片');
  store.set('imeitoken', '');
  refreshPaths(['glmedia']);
  await waitForRequests();
  // The user didn't ask for this reload, so its failure shows no message.
  expect(toast.value).toBeUndefined();
});

test('a retry reaches a dashcam that is too slow to tell its IMEI', async () => {
  // The replaced fetch reads this on each call, so assigning another command later changes which
  // one fails.
  let lostCommand = 'glmedia';
  // Taken before the replacement, which passes the other requests on to it; taken later, it would
  // call itself.
  const originalFetch = vi.mocked(fetch).getMockImplementation()!;
  vi.mocked(fetch).mockImplementation((url, sent) =>
    typeof sent?.body === 'string' && sent.body.includes(`"act":"${lostCommand}"`)
      ? Promise.reject(new Error('slow'))
      : originalFetch(url, sent),
  );
  const user = startApp('vtl-edit-photo');
  await waitForText('加载失败，点击重试');
  await waitForRequests();
  // Now the list can be read but the information can't, and the retry has to show the photos all
  // the same.
  lostCommand = 'info';
  await tap(user, '加载失败，点击重试');
  await findTiles('照片');
});

test('the user deletes all photos at once, and keeps them if the dashcam refuses', async () => {
  const user = startApp('vtl-edit-photo');
  await findTiles('照片');
  await tap(user, '编辑照片', '全选');
  getDashcam().answers = 'refuses';
  await tap(user, '删除');
  await answerDialogContaining('是否删除', 0);
  await answerDialogContaining('删除失败', 0);
  // The refusal leaves all four photos in the list.
  expect(await findTiles('照片')).toHaveLength(4);
  getDashcam().answers = 'usual';
  await tap(user, '删除');
  await answerDialogContaining('是否删除', 0);
  await answerDialogContaining('删除完成', 0);
  await waitForText('暂无照片');
  expect(getDashcam().normal.filter(({ type }) => type === 1)).toEqual([]);
  // The 25 videos are untouched, so selecting everything meant the photos only.
  expect(getDashcam().normal).toHaveLength(25);
});

test('deleted videos disappear from the list and the album although the reply is lost', async () => {
  const user = startApp('vtl-album');
  await tap(user, '25');
  await tap(user, '编辑视频');
  for (const tile of (await findTiles()).slice(0, 2)) await user.click(tile);
  await tap(user, '删除');
  // The failure is set once the dialog is open, so that no earlier request uses it up.
  await vi.waitUntil(() => dialog.value);
  // The dashcam deletes the files but its reply is lost, so the list has to find out by itself
  // that 23 remain.
  setServerFailure({ kind: 'lost', path: '/device/', times: 1 });
  await answerDialogContaining('是否删除', 0);
  await answerDialogContaining('删除完成', 0);
  await vi.waitFor(async () => expect(await findTiles()).toHaveLength(23));
  pressBack();
  await waitForText('23');
});

test('the album shows the counts that have loaded and offers a retry for the others', async () => {
  setServerFailure({ kind: 'silent', path: '/device/', times: 1 });
  const user = startApp('vtl-album');
  const counts = () => [...document.querySelectorAll('.van-cell__value')].map(cell => cell.textContent);
  // One failed request leaves two counts blank while the middle one loads, so a failure must not
  // hide the counts that arrived.
  await vi.waitFor(() => expect(counts()).toEqual(['', '24', '']));
  await tap(user, /点击重试/);
  await vi.waitFor(() => expect(counts()).toEqual(['25', '24', '4']));
  expect(toast.value).toBeUndefined();
});

test.each([
  ['vtl-photo-detail', '/file/image', 'jpg'],
  ['vtl-video-detail', '/file/video', 'mp4'],
] as const)('%s saves its file, and reports a failed download or deletion', async (page, path, ending) => {
  const saved = collectDownloads();
  const user = startApp(page);
  await tap(user, '下载');
  // Answer 1 declines. The single saved file below shows that nothing was downloaded here.
  await answerDialogContaining('确认下载', 1);
  await tap(user, '下载');
  await answerDialogContaining('确认下载', 0);
  await answerDialogContaining('已交给浏览器下载', 0);
  expect(saved).toEqual([expect.stringMatching(new RegExp(`^\\d{13}\\.${ending}$`))]);
  setServerFailure({ kind: 'silent', path });
  await tap(user, '下载');
  await answerDialogContaining('确认下载', 0);
  await answerDialogContaining('下载失败', 0);
  // Without the dashcam's Wi-Fi the deletion can't reach it, and the page stays open.
  phone.wifi = '';
  await tap(user, '删除');
  await answerDialogContaining('是否删除', 0);
  await answerDialogContaining('删除失败', 0);
  expect(windows.at(-1)!.name).toBe(page);
});

test('a photo without a time stands in a section of its own and shows none', async () => {
  // A time of 0 means unknown and must not be shown as a date in 1970.
  getDashcam().normal.find(({ type }) => type === 1)!.create_time = 0;
  startApp('vtl-edit-photo');
  // The name has no time, so findTiles would not match this button.
  await screen.findByRole('button', { name: '照片' });
  expect(getHeadings()).toContain('时间未知');
});

test('files are grouped by half day, and files loaded later join their group', () => {
  // Builds a file from month index, day, hour and minute; month 11 is December.
  const at = (...time: [number, number, number, number, number?, number?]) => ({
    id: time.join(),
    type: 0 as const,
    create_time: new Date(2026, ...time).getTime(),
    filename: '',
  });
  // Noon counts as afternoon, while 11:59 and midnight belong to the morning. Sections made in one
  // call follow the given order of halves, so the morning of the 9th precedes its afternoon
  // although the noon file came first.
  const first = groupIntoSections(
    [],
    [at(11, 9, 12, 0), at(11, 9, 11, 59), at(11, 9, 0, 0), at(11, 8, 23, 59)],
    ['上午', '下午'],
  );
  // 12:01 joins the afternoon of the 8th. The morning is new and goes after it despite the order
  // of halves, because existing sections keep their places.
  const all = groupIntoSections(first, [at(11, 8, 12, 1), at(11, 8, 9, 0)], ['上午', '下午']);
  expect(all.map(({ day, half, items }) => [day, half, items.map(({ id }) => id)])).toEqual([
    ['2026年12月9日', '上午', ['11,9,11,59', '11,9,0,0']],
    ['2026年12月9日', '下午', ['11,9,12,0']],
    ['2026年12月8日', '下午', ['11,8,23,59', '11,8,12,1']],
    ['2026年12月8日', '上午', ['11,8,9,0']],
  ]);
});

test("an album opened from a claim raises the dashcam's transfer limit while it is in front", async () => {
  // The stored limit is the one that must return when the album is no longer in front.
  store.set('limit_speed', 200);
  const expectLimit = (speed: number) => vi.waitFor(() => expect(getDashcam().dataRateLimit).toBe(speed));
  startApp('vtl-album', { data: { token: hubParam.bind_token, type: 2 } });
  await expectLimit(204_800);
  // Putting the app in the background lowers the limit, and resuming raises it again.
  sendEvent('pause');
  await expectLimit(200);
  sendEvent('resume');
  await expectLimit(204_800);
  // Closing the album has to restore the limit as well, and its mark in the store must be gone.
  closeWinsAbove('root');
  await expectLimit(200);
  expect(store.get('is_inrecorder')).toBeUndefined();
});
