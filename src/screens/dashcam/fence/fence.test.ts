import { screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { sendEvent } from '@/engine/events';
import { phone } from '@/engine/phone';
import { happenings } from '../../../../standin/dashcams/happenings';
import { tracks } from '../../../../standin/dashcams/tracks';
import { dashcams, events } from '../../../../standin/dashcams/world';
import { failNow } from '../../../../standin/failure';
import { answerTo, says } from '../../../../tests/hand';
import { quiet } from '../../../../tests/pages';
import { startApp } from '../../../../tests/phone';

const [ETC, PLAIN] = [0, 1];
const cam = (place: number) => dashcams[place]!;
const fenceIn = ({ setting: { electric_fence_status, electric_fence_long, electric_fence_lat, electric_fence_radius } }: typeof dashcams[number]) =>
  [electric_fence_status, electric_fence_long, electric_fence_lat, electric_fence_radius];
const toggle = () => screen.findByRole('switch', { name: '电子围栏' });
const isOn = async () => (await toggle()).getAttribute('aria-checked') === 'true';
const circles = () => document.querySelectorAll('.map-ground path').length;
const field = () => screen.getByPlaceholderText(/请输入围栏范围/);
const [lon, lat] = [104.2, 30.7];

test('a fence is moved to the middle of the map; a refused one goes back, and one switched off at the dashcam shows so', async () => {
  const user = startApp('vtl-electronic-fence-set');
  await screen.findByText('电子围栏600米');
  expect(await isOn()).toBe(true);
  const confirm = async () => user.click(await screen.findByRole('button', { name: '确定' }));
  await confirm();
  await answerTo('请输入电子围栏范围', 0);
  await user.type(field(), '99');
  await confirm();
  await says('电子围栏范围最低100米');
  await user.clear(field());
  await user.type(field(), '100');
  sendEvent('Mapdingwei', { lon, lat });
  failNow({ kind: 'refused' });
  await confirm();
  await answerTo('服务器繁忙', 0);
  await screen.findByText('电子围栏600米');
  failNow();
  await confirm();
  await answerTo('设置成功', 0);
  expect(fenceIn(cam(ETC))).toEqual([1, lon, lat, 100]);
  await screen.findByText('电子围栏100米');

  sendEvent('sync_setting', { uuid: cam(PLAIN).uuid, data: { ...cam(ETC).setting, electric_fence_status: 2 } });
  expect(await isOn()).toBe(true);
  // The cloud may still have to report the change before.
  cam(ETC).setting.electric_fence_status = 2;
  sendEvent('sync_setting', { uuid: cam(ETC).uuid, data: cam(ETC).setting });
  await vi.waitFor(async () => expect(await isOn()).toBe(false));
  await confirm();
  await answerTo('请开启电子围栏', 0);
  // Told by itself, a switch says nothing of the place.
  sendEvent('sync_setting', { uuid: cam(ETC).uuid, data: { electric_fence_status: 2 } });
  sendEvent('Mapdingwei', { lon: 104.3, lat: 30.8 });
  await user.click(await toggle());
  await answerTo('设置成功', 0);
  expect(fenceIn(cam(ETC))).toEqual([1, lon, lat, 100]);
});

test('the first fence stands around the middle of the map, also when nobody knows where the phone is', async () => {
  phone.position = 'none';
  const user = startApp('vtl-electronic-fence-set', { data: { eye_device_id: 'eye-2', uuid: 'VT26110002' } });
  await toggle();
  await quiet();
  expect(circles()).toBe(0);
  sendEvent('Mapdingwei', { lon, lat });
  failNow({ kind: 'refused' });
  await user.click(await toggle());
  await answerTo('服务器繁忙', 0);
  expect([await isOn(), circles()]).toEqual([false, 0]);
  // The cloud does it, but its answer is lost.
  vi.spyOn(console, 'error').mockImplementation(() => {});
  failNow({ kind: 'lost', path: 'Device/setting', times: 1 });
  await user.click(await toggle());
  await answerTo('设置成功', 0);
  expect([await isOn(), circles()]).toEqual([true, 1]);
  expect(fenceIn(cam(PLAIN))).toEqual([1, lon, lat, 500]);
});

test('a fence that the cloud hasn\'t told yet isn\'t overwritten', async () => {
  failNow({ kind: 'silent', path: 'Device/setting' });
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const user = startApp('vtl-electronic-fence-set');
  await toggle();
  await quiet();
  failNow();
  await user.click(await toggle());
  await says('操作太快请重试');
  await screen.findByText('电子围栏600米');
  expect(fenceIn(cam(ETC))[3]).toBe(600);
});

test('a drive out of the fence raises the alert once, with a notice, and becomes a track', async () => {
  vi.useFakeTimers();
  try {
    const before = events.length;
    const told = happenings['行驶一段']!(cam(ETC));
    await vi.advanceTimersByTimeAsync(11_000);
    expect(await told).toMatchObject({ content: '您的爱车驶出了电子围栏', extra: { type: 'out_of_range', data: { eye_device_id: 'eye-1' } } });
    expect(events).toHaveLength(before + 1);
    expect(tracks[0]).toMatchObject({ eye_device_id: 'eye-1', end_lat: cam(ETC).place.lat });
  } finally { vi.useRealTimers(); }
});
