import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { dialog, progress } from '@/engine/dialogs';
import { subscribeTo, sendEvent } from '@/engine/events';
import { phone } from '@/engine/phone';
import { store } from '@/engine/store';
import { windows } from '@/engine/windows';
import { breakConnectionsSilently, closeBroker, publish } from '../../../../standin/dashcams/broker';
import { bindRequests, dashcams as allDashcams } from '../../../../standin/dashcams/devices';
import { simulatedEvents } from '../../../../standin/dashcams/simulated-events';
import { setServerFailure } from '../../../../standin/failure';
import { demoGuids, getDemoUser, update } from '../../../../standin/world';
import { waitForRequests } from '../../../../tests/actions';
import { getRequests } from '../../../../tests/requests';
import { startApp } from '../../../../tests/start-app';
import { dashcams } from '.';
import { _vtlj_Api } from './hotspot';
import { isListeningToDashcams, setExpectedMessage, setDashcamUuids, handleMqttMessage } from './mqtt';

const [ETC, PLAIN, MERCHANTS, BOXED] = [0, 1, 2, 3];
const getDashcam = (number: number) => allDashcams[number]!;
const heard: [string, unknown][] = [];
const names = [
  'report_location',
  'live_start',
  'live_close',
  'sync_setting',
  'refrsh_list',
  'vtl-lastpark',
  'device_bind_success',
  'device_unbind_success',
  'sim_change',
  'changeSB',
  'eyedatalist',
];
let unsubscribers: (() => void)[] = [];
beforeEach(() => {
  heard.splice(0);
  unsubscribers = names.map(name => subscribeTo(name, (extra: unknown) => heard.push([name, extra])));
});
afterEach(() => unsubscribers.forEach(stop => stop()));
const expectEvent = (name: string, extra: object) =>
  vi.waitFor(() => expect(heard).toContainEqual([name, expect.objectContaining(extra)]));

test('an owner gets the events of their own dashcams only, until a login on another phone', async () => {
  startApp('offline');
  await vi.waitFor(() => expect(dashcams.list).toHaveLength(2));
  // Subscribing takes a moment after connecting.
  await vi.waitFor(
    () => {
      simulatedEvents['熄火停车']!(getDashcam(ETC));
      simulatedEvents['熄火停车']!(getDashcam(MERCHANTS));
      expect(heard).toContainEqual([
        'vtl-lastpark',
        { id: '', type: 'acc', lon: 104.0712, lat: 30.5746, uuid: getDashcam(ETC).uuid },
      ]);
    },
    { interval: 100 },
  );
  simulatedEvents['停车被撞']!(getDashcam(PLAIN));
  await expectEvent('refrsh_list', { eye_device_id: getDashcam(PLAIN).id });
  expect(
    heard.filter(
      ([name, extra]) => name === 'vtl-lastpark' && (extra as { uuid: string }).uuid === getDashcam(MERCHANTS).uuid,
    ),
  ).toEqual([]);

  phone.online = false;
  heard.splice(0);
  simulatedEvents['停车被撞']!(getDashcam(PLAIN));
  phone.online = true;
  await vi.waitFor(
    () => {
      simulatedEvents['熄火停车']!(getDashcam(PLAIN));
      expect(heard).toContainEqual(['vtl-lastpark', expect.objectContaining({ uuid: getDashcam(PLAIN).uuid })]);
    },
    { interval: 100 },
  );
  expect(heard.filter(([name]) => name === 'refrsh_list')).toEqual([]);

  await publish(store.get('client_id')!, { type: 'other_device_login', data: { msg: '已在其他手机登录' } });
  await vi.waitFor(() => expect(dialog.value?.text).toBe('已在其他手机登录'));
  await vi.waitFor(() => expect(dashcams.list).toBeUndefined());
  expect(windows).toHaveLength(1);
  heard.splice(0);
  simulatedEvents['熄火停车']!(getDashcam(ETC));
  await new Promise(resolve => setTimeout(resolve, 100));
  expect(heard).toEqual([]);
});

test('a phone that the MQTT broker refuses retries until it has new credentials', async () => {
  const { setTimeout: wait } = globalThis;
  onTestFinished(() => {
    vi.stubGlobal('setTimeout', wait);
  });
  vi.stubGlobal('setTimeout', (work: () => void, ms = 0) => wait(work, ms / 20));
  startApp('offline');
  await vi.waitFor(() => expect(isListeningToDashcams()).toBe(true));
  getDemoUser('owner').tel = '13900000009';
  store.set('userTel', '13900000009');
  setServerFailure({ kind: 'silent', path: 'user/mqttClient', times: 2 });
  // Only the connection drops; no event makes the phone reload its dashcams.
  await closeBroker();
  await vi.waitFor(() => expect(isListeningToDashcams()).toBe(false));
  await vi.waitFor(() => expect(isListeningToDashcams()).toBe(true));
  await vi.waitFor(
    () => {
      simulatedEvents['停车被撞']!(getDashcam(PLAIN));
      expect(heard).toContainEqual(['refrsh_list', { eye_device_id: getDashcam(PLAIN).id }]);
    },
    { interval: 100 },
  );
});

test('a phone gets messages at once after a sleep, although its old connection to the broker is dead', async () => {
  startApp('offline');
  await vi.waitFor(() => expect(isListeningToDashcams()).toBe(true));
  breakConnectionsSilently();
  sendEvent('pause');
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 31_000 });
  sendEvent('resume');
  await vi.waitFor(
    () => {
      simulatedEvents['停车被撞']!(getDashcam(PLAIN));
      expect(heard).toContainEqual(['refrsh_list', { eye_device_id: getDashcam(PLAIN).id }]);
    },
    { interval: 100, timeout: 3000 },
  );
});

test('pausing and resuming the app sends the events for the data rate, but only while a page needs the full one', async () => {
  startApp('offline');
  await vi.waitFor(() => expect(dashcams.list).toHaveLength(2));
  const changes: unknown[] = [];
  const ends = ['close_kd', 'open_kd'].map(name => subscribeTo(name, extra => changes.push([name, extra])));
  sendEvent('pause');
  store.set('is_inrecorder', '1');
  sendEvent('pause');
  sendEvent('resume');
  expect(changes).toEqual([
    ['close_kd', { type: 2 }],
    ['open_kd', {}],
  ]);
  ends.forEach(end => end());
});

test('a user without a dashcam causes no requests to a hotspot', async () => {
  startApp('offline', { as: 'newcomer' });
  await vi.waitFor(() => expect(dashcams.list).toEqual([]));
  sendEvent('actinfo');
  await waitForRequests();
  expect(heard).toEqual([]);
  expect(getRequests('/hotspot/')).toEqual([]);
});

test('commands go only to the dashcam whose hotspot the phone is on', async () => {
  startApp('offline');
  await vi.waitFor(() => expect(dashcams.list).toHaveLength(2));
  progress.shown = true;
  phone.wifi = getDashcam(PLAIN).wifi;
  await vi.waitFor(() => expect(store.get('imeitoken')).toBe(getDashcam(PLAIN).binding!.token));
  await expectEvent('changeSB', { imei: getDashcam(PLAIN).imei });
  expect(dashcams.connectedImei).toBe(getDashcam(PLAIN).imei);
  expect(progress.shown).toBe(true);
  progress.shown = false;

  expect(await _vtlj_Api({ act: 'opvolume', token: getDashcam(PLAIN).binding!.token, volume: 3 })).toMatchObject({
    error_code: 0,
  });
  expect(getDashcam(PLAIN).recorderSettings.volume).toBe(3);
  expect(await _vtlj_Api({ act: 'opvolume', token: getDashcam(ETC).binding!.token, volume: 3 })).toEqual({
    error_code: 400,
    error_msg: '请连接设备wifi',
  });

  phone.wifi = getDashcam(MERCHANTS).wifi;
  await vi.waitFor(() => expect([dashcams.connectedImei, store.get('imeitoken')]).toEqual(['', '']));
  phone.wifi = getDashcam(PLAIN).wifi;
  await vi.waitFor(() => expect(store.get('imeitoken')).toBe(getDashcam(PLAIN).binding!.token));
  phone.wifi = '';
  sendEvent('actinfo');
  await vi.waitFor(() => expect([dashcams.connectedImei, store.get('imeitoken')]).toEqual(['', '']));
});

test.each([
  ['usual', 'wrong', -1],
  ['refuses', 'own', 400],
  ['silent', 'own', undefined],
] as const)(
  'dashcam answers "%s": a command with the %s token fails with error code %s',
  async (answers, whose, error_code) => {
    update(getDashcam(PLAIN), { answers });
    phone.wifi = getDashcam(PLAIN).wifi;
    const token = whose === 'own' ? getDashcam(PLAIN).binding!.token : 'foreign';
    store.set('imeitoken', token);
    expect((await _vtlj_Api({ act: 'opaudio', token, op: 0 })).error_code).toBe(error_code);
    expect(getDashcam(PLAIN).recorderSettings.audio).toBe(1);
  },
);

test('a new dashcam is bound with the token of the request, and the phone is notified', async () => {
  startApp('offline');
  await vi.waitFor(() => expect(dashcams.list).toHaveLength(2));
  await vi.waitFor(() => expect(store.get('client_id')).toBeTruthy());
  sendEvent('bindaddcar', { car_id: '3', car_num: '川B5K718', car_pro_sub: '320' });
  bindRequests.push({ token: 'request-1', user: demoGuids.owner, car: '3', expires: Date.now() / 1000 + 60 });
  sendEvent('mqttmesstype', { type: '1', bind_token: 'request-1' });
  await new Promise(resolve => setTimeout(resolve, 2200));
  phone.wifi = getDashcam(BOXED).wifi;
  expect(
    await _vtlj_Api({ act: 'bind', token: 'request-1', account: '14402611004', car_id: '3', expire: 0 }),
  ).toMatchObject({ error_code: 0 });
  await expectEvent('device_bind_success', {});
  sendEvent('loadvtl');
  await vi.waitFor(() => expect(dashcams.list).toHaveLength(3));
  expect(dashcams.carToBind).toBeUndefined();
});

const live = { app_name: 'app', stream_name: 'stream' };
test.each([
  [
    'device/u1/location',
    { type: 'x', long: 104, lat: 30, speed: 5 },
    ['report_location', { type: 'u1', long: 104, lon: 104, lat: 30, speed: 5 }],
  ],
  ['device/u2/location', { long: 104, lat: 30 }],
  ['device/u1/live', { type: 'live_start', data: live }, ['live_start', { ...live, status: 1, protocol: 'flv' }]],
  ['device/u1/live', { type: 'live_end', data: live }, ['live_close', { type: 1 }]],
  ['device/u1/live', { type: 'live_start', data: { ...live, stream_name: 'another' } }],
  [
    'device/u1/setting',
    { type: 's', data: { wifi_status: 2 } },
    ['sync_setting', { type: 's', uuid: 'u1', data: { wifi_status: 2 } }],
  ],
  ['device/u1/status', { type: 'acc_on', data: { long: 1, lat: 2 } }],
  ['public', { type: 'device_bind_success', data: { request_token: 'second' } }, ['device_bind_success', {}]],
  ['public', { type: 'device_bind_success', data: { request_token: 'first' } }],
  ['public', { type: 'device_unbind_success', data: { bind_token: 'mine' } }, ['device_unbind_success', {}]],
  ['public', { type: 'sim_card_change_success', data: {} }],
  ['nonsense', {}],
] as const)('an MQTT message on %s raises the expected events only: %j', (topic, message, ...events) => {
  for (const value of [
    { type: '1', bind_token: 'first' },
    { type: 1, bind_token: 'second' },
    { type: '2', token: 'mine' },
    { type: 4, ...live },
  ])
    setExpectedMessage(value);
  setDashcamUuids(['u1']);
  handleMqttMessage(topic, message, 'phone');
  expect(heard).toEqual(events);
});
