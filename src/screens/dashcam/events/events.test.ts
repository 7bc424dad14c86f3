import { screen } from '@testing-library/vue';
import { beforeEach, expect, test, vi } from 'vitest';
import { pressBack } from '@/engine/back';
import { sendEvent } from '@/engine/events';
import { phone } from '@/engine/phone';
import { progress } from '@/engine/dialogs';
import { windows } from '@/engine/windows';
import { dashcams, events } from '../../../../standin/dashcams/world';
import { endStreams, streams } from '../../../../standin/dashcams/stream';
import { failNow } from '../../../../standin/failure';
import { answerTo, says, see, tap } from '../../../../tests/hand';
import { hurry } from '../../../../tests/hurry';
import { quiet } from '../../../../tests/pages';
import { startApp } from '../../../../tests/phone';
import { useSteps } from '../steps';
import { kinds } from './kinds';

/** The addresses of the streams that were played. */
const played: string[] = [];
vi.mock('mpegts.js', () => ({
  default: {
    isSupported: () => true, Events: {}, LoggingControl: { applyConfig() {} },
    createPlayer({ url }: { url: string }) {
      played.push(url);
      return { on() {}, attachMediaElement() {}, load() {}, play() {}, destroy() {} };
    },
  },
}));
beforeEach(() => {
  played.splice(0);
  hurry();
});
const cam = () => dashcams[0]!;
const playing = (count: number) => vi.waitFor(() => expect(played).toHaveLength(count));
/** What the cloud was told about watchers: the status and the stream. */
const watches = () => vi.mocked(fetch).mock.calls.filter(([url]) => String(url).endsWith('common/liveWatch')).map(([, sent]) => {
  const { status, stream_name } = JSON.parse(String(sent?.body)) as { status: number; stream_name: string };
  return [status, stream_name];
});

test('a fresh knock shows live, also from the other camera; when the next notice takes its place, the cloud hears once that nobody watches', async () => {
  const user = startApp('vtl-info-detail');
  await playing(1);
  await user.click(await screen.findByRole('button', { name: '切换摄像头' }));
  await playing(2);
  expect([cam().filming, progress.shown]).toEqual([1, false]);
  const last = streams.at(-1)!.stream_name;
  expect(played[1]).toContain(last);

  kinds.parking_collision.open({ request_id: 'event-1', eye_device_id: 'eye-1' });
  await playing(3);
  expect(watches().filter(([status]) => status === 2)).toEqual([[2, last]]);
  endStreams(cam());
  await answerTo('直播已结束', 0);
  await tap(user, '重新连接');
  await playing(4);
  pressBack();
  await vi.waitFor(() => expect(watches().filter(([status]) => status === 2)).toHaveLength(2));
  expect(windows.map(({ name }) => name)).toEqual(['root']);
});

test('a camera that can\'t be switched, or whose picture never comes, is told, and the page is free again', async () => {
  const user = startApp('vtl-info-detail');
  await playing(1);
  const change = async () => user.click(await screen.findByRole('button', { name: '切换摄像头' }));
  failNow({ kind: 'refused', path: 'Device/switchCamera' });
  await change();
  await says('切换摄像头失败');
  failNow();
  await vi.waitFor(() => expect(document.querySelector('.dialog-toast')).toBeNull());

  const { setTimeout: wait } = globalThis;
  vi.stubGlobal('setTimeout', (work: () => void, ms: number) => wait(work, ms === 30_000 ? 900 : ms));
  sendEvent('closemqtt');
  await change();
  expect(progress.title).toBe('摄像头切换中');
  await says('切换摄像头失败');
  expect(progress.shown).toBe(false);
});

test('who leaves while the stream is still being asked for ends it too', async () => {
  startApp('vtl-info-detail');
  await vi.waitFor(() => expect(vi.mocked(fetch).mock.calls.some(([url]) => String(url).endsWith('Device/requestLive'))).toBe(true));
  pressBack();
  await vi.waitFor(() => expect(watches()).toEqual([[2, expect.stringContaining(cam().uuid)]]));
  await vi.waitFor(() => expect(streams).toEqual([]));
});

test('an old knock has its clips and can\'t change the camera', async () => {
  const user = startApp('vtl-info-detail', { data: { request_id: 'event-4', eye_device_id: 'eye-1' } });
  await answerTo('当前直播已结束', 0);
  expect(screen.queryByText('车外视频')).toBeNull();
  sendEvent('carmeachange');
  await tap(user, '车内视频');
  await see('车内视频详情');
  await vi.waitFor(() => expect([...document.querySelectorAll('video')].at(-1)!.src).toMatch(/inside\.mp4\?signed=\d+$/));
  expect(cam().filming).toBe(0);
});

test('the list has every message once; knocks come first, and those of an unknown kind are left out', async () => {
  events[1]!.event_type = 'moved' as 'out_of_range';
  const user = startApp('vtl-vt-info-list');
  await vi.waitFor(() => expect(screen.getAllByText('点击查看')).toHaveLength(17));
  await see('14');
  const titles = screen.getAllByText(/^(停车看管|电子围栏)$/).map(({ textContent }) => textContent).slice(0, 9);
  expect(titles).toEqual([...Array<string>(6).fill('停车看管'), ...Array<string>(3).fill('电子围栏')]);
  await user.click(screen.getAllByText('车辆当前位置不在电子围栏范围！')[0]!);
  await see('超出电子围栏');
  await screen.findByText(/车辆超出围栏位置:四川省/);
});

test('a list that is read in steps misses nothing while rows leave it and new ones come', async () => {
  const rows = (from: number, to: number) => Array.from({ length: to - from }, (_, i) => ({ request_id: String(from + i) }));
  const cloud = rows(0, 25);
  const { next, leave } = useSteps(async offset => cloud.slice(offset, offset + 10));
  const listed = await next(1) ?? [];
  cloud.splice(3, 2);
  leave(['3', '4']);
  listed.push(...await next(2) ?? []);
  cloud.unshift(...rows(100, 112));
  for (let step = 3, more = await next(step); more?.length; more = await next(++step)) listed.push(...more);
  expect(listed).toEqual(rows(0, 25));
});

test('outside its fence the car is on the map at its latest place, also when the phone has none', async () => {
  phone.position = 'none';
  startApp('vtl-beyond-dzwl');
  sendEvent('report_location', { type: 'another', lon: 1, lat: 2 });
  sendEvent('report_location', { type: cam().uuid, lon: 104.09, lat: 30.59 });
  await quiet();
  expect(document.querySelectorAll('.map-marker')).toHaveLength(1);
  expect(document.querySelectorAll('.map-ground path')).toHaveLength(1);
  startApp('vtl-info-detail', { data: { request_id: 'event-6', eye_device_id: 'eye-1' } });
  await vi.waitFor(() => expect(document.querySelectorAll('.map-ground').length).toBeGreaterThan(0));
});
