/*
 * Opens the message pages in the started app and checks them from two sides: what the user sees,
 * and what reaches the test cloud. Tests change the cloud's records (`events`, `streams`,
 * `getDashcam()`) directly, mostly before `startApp`, so that the page already loads the changed
 * state. The mocked player plays nothing but collects stream URLs in `played`, which makes the
 * number of started streams the measure of progress. App events such as `pause` and `resume` are
 * sent by hand.
 */
import { fireEvent, screen } from '@testing-library/vue';
import { beforeEach, expect, test, vi } from 'vitest';
import { nextTick } from 'vue';
import { pressBack } from '@/engine/back';
import { dialog, progress, toast } from '@/engine/dialogs';
import { sendEvent } from '@/engine/events';
import { phone } from '@/engine/phone';
import { windows } from '@/engine/windows';
import { isListeningToDashcams } from '@/widget/script/dashcam/mqtt';
import { endCloudStreams, streams } from '../../../../standin/dashcams/cloud-video';
import { dashcams, events } from '../../../../standin/dashcams/devices';
import { createCollisionClips } from '../../../../standin/dashcams/media';
import { REFUSAL_REASON, setServerFailure } from '../../../../standin/failure';
import { answerDialogContaining, expectToast, waitForText, tap } from '../../../../tests/actions';
import { speedUpTimers } from '../../../../tests/fast-timers';
import { getRequests } from '../../../../tests/requests';
import { startApp } from '../../../../tests/start-app';
import { useCloudPages } from '../cloud-pages';
import { messageTypes } from './message-types';

/** URLs of the played streams. */
const played: string[] = [];
// Vitest moves this call above the imports, so the factory may mention `played` only inside
// `createPlayer`, which runs later, once the array exists.
vi.mock('mpegts.js', () => ({
  default: {
    isSupported: () => true,
    Events: {},
    LoggingControl: { applyConfig() {} },
    // Each new player counts as one played stream. The methods do nothing, so no playback event
    // arrives by itself.
    createPlayer({ url }: { url: string }) {
      played.push(url);
      return { on() {}, attachMediaElement() {}, load() {}, play() {}, destroy() {} };
    },
  },
}));
beforeEach(() => {
  // Empties the array in place, because the mock keeps pushing to this same array.
  played.splice(0);
  speedUpTimers();
});
const getDashcam = () => dashcams[0]!;
/**
 * The count has to match exactly. A stream too many makes the wait fail instead of passing
 * unnoticed.
 */
const expectPlayed = (count: number) => vi.waitFor(() => expect(played).toHaveLength(count));
/** Calls of `common/liveWatch`, as status and stream name. */
const getWatchRequests = () =>
  vi
    .mocked(fetch)
    .mock.calls.filter(([url]) => String(url).endsWith('common/liveWatch'))
    .map(([, sent]) => {
      const { status, stream_name } = JSON.parse(String(sent?.body)) as { status: number; stream_name: string };
      return [status, stream_name];
    });

// Goes through four streams: the first, one after the camera switch, one for a message opened on
// top, and one after reconnecting. Each wait for the next count keeps a step from starting before
// the previous stream plays.
test('a new collision message plays live video of either camera until the user leaves', async () => {
  const user = startApp('vtl-info-detail');
  await expectPlayed(1);
  await user.click(await screen.findByRole('button', { name: '切换摄像头' }));
  await expectPlayed(2);
  // The switch has reached the dashcam, whose camera is now 1, and the loader is gone.
  expect([getDashcam().liveCamera, progress.shown]).toEqual([1, false]);
  const last = streams.at(-1)!.stream_name;
  expect(played[1]).toContain(last);

  // A second message arrives while the page of the first is still open.
  messageTypes.parking_collision.open({ request_id: 'event-1', eye_device_id: 'eye-1' });
  await expectPlayed(3);
  // Only the second stream has been stopped by request. The first one, replaced by the camera
  // switch, got no request with status 2.
  expect(getWatchRequests().filter(([status]) => status === 2)).toEqual([[2, last]]);
  endCloudStreams(getDashcam());
  await answerDialogContaining('直播已结束', 0);
  await tap(user, '重新连接');
  await expectPlayed(4);
  pressBack();
  // Two stops in total: the one above and the one for the fourth stream on leaving. The third was
  // ended by the cloud and needs no stop.
  await vi.waitFor(() => expect(getWatchRequests().filter(([status]) => status === 2)).toHaveLength(2));
  // A single step back leads to the root, so the newer message has left no second detail page
  // behind.
  expect(windows.map(({ name }) => name)).toEqual(['root']);
});

test('a failed camera switch shows an error and removes the loader', async () => {
  const user = startApp('vtl-info-detail');
  await expectPlayed(1);
  const change = async () => user.click(await screen.findByRole('button', { name: '切换摄像头' }));
  setServerFailure({ kind: 'refused', path: 'Device/switchCamera' });
  await change();
  await expectToast('切换摄像头失败');
  setServerFailure();
  // The same text is expected again below. Without this wait the old toast could satisfy that
  // check.
  await vi.waitFor(() => expect(document.querySelector('.dialog-toast')).toBeNull());

  const { setTimeout: wait } = globalThis;
  // Changes just the delay of 30 seconds, to 900 ms, and passes the others on as they are. `wait`
  // holds the earlier function, since calling `setTimeout` here would call the replacement itself.
  vi.stubGlobal('setTimeout', (work: () => void, ms: number) => wait(work, ms === 30_000 ? 900 : ms));
  // From here on the switch gets no confirmation, so it has to end by its timeout.
  sendEvent('closemqtt');
  await change();
  expect(progress.title).toBe('摄像头切换中');
  await expectToast('切换摄像头失败');
  expect(progress.shown).toBe(false);
});

test('a live stream ends when the app goes to the background, and a new one begins when it returns', async () => {
  startApp('vtl-info-detail');
  await expectPlayed(1);
  // Keeps the stream's record now, because `streams` is empty after the pause.
  const [first] = streams;
  sendEvent('pause');
  await vi.waitFor(() => expect(streams).toEqual([]));
  expect(getWatchRequests().at(-1)).toEqual([2, first!.stream_name]);
  // The cloud's notice about the ended stream arrives while the app is in the background. It must
  // not leave a dialog for the user's return, which the check of `dialog` below confirms.
  sendEvent('live_close', { type: 1 });
  sendEvent('resume');
  await expectPlayed(2);
  expect(dialog.value).toBeUndefined();
  expect(played[1]).toContain(streams[0]!.stream_name);
});

test('who returns more than ten minutes after the collision finds its clips in place of the live video', async () => {
  startApp('vtl-info-detail');
  await expectPlayed(1);
  await waitForText('视频正在上传，请在10分钟后查看');
  sendEvent('pause');
  events[0]!.resources_list = createCollisionClips({ isOutsideUploaded: true, isInsideUploaded: true });
  // Fakes `Date` alone, so that 600,000 ms (ten minutes) pass at once while timers and waits keep
  // running.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 600_000 });
  sendEvent('resume');
  await waitForText('车外视频');
  await waitForText('直播已结束');
});

test("a collision's second clip appears once it is uploaded, and the preview of the first stays unless it fails", async () => {
  // One second more than ten minutes has passed before the page opens, so it begins with the clips
  // and not with live video.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 601_000 });
  events[0]!.resources_list = createCollisionClips({ isInsideUploaded: false });
  startApp('vtl-info-detail');
  await answerDialogContaining('当前直播已结束');
  await waitForText('车外视频');
  const getPreview = () => document.querySelector('.clips video')?.getAttribute('src');
  const preview = getPreview();
  // A clip loaded after this has another address, as the last check shows. Otherwise an unchanged
  // `src` would prove nothing.
  vi.setSystemTime(Date.now() + 5000);
  events[0]!.resources_list = createCollisionClips();
  await waitForText('车内视频');
  expect(getPreview()).toBe(preview);
  // A preview that can't be loaded is the one reason here to take the newer address.
  await fireEvent.error(document.querySelector('.clips video')!);
  expect(getPreview()).not.toBe(preview);
});

test('a clip that fails to load asks the user to open it again', async () => {
  startApp('vtl-message-video-detail');
  await fireEvent.error(await screen.findByLabelText('视频'));
  await waitForText('视频加载失败，请返回重新打开');
});

test('leaving the page also ends a live stream that is still being requested', async () => {
  startApp('vtl-info-detail');
  // Waits for the request but not for playback, so that the user leaves between the two.
  await vi.waitFor(() => expect(getRequests('Device/requestLive')).not.toEqual([]));
  pressBack();
  // The list holds a single entry, a stop. Watching (status 1) must not begin after the page has
  // closed.
  await vi.waitFor(() => expect(getWatchRequests()).toEqual([[2, expect.stringContaining(getDashcam().uuid)]]));
  await vi.waitFor(() => expect(streams).toEqual([]));
});

test("an old collision message plays recorded videos and can't switch the camera", async () => {
  const user = startApp('vtl-info-detail', { data: { request_id: 'event-4', eye_device_id: 'eye-1' } });
  await answerDialogContaining('当前直播已结束', 0);
  expect(screen.queryByText('车外视频')).toBeNull();
  // The event that would otherwise concern the live camera must have no effect here; the camera is
  // still 0 at the end.
  sendEvent('carmeachange');
  await tap(user, '车内视频');
  await waitForText('车内视频详情');
  // The page below may still have videos in the document, so the last one is taken as that of the
  // page on top.
  await vi.waitFor(() =>
    expect([...document.querySelectorAll('video')].at(-1)!.src).toMatch(/inside\.mp4\?signed=\d+$/),
  );
  expect(getDashcam().liveCamera).toBe(0);
});

test('the message list keeps the order in time, leaves out unknown types and counts an opened message as read', async () => {
  // The cast is needed because `moved` isn't part of the type, just as a newer cloud could send a
  // type that the app doesn't know.
  events[1]!.event_type = 'moved' as 'out_of_range';
  const user = startApp('vtl-vt-info-list');
  await vi.waitFor(() => expect(screen.getAllByText('点击查看')).toHaveLength(17));
  await waitForText('14');
  const titles = screen.getAllByText(/^(停车看管|电子围栏)$/).map(({ textContent }) => textContent);
  expect(titles.slice(0, 4)).toEqual(['停车看管', '停车看管', '停车看管', '电子围栏']);
  // Holds on to the row's element, to check after the return that this very row counts as read.
  // The badge falls from 14 to 13 with it.
  const fenceAlert = screen.getAllByText('车辆当前位置不在电子围栏范围！')[0]!;
  await user.click(fenceAlert);
  await waitForText('超出电子围栏');
  await screen.findByText(/车辆超出围栏位置:四川省/);
  pressBack();
  await waitForText('13');
  expect(fenceAlert.closest('.read')).not.toBeNull();
});

test('unread messages that the list leaves out show no badge', async () => {
  // Changes the events before the start, so neither list has a row to show and both end with the
  // text for no more messages.
  for (const event of events) event.event_type = 'moved' as 'out_of_range';
  startApp('vtl-vt-info-list');
  await vi.waitFor(() => expect(screen.getAllByText('暂无更多消息')).toHaveLength(2));
  expect(document.querySelector('.van-badge')).toBeNull();
});

test('a list loaded in steps stays complete while rows are added and removed', async () => {
  // `to` is excluded: `rows(0, 25)` gives the ids 0 to 24.
  const rows = (from: number, to: number) =>
    Array.from({ length: to - from }, (_, i) => ({ request_id: String(from + i) }));
  const cloud = rows(0, 25);
  const { loadPage, markDeleted } = useCloudPages(async offset => cloud.slice(offset, offset + 10));
  const listed = (await loadPage(1)) ?? [];
  cloud.splice(3, 2);
  // Two of the ten loaded rows are gone, so the next page begins at offset 8, with id 10. Offset
  // 10 would begin with id 12 and skip 10 and 11.
  markDeleted(['3', '4']);
  listed.push(...((await loadPage(2)) ?? []));
  // Twelve new rows push the others back. At offset 18 the cloud now gives ids 8 to 17, which are
  // listed already.
  cloud.unshift(...rows(100, 112));
  // The loop stops at the first empty page, so `loadPage` may not return an empty one while
  // unlisted rows remain. Duplicates and the new rows 100 to 111 must not appear either.
  for (let step = 3, more = await loadPage(step); more?.length; more = await loadPage(++step)) listed.push(...more);
  expect(listed).toEqual(rows(0, 25));
});

test("a fence alert shows the car's latest place on the map, even without a phone position", async () => {
  phone.position = 'none';
  startApp('vtl-beyond-dzwl');
  const marker = await vi.waitUntil(() => document.querySelector('.map-marker'));
  sendEvent('report_location', { type: 'another', lon: 1, lat: 2 });
  // A wrong redraw would show up only after Vue has updated the page, so the check has to wait for
  // that.
  await nextTick();
  expect(marker.isConnected).toBe(true);
  sendEvent('report_location', { type: getDashcam().uuid, lon: 104.09, lat: 30.59 });
  // The own dashcam's report replaces the marker: the old element leaves the map, and the next
  // check finds exactly one.
  await vi.waitFor(() => expect(marker.isConnected).toBe(false));
  expect(document.querySelectorAll('.map-marker')).toHaveLength(1);
  expect(document.querySelectorAll('.map-ground path')).toHaveLength(1);
});

test('a collision message without a position shows a map without the car, even without a phone position', async () => {
  phone.position = 'none';
  startApp('vtl-info-detail', { data: { request_id: 'event-6', eye_device_id: 'eye-1' } });
  // The map must exist first. Before that, a count of zero markers would pass without proving
  // anything.
  await vi.waitFor(() => expect(document.querySelector('.map-ground')).toBeTruthy());
  expect(document.querySelectorAll('.map-marker')).toHaveLength(0);
});

test('a live stream that the cloud refuses shows the reason', async () => {
  setServerFailure({ kind: 'refused', path: 'Device/requestLive' });
  startApp('vtl-info-detail');
  await waitForText(REFUSAL_REASON);
});

test('a live stream that fails to start shows no error toast, even if the page has waited for MQTT', async () => {
  setServerFailure({ kind: 'silent', path: 'Device/requestLive' });
  startApp('vtl-info-detail');
  // Right after the start the app isn't listening yet, which makes this the case in which the page
  // has to wait.
  expect(isListeningToDashcams()).toBe(false);
  await waitForText('暂时看不到实时画面');
  // Toasts for failed requests show a moment later.
  await new Promise(resolve => setTimeout(resolve));
  expect(toast.value).toBeUndefined();
});
