/*
 * Runs the dashcam's live view in the started app against a simulated dashcam, and feeds the frame
 * reader byte streams directly. Drawing is replaced by a spy, so a picture counts as shown once it
 * reaches `renderImg`, and commands are read back from the mocked `fetch`. Tests switch the
 * dashcam's `answers` midway to make it refuse or fall silent, then check the buttons, dialogs,
 * data rate and store that result.
 */
import { screen } from '@testing-library/vue';
import { beforeEach, expect, test, vi } from 'vitest';
import { sendEvent } from '@/engine/events';
import { store } from '@/engine/store';
import { closeWinsAbove, windows } from '@/engine/windows';
import { openInWin } from '@/widget/script/win';
import { dashcams } from '../../../../standin/dashcams/devices';
import { closeHotspotVideo } from '../../../../standin/dashcams/hotspot-video';
import { answerDialogContaining, expectToast, waitForText, tap, waitForRequests } from '../../../../tests/actions';
import { speedUpTimers, waitSeconds } from '../../../../tests/fast-timers';
import { startApp } from '../../../../tests/start-app';
import { hubParam } from '../examples';
import { createFrameReader } from './frames';
import { WebglScreen } from './screen';

speedUpTimers();

const getDashcam = () => dashcams[0]!;
let renderSpy: ReturnType<typeof vi.spyOn>;
beforeEach(() => {
  // Differs from the full rate of 204,800, so a test can tell which of the two was sent.
  store.set('limit_speed', 200);
  renderSpy = vi.spyOn(WebglScreen.prototype, 'renderImg').mockImplementation(() => {});
});
/**
 * Clearing the spy first means that only a picture drawn after this call counts. 640 × 480 pixels
 * take 307,200 bytes of luma and half as much again for colour, 460,800 in all.
 */
const waitForFrame = async () => {
  renderSpy.mockClear();
  await vi.waitFor(() =>
    expect(renderSpy).toHaveBeenCalledWith(640, 480, expect.objectContaining({ length: 460_800 })),
  );
};
const findPlayButton = () => screen.findByRole('button', { name: '播放' });
/**
 * The filter leaves out the `keep` heartbeats. Clearing the `fetch` mock restarts the list.
 */
const getSentRates = () =>
  vi
    .mocked(fetch)
    .mock.calls.map(([, init]) => String(init?.body))
    .filter(body => body.includes('"limit"'))
    .map(body => (JSON.parse(body) as { speed: number }).speed);

const frame = (...bytes: number[]) => [0xaa, 0x55, ...bytes, 0x55, 0xaa];
// The reader is created for 3 bytes a frame. Once a start marker is complete it counts bytes
// instead of searching, so markers inside a frame are plain data. In the joined stream the stray
// 0xaa is followed by the real 0xaa, which has to count as a new first marker byte.
test.each([
  ['two frames in one chunk', [[...frame(1, 2, 3), ...frame(4, 5, 6)]], ['1,2,3', '4,5,6']],
  ['one frame in many chunks', frame(1, 2, 3).map(byte => [byte]), ['1,2,3']],
  ['frame markers inside a frame', [frame(0xaa, 0x55, 0xaa)], ['170,85,170']],
  ['stray bytes before a frame', [[7, 0xaa, 7, 0x55, ...frame(1, 2, 3)]], ['1,2,3']],
  [
    'a stream joined in the middle of a frame',
    [[3, 0x55, 0xaa, ...frame(1, 2, 3), ...frame(4, 5, 6)]],
    ['1,2,3', '4,5,6'],
  ],
  ['a frame with a wrong end marker', [[0xaa, 0x55, 1, 2, 3, 0xaa, 0x55, ...frame(4, 5, 6)]], ['4,5,6']],
])('the frame reader finds the complete frames in a stream: %s', (_, chunks, expectedFrames) => {
  const frames: string[] = [];
  const read = createFrameReader(3, bytes => frames.push(bytes.join()));
  for (const chunk of chunks) read(Uint8Array.from(chunk));
  expect(frames).toEqual(expectedFrames);
});

test('the live view shows either camera and reconnects, and photos have to wait for its end', async () => {
  const user = startApp('vtl-recorder');
  await user.click(await findPlayButton());
  await waitForFrame();
  expect(screen.queryByRole('button', { name: '播放' })).toBeNull();
  await tap(user, '切换摄像头');
  await vi.waitFor(() => expect(getDashcam().liveCamera).toBe(1));
  await waitForFrame();
  // The lost connection is reopened without a delay, because the frames before it have reset the
  // retry pause to 0.
  closeHotspotVideo(getDashcam());
  await waitForFrame();
  await tap(user, '前置拍照');
  await answerDialogContaining('请关闭直播后5s进行拍照', 0);
  await user.click(screen.getByRole('button', { name: '停止直播' }));
  await tap(user, '后置拍照');
  await answerDialogContaining('请关闭直播5s后进行拍照', 0);
  // Just longer than the 5 seconds for which photos stay blocked after a stop; the attempt before
  // this wait has to be turned down.
  await waitSeconds(5.5);
  await tap(user, '后置拍照');
  await answerDialogContaining('后置拍照成功', 0);
  await tap(user, '我的相册');
  await waitForText('普通照片');
  await waitForText('5');
});

test('the play button returns when the dashcam refuses the live view or the user leaves', async () => {
  const user = startApp('vtl-recorder');
  getDashcam().answers = 'refuses';
  await user.click(await findPlayButton());
  await expectToast('设备忙，请稍后再试');
  getDashcam().answers = 'usual';
  const countCameraCommands = () =>
    vi.mocked(fetch).mock.calls.filter(([, init]) => String(init?.body).includes('"camera"')).length;
  await user.click(await findPlayButton());
  // The refused start sent the first command, so the second one proves that the new start has
  // reached the dashcam.
  await vi.waitFor(() => expect(countCameraCommands()).toBe(2));
  // Leaves between the command and the opening of the video port. The wait outlasts the port delay
  // of 1.5 seconds, so a start that wasn't cancelled would have drawn by then.
  await tap(user, '记录仪设置');
  await waitSeconds(4);
  expect(renderSpy).not.toHaveBeenCalled();
  closeWinsAbove('vtl-recorder');
  await findPlayButton();
});

test('a frozen live view shows "正在连接", and the play button if no picture follows', async () => {
  const { setInterval: tick } = globalThis;
  // Only the one-second interval that counts stalled seconds runs ten times as fast: 3 ticks take
  // 300 ms and 25 ticks 2.5 seconds. It has to be stubbed before the app starts, or the page would
  // already hold a normal interval.
  vi.stubGlobal('setInterval', (work: () => void, ms: number) => tick(work, ms === 1000 ? 100 : ms));
  const user = startApp('vtl-recorder');
  await user.click(await findPlayButton());
  await waitForFrame();
  getDashcam().answers = 'silent';
  await screen.findByRole('button', { name: '正在连接' });
  getDashcam().answers = 'usual';
  await waitForFrame();
  await vi.waitFor(() => expect(screen.queryByRole('button', { name: '正在连接' })).toBeNull());
  getDashcam().answers = 'silent';
  await answerDialogContaining('连接异常', 0);
  await findPlayButton();
});

test("the dashcam's transfer limit drops when the live view closes or goes to the background", async () => {
  startApp('vtl-recorder');
  await vi.waitFor(() => expect(getDashcam().dataRateLimit).toBe(204_800));
  vi.mocked(fetch).mockClear();
  getDashcam().answers = 'refuses';
  sendEvent('pause');
  // One attempt and three retries, since each is refused. The 6 seconds after it cover two more
  // retry pauses, in which no fifth may follow.
  await vi.waitFor(() => expect(getSentRates()).toEqual([200, 200, 200, 200]));
  await waitSeconds(6);
  expect(getSentRates()).toHaveLength(4);
  getDashcam().answers = 'usual';
  sendEvent('resume');
  await vi.waitFor(() => expect(getDashcam().dataRateLimit).toBe(204_800));
  // Removes every window above the first, which closes the live view for good instead of pausing
  // it.
  windows.splice(1);
  await vi.waitFor(() => expect(getDashcam().dataRateLimit).toBe(200));
  expect(store.get('is_inrecorder')).toBeUndefined();
});

test('the live view keeps its transfer limit when an album for a claim above it closes', async () => {
  startApp('vtl-recorder');
  await vi.waitFor(() => expect(getDashcam().dataRateLimit).toBe(204_800));
  // The album asks for the full rate too. Each open page has its own entry in the list of tokens
  // in use, so closing the album removes one and the live view's entry keeps the rate up.
  openInWin({
    name: 'vtl-album',
    page: 'vtl-album',
    title: '相册',
    data: { token: hubParam.bind_token, type: 2 },
  });
  await waitForText('紧急视频');
  closeWinsAbove('vtl-recorder');
  // Gives a wrongly sent lower limit time to arrive; checking at once would pass even then.
  await waitSeconds(1);
  await waitForRequests();
  expect([getDashcam().dataRateLimit, store.get('is_inrecorder')]).toEqual([204_800, '1']);
});
