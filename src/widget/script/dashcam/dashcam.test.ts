import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { dialog, progress } from '@/engine/dialogs';
import { listenTo, sendEvent } from '@/engine/events';
import { phone } from '@/engine/phone';
import { pullRuns } from '@/engine/pull';
import { store } from '@/engine/store';
import { windows } from '@/engine/windows';
import { closeBroker, publish } from '../../../../standin/dashcams/broker';
import { happenings } from '../../../../standin/dashcams/happenings';
import { bindRequests, dashcams as allDashcams } from '../../../../standin/dashcams/world';
import { failNow } from '../../../../standin/failure';
import { accounts, accountUser } from '../../../../standin/world';
import { startApp } from '../../../../tests/phone';
import { quiet } from '../../../../tests/pages';
import { dashcams } from '.';
import { _vtlj_Api } from './device';
import { isListening, keepMatch, listDashcams, mqttmessage } from './mqtt';

const [ETC, PLAIN, MERCHANTS, BOXED] = [0, 1, 2, 3];
const cam = (number: number) => allDashcams[number]!;
const heard: [string, unknown][] = [];
const names = ['report_location', 'live_start', 'live_close', 'sync_setting', 'refrsh_list', 'vtl-lastpark', 'device_bind_success', 'device_unbind_success', 'sim_change', 'changeSB', 'eyedatalist'];
let stops: (() => void)[] = [];
beforeEach(() => {
  heard.splice(0);
  stops = names.map(name => listenTo(name, (extra: unknown) => heard.push([name, extra])));
});
afterEach(() => stops.forEach(stop => stop()));
const hears = (name: string, extra: object) => vi.waitFor(() => expect(heard).toContainEqual([name, expect.objectContaining(extra)]));

test('an owner is connected at the start and hears of the own dashcams; a login elsewhere ends it all', async () => {
  startApp('offline');
  await vi.waitFor(() => expect(dashcams.list).toHaveLength(2));
  // The subscriptions need a moment once the line is up.
  await vi.waitFor(() => {
    happenings['熄火停车']!(cam(ETC));
    happenings['熄火停车']!(cam(MERCHANTS));
    expect(heard).toContainEqual(['vtl-lastpark', { id: '', type: 'acc', lon: 104.0712, lat: 30.5746, uuid: cam(ETC).uuid }]);
  }, { interval: 100 });
  happenings['停车被撞']!(cam(PLAIN));
  await hears('refrsh_list', { eye_device_id: cam(PLAIN).id });
  expect(heard.filter(([name, extra]) => name === 'vtl-lastpark' && (extra as { uuid: string }).uuid === cam(MERCHANTS).uuid)).toEqual([]);

  phone.online = false;
  heard.splice(0);
  happenings['停车被撞']!(cam(PLAIN));
  phone.online = true;
  await vi.waitFor(() => {
    happenings['熄火停车']!(cam(PLAIN));
    expect(heard).toContainEqual(['vtl-lastpark', expect.objectContaining({ uuid: cam(PLAIN).uuid })]);
  }, { interval: 100 });
  expect(heard.filter(([name]) => name === 'refrsh_list')).toEqual([]);

  await publish(store.get('client_id')!, { type: 'other_device_login', data: { msg: '已在其他手机登录' } });
  await vi.waitFor(() => expect(dialog.value?.text).toBe('已在其他手机登录'));
  await vi.waitFor(() => expect(dashcams.list).toBeUndefined());
  expect(windows).toHaveLength(1);
  heard.splice(0);
  happenings['熄火停车']!(cam(ETC));
  await new Promise(resolve => setTimeout(resolve, 100));
  expect(heard).toEqual([]);
});

test('a phone whose login the broker no longer takes connects with a fresh one, however long that is not to be had', async () => {
  const { setTimeout: wait } = globalThis;
  onTestFinished(() => { vi.stubGlobal('setTimeout', wait); });
  vi.stubGlobal('setTimeout', (work: () => void, ms = 0) => wait(work, ms / 20));
  startApp('offline');
  await vi.waitFor(() => expect(isListening()).toBe(true));
  accountUser('owner').tel = '13900000009';
  store.set('userTel', '13900000009');
  failNow({ kind: 'silent', path: 'user/mqttClient', times: 2 });
  vi.spyOn(console, 'error').mockImplementation(() => {});
  // The line drops, and nothing tells the phone to ask for its dashcams again.
  await closeBroker();
  await vi.waitFor(() => expect(isListening()).toBe(false));
  await vi.waitFor(() => expect(isListening()).toBe(true));
  await vi.waitFor(() => {
    happenings['停车被撞']!(cam(PLAIN));
    expect(heard).toContainEqual(['refrsh_list', { eye_device_id: cam(PLAIN).id }]);
  }, { interval: 100 });
});

test('a live picture slows down while the app rests, and only then', async () => {
  startApp('offline');
  await vi.waitFor(() => expect(dashcams.list).toHaveLength(2));
  const changes: unknown[] = [];
  const ends = ['close_kd', 'open_kd'].map(name => listenTo(name, extra => changes.push([name, extra])));
  sendEvent('pause');
  store.set('is_inrecorder', '1');
  sendEvent('pause');
  sendEvent('resume');
  expect(changes).toEqual([['close_kd', { type: 2 }], ['open_kd', {}]]);
  ends.forEach(end => end());
});

test('who has no dashcam is not connected until a page needs it, and the hotspot is left alone', async () => {
  startApp('offline', { as: 'newcomer' });
  await vi.waitFor(() => expect(dashcams.list).toEqual([]));
  sendEvent('actinfo');
  await quiet();
  expect(heard).toEqual([]);
  expect(vi.mocked(fetch).mock.calls.filter(([url]) => String(url).includes('/hotspot/'))).toEqual([]);
});

test('only the dashcam whose hotspot the phone is on gets commands, and the check disturbs no page', async () => {
  startApp('offline');
  await vi.waitFor(() => expect(dashcams.list).toHaveLength(2));
  let pulls = true;
  pullRuns(() => { pulls = false; });
  progress.shown = true;
  phone.wifi = cam(PLAIN).wifi;
  await vi.waitFor(() => expect(store.get('imeitoken')).toBe(cam(PLAIN).bound!.token));
  await hears('changeSB', { imei: cam(PLAIN).imei });
  expect(dashcams.connected).toBe(cam(PLAIN).imei);
  expect([pulls, progress.shown]).toEqual([true, true]);
  progress.shown = false;

  expect(await _vtlj_Api('', { act: 'opvolume', token: cam(PLAIN).bound!.token, volume: 3 })).toMatchObject({ error_code: 0 });
  expect(cam(PLAIN).recorder.volume).toBe(3);
  const called = vi.fn();
  await _vtlj_Api(called, { act: 'opvolume', token: cam(ETC).bound!.token, volume: 3 });
  expect(called).toHaveBeenCalledExactlyOnceWith({ error_code: 400, error_msg: '请连接设备wifi' });

  phone.wifi = cam(MERCHANTS).wifi;
  await vi.waitFor(() => expect([dashcams.connected, store.get('imeitoken')]).toEqual(['', '']));
  phone.wifi = cam(PLAIN).wifi;
  await vi.waitFor(() => expect(store.get('imeitoken')).toBe(cam(PLAIN).bound!.token));
  phone.wifi = '';
  sendEvent('actinfo');
  await vi.waitFor(() => expect([dashcams.connected, store.get('imeitoken')]).toEqual(['', '']));
});

test.each([
  ['usual', 'stranger', -1],
  ['refuses', 'own', 400],
  ['silent', 'own', undefined],
] as const)('a dashcam that answers "%s" to the %s token: %s', async (answers, whose, error_code) => {
  Object.assign(cam(PLAIN), { answers });
  phone.wifi = cam(PLAIN).wifi;
  const token = whose === 'own' ? cam(PLAIN).bound!.token : 'foreign';
  store.set('imeitoken', token);
  expect((await _vtlj_Api('', { act: 'opaudio', token, op: 0 })).error_code).toBe(error_code);
  expect(cam(PLAIN).recorder.audio).toBe(1);
});

test('a new dashcam takes the token of the bind request, and the cloud tells the phone that waits for it', async () => {
  startApp('offline');
  await vi.waitFor(() => expect(dashcams.list).toHaveLength(2));
  await vi.waitFor(() => expect(store.get('client_id')).toBeTruthy());
  sendEvent('bindaddcar', { car_id: '3', car_num: '川B5K718', car_pro_sub: '320' });
  bindRequests.push({ token: 'request-1', user: accounts.owner, car: '3', expires: Date.now() / 1000 + 60 });
  sendEvent('mqttmesstype', { type: '1', bind_token: 'request-1' });
  await new Promise(resolve => setTimeout(resolve, 2200));
  phone.wifi = cam(BOXED).wifi;
  expect(await _vtlj_Api('', { act: 'bind', token: 'request-1', account: '14402611004', car_id: '3', expire: 0 })).toMatchObject({ error_code: 0 });
  await hears('device_bind_success', {});
  sendEvent('loadvtl');
  await vi.waitFor(() => expect(dashcams.list).toHaveLength(3));
  expect(dashcams.car).toBeUndefined();
});

const live = { app_name: 'app', stream_name: 'stream' };
test.each([
  ['device/u1/location', { type: 'x', long: 104, lat: 30, speed: 5 }, ['report_location', { type: 'u1', long: 104, lon: 104, lat: 30, speed: 5 }]],
  ['device/u2/location', { long: 104, lat: 30 }],
  ['device/u1/live', { type: 'live_start', data: live }, ['live_start', { ...live, status: 1, protocol: 'flv' }]],
  ['device/u1/live', { type: 'live_end', data: live }, ['live_close', { type: 1 }]],
  ['device/u1/live', { type: 'live_start', data: { ...live, stream_name: 'another' } }],
  ['device/u1/setting', { type: 's', data: { wifi_status: 2 } }, ['sync_setting', { type: 's', uuid: 'u1', data: { wifi_status: 2 } }]],
  ['device/u1/status', { type: 'acc_on', data: { long: 1, lat: 2 } }],
  ['public', { type: 'device_bind_success', data: { request_token: 'second' } }, ['device_bind_success', {}]],
  ['public', { type: 'device_bind_success', data: { request_token: 'first' } }],
  ['public', { type: 'device_unbind_success', data: { bind_token: 'mine' } }, ['device_unbind_success', {}]],
  ['public', { type: 'sim_card_change_success', data: {} }],
  ['nonsense', {}],
] as const)('%s %j', (topic, message, ...events) => {
  for (const value of [{ type: '1', bind_token: 'first' }, { type: 1, bind_token: 'second' }, { type: '2', token: 'mine' }, { type: 4, ...live }]) keepMatch(value);
  listDashcams(['u1']);
  mqttmessage(topic, message, 'phone');
  expect(heard).toEqual(events);
});
