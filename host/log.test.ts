import { inspect } from 'node:util';
import { Hono } from 'hono';
import { beforeEach, expect, test, vi } from 'vitest';
import { REQUEST_ID_HEADER } from '../src/engine/host-headers';
import { createFailureLogger, logError } from './log';
import { services } from './services';

const HOUR_MS = 3_600_000;
let now = Date.now();
beforeEach(() => {
  vi.spyOn(process.stderr, 'write').mockReturnValue(true);
  // What an earlier test has logged counts for a minute.
  vi.useFakeTimers({ toFake: ['Date'], now: (now += HOUR_MS) });
});
const readLog = () =>
  vi.mocked(process.stderr.write).mock.calls.map(([line]) => String(line).replace(/^\S+ /, '').trim());

const APP_HEADERS = { [REQUEST_ID_HEADER]: '1' };
/** Requests the paths one after the other from the service `name`, which answers each with `reply()`. */
async function request(name: string, paths: string[], reply: () => Response, headers: HeadersInit = APP_HEADERS) {
  const { urlSetting, findFailure } = services[name]!;
  const host = new Hono().use(createFailureLogger(urlSetting, findFailure)).all('*', reply);
  for (const path of paths) await host.request(path, { headers });
}

test('each refusal of a server is logged once a minute, without the user', async () => {
  const paths = ['/user/razo51/Car/list/phone/13800000001', '/user/razo51/My/mySet?phone=13800000001'];
  for (const status of [404, 404, 500, 401, 429]) await request('user', paths, () => new Response('', { status }));
  expect(readLog()).toEqual([404, 500, 429].map(status => `USER_SERVICE: status ${status} for /user/razo51/Car/list`));
});

test('a stranger fills the log with nothing', async () => {
  await request('user', ['/user/razo51/wp-login'], () => new Response('', { status: 404 }), {});
  expect(readLog()).toEqual([]);
});

test('a server that takes longer than the app waits is logged with the time', async () => {
  await request('user', ['/user/razo51/Car/list'], () => {
    vi.setSystemTime((now += 50_000));
    return Response.json({});
  });
  expect(readLog()).toEqual(['USER_SERVICE: 50 s for /user/razo51/Car/list']);
});

const KEY = '0a1b2c3d4e5f60718293a4b5c6d7e8f9';
test.each([
  ['map', { status: '0', info: `INVALID_USER_KEY ${KEY}` }, ['MAP_SERVICE: INVALID_USER_KEY … for /map/v3']],
  ['map', { status: '1', info: 'OK' }, []],
  ['wechat', { errcode: 40125, errmsg: 'invalid appsecret' }, ['WECHAT_SERVICE: invalid appsecret for /wechat/v3']],
  ['wechat', { openid: 'own' }, []],
  ['fuel', { code: '403', msg: '13800000001 余额不足' }, ['FUEL_SERVICE: … 余额不足 for /fuel/v3']],
  ['fuel', { code: '200', result: [] }, []],
])('the reason for which the service %s fails is logged, without keys and numbers: %o', async (name, reply, lines) => {
  await request(name, [`/${name}/v3`, `/${name}/v3`], () => Response.json(reply));
  expect(readLog()).toEqual(lines);
});

test('an unexpected error is logged with the time, but neither with the file that a user uploads nor with his request', () => {
  const log = vi.spyOn(console, 'error').mockReturnValue();
  logError('/storage/card/user-owner.jpg', Object.assign(new Error('broken'), { input: 'token-owner' }));
  expect(log.mock.calls.map(words => inspect(words))).toEqual([
    expect.stringMatching(/^\[\s+'\d{4}-\d\d-\d\dT\S+',\s+'\/storage\/card',\s+Error: broken\n(?![^]*owner)/),
  ]);
  log.mockClear();
});

test('an error at the same place is logged once a minute, whatever a stranger writes into its message', () => {
  const log = vi.spyOn(console, 'error').mockReturnValue();
  const fail = (text: string) => logError('/user/a', new Error(text));
  for (let i = 0; i < 40; i++) fail(`${i}\n    at forged${i} (forged.ts:1:1)`);
  logError('/user/a', new Error('elsewhere'));
  expect(log).toHaveBeenCalledTimes(2);
  vi.setSystemTime((now += 60_000));
  fail('still');
  expect(log).toHaveBeenCalledTimes(3);
  log.mockClear();
});

test('a stranger adds no lines of his own to the log', async () => {
  await request('user', ['/user/razo51/a%0A2026 b'], () => new Response('', { status: 500 }));
  expect(readLog()).toEqual(['USER_SERVICE: status 500 for /user/razo51/a…2026 b']);
});
