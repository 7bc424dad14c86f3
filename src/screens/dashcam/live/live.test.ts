import { screen } from '@testing-library/vue';
import { beforeEach, expect, test, vi } from 'vitest';
import { sendEvent } from '@/engine/events';
import { store } from '@/engine/store';
import { closeToWin, windows } from '@/engine/windows';
import { answerTo, says, see, tap } from '../../../../tests/hand';
import { hurry, seconds } from '../../../../tests/hurry';
import { startApp } from '../../../../tests/phone';
import { hangUp } from '../../../../standin/dashcams/live';
import { dashcams } from '../../../../standin/dashcams/world';
import { frameReader } from './frames';
import { WebglScreen } from './screen';

hurry();

const cam = () => dashcams[0]!;
let drawn: ReturnType<typeof vi.spyOn>;
beforeEach(() => {
  store.set('limit_speed', 200);
  drawn = vi.spyOn(WebglScreen.prototype, 'renderImg').mockImplementation(() => {});
});
const comes = async () => {
  drawn.mockClear();
  await vi.waitFor(() => expect(drawn).toHaveBeenCalledWith(640, 480, expect.objectContaining({ length: 460_800 })));
};
const play = () => screen.findByRole('button', { name: '播放' });
const limits = () => vi.mocked(fetch).mock.calls.map(([, init]) => String(init?.body)).filter(body => body.includes('"limit"')).map(body => (JSON.parse(body) as { speed: number }).speed);

const frame = (...bytes: number[]) => [0xaa, 0x55, ...bytes, 0x55, 0xaa];
test.each([
  ['two in one report', [[...frame(1, 2, 3), ...frame(4, 5, 6)]], ['1,2,3', '4,5,6']],
  ['one in many reports', frame(1, 2, 3).map(byte => [byte]), ['1,2,3']],
  ['marks inside of a frame', [frame(0xaa, 0x55, 0xaa)], ['170,85,170']],
  ['stray bytes before it', [[7, 0xaa, 7, 0x55, ...frame(1, 2, 3)]], ['1,2,3']],
  ['a line that is joined in the middle', [[3, 0x55, 0xaa, ...frame(1, 2, 3), ...frame(4, 5, 6)]], ['1,2,3', '4,5,6']],
  ['a wrong end', [[0xaa, 0x55, 1, 2, 3, 0xaa, 0x55, ...frame(4, 5, 6)]], ['4,5,6']],
])('frames are cut out of the line: %s', (_, reports, whole) => {
  const frames: string[] = [];
  const read = frameReader(3, bytes => frames.push(bytes.join()));
  for (const report of reports) read(Uint8Array.from(report));
  expect(frames).toEqual(whole);
});

test('the picture comes from either camera, comes back when the line drops, and photos wait for its end', async () => {
  const user = startApp('vtl-recorder');
  await user.click(await play());
  await comes();
  expect(screen.queryByRole('button', { name: '播放' })).toBeNull();
  await tap(user, '切换摄像头');
  await vi.waitFor(() => expect(cam().filming).toBe(1));
  await comes();
  hangUp(cam());
  await comes();
  await tap(user, '前置拍照');
  await answerTo('请关闭直播后5s进行拍照', 0);
  await user.click(screen.getByRole('button', { name: '停止直播' }));
  await tap(user, '后置拍照');
  await answerTo('请关闭直播5s后进行拍照', 0);
  await seconds(5.5);
  await tap(user, '后置拍照');
  await answerTo('后置拍照成功', 0);
  await tap(user, '我的相册');
  await see('普通照片');
  await see('5');
});

test('a start that the dashcam refuses leads back to the play icon, and one that was left opens no line', async () => {
  const user = startApp('vtl-recorder');
  cam().answers = 'refuses';
  await user.click(await play());
  await says('设备忙，请稍后再试');
  cam().answers = 'usual';
  const camera = () => vi.mocked(fetch).mock.calls.filter(([, init]) => String(init?.body).includes('"camera"')).length;
  await user.click(await play());
  await vi.waitFor(() => expect(camera()).toBe(2));
  await tap(user, '记录仪设置');
  await seconds(4);
  expect(drawn).not.toHaveBeenCalled();
  closeToWin('vtl-recorder');
  await play();
});

test('a picture that stands still gives way to the wait, and to the play icon when none comes any more', async () => {
  const { setInterval: tick } = globalThis;
  vi.stubGlobal('setInterval', (work: () => void, ms: number) => tick(work, ms === 1000 ? 100 : ms));
  const user = startApp('vtl-recorder');
  await user.click(await play());
  await comes();
  cam().answers = 'silent';
  await screen.findByRole('button', { name: '正在连接' });
  cam().answers = 'usual';
  await comes();
  await vi.waitFor(() => expect(screen.queryByRole('button', { name: '正在连接' })).toBeNull());
  cam().answers = 'silent';
  await answerTo('连接异常', 0);
  await play();
});

test('the transfer limit falls in the background and when the page goes; a refused one is asked for again, but not for ever', async () => {
  startApp('vtl-recorder');
  await vi.waitFor(() => expect(cam().limit).toBe(204_800));
  vi.mocked(fetch).mockClear();
  cam().answers = 'refuses';
  sendEvent('pause');
  await vi.waitFor(() => expect(limits()).toEqual([200, 200, 200, 200]));
  await seconds(6);
  expect(limits()).toHaveLength(4);
  cam().answers = 'usual';
  sendEvent('resume');
  await vi.waitFor(() => expect(cam().limit).toBe(204_800));
  windows.splice(1);
  await vi.waitFor(() => expect(cam().limit).toBe(200));
  expect(store.get('is_inrecorder')).toBeUndefined();
});
