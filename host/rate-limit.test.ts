import { Hono } from 'hono';
import { afterEach, expect, test, vi } from 'vitest';
import { getClientIp, limitRate } from './rate-limit';

afterEach(() => {
  vi.unstubAllEnvs();
  vi.useRealTimers();
});

const TEN_MINUTES_MS = 600_000;
/** Each test counts its requests in ten minutes of its own. */
let windowStart = 0;

const FORGED_IP = '9.9.9.9';
const PHONE_IP = '1.2.3.4';
const PROXY_IP = '5.6.7.8';
test.each([
  ['a phone without a proxy', undefined, `::ffff:${PHONE_IP}`, FORGED_IP],
  ['a phone behind a proxy on this machine', undefined, '127.0.0.1', `${FORGED_IP}, ${PHONE_IP}`],
  [
    'a phone behind two proxies in the network of the host',
    undefined,
    '10.0.0.2',
    `${FORGED_IP}, ${PHONE_IP}, 172.17.0.3`,
  ],
  [
    "a phone behind a proxy in a provider's network",
    undefined,
    '100.64.0.9',
    `${FORGED_IP}, ${PHONE_IP}, 100.127.255.1`,
  ],
  ['a phone behind a local proxy and a remote one', '2', '127.0.0.1', `${FORGED_IP}, ${PHONE_IP}, ${PROXY_IP}`],
  ['a phone that bypasses both proxies', '2', PHONE_IP, ''],
])('the host finds the real IP address of %s', async (_, proxies, remoteAddress, forwardedFor) => {
  vi.stubEnv('PROXIES', proxies);
  const host = new Hono().get('*', c => c.text(getClientIp(c)));
  expect(
    await (
      await host.request(
        '/',
        { headers: { 'x-forwarded-for': forwardedFor } },
        { incoming: { socket: { remoteAddress } } },
      )
    ).text(),
  ).toBe(PHONE_IP);
});

test.each([
  ['/user/razo51/My/psw_login', 30],
  ['/user/razo51/my/SMS_login', 30],
  // With an invalid UTF-8 byte.
  ['/user/razo51/My/sms%5F%6C%6F%67%69%6E%2F%FF', 30],
  // In the query, or after a line break.
  ['/user/razo51/?s=/My/psw_login', 30],
  ['/user/razo51/%0AMy/psw_login', 30],
  ['/user/razo51/My/is_sharecode', 30],
  // They take an SMS code or a password.
  ['/user/razo51/My/telUpdate', 30],
  ['/user/razo51/My/psUpdateb', 30],
  ['/user/razo51/My/setpaypwd', 30],
  ['/user/razo51/Car/moveCar', 30],
  ['/user/razo51/Obd/addBtnTel', 30],
  ['/wechat/sns/oauth2/access_token', 30],
  ['/storage/card/a.jpg', 500],
  ['/storage/card/a.mp4', 30],
  ['/ipcity', 100],
  ['/user/razo51/My/login_out', 600],
])('of 600 requests a minute from one IP address to %s, %i pass', async (path, maxAccepted) => {
  vi.useFakeTimers({ toFake: ['Date'], now: (windowStart += TEN_MINUTES_MS) });
  const host = new Hono().use(limitRate).get('*', c => c.text(''));
  const countAccepted = async () => {
    const responses = await Promise.all(
      Array.from({ length: 600 }, () => host.request(path, { headers: { 'x-forwarded-for': PHONE_IP } })),
    );
    return responses.filter(({ ok }) => ok).length;
  };
  const firstMinute = await countAccepted();
  vi.setSystemTime(windowStart + 60_000);
  expect([firstMinute, await countAccepted()]).toEqual([maxAccepted, maxAccepted]);
});

test.each(['psw_login', 'telUpdate'])('a stranger with many IPv6 networks tries %s 300 times a minute', async path => {
  vi.useFakeTimers({ toFake: ['Date'], now: (windowStart += TEN_MINUTES_MS) });
  const host = new Hono().use(limitRate).get('*', c => c.text(''));
  const responses = await Promise.all(
    Array.from({ length: 400 }, (_, i) =>
      host.request(`/user/razo51/My/${path}`, { headers: { 'x-forwarded-for': `2001:db8:1:${i.toString(16)}::1` } }),
    ),
  );
  expect(responses.filter(({ ok }) => ok)).toHaveLength(300);
});

interface CodeRequest {
  /** The sender's IP address. */
  from: string;
  /** The phone number that gets the code. */
  to: string;
  path?: string;
  fields?: Record<string, string>;
  /** Replaces the form with `to` and `fields`. */
  json?: string;
}
/** How many of these requests for a code pass within one minute. */
async function countCodes(requests: CodeRequest[]) {
  vi.useFakeTimers({ toFake: ['Date'], now: (windowStart += TEN_MINUTES_MS) });
  const host = new Hono().use(limitRate).post('*', async c => c.text(await c.req.text()));
  let count = 0;
  for (const { from, to, path = 'My/sendMsg', fields, json } of requests) {
    const body = json ?? String(new URLSearchParams({ tel: to, ...fields }));
    const response = await host.request(`/user/razo51/${path}`, {
      method: 'POST',
      headers: { 'x-forwarded-for': from },
      body,
    });
    // The user service gets the whole body.
    if (response.ok && (await response.text()) === body) count++;
  }
  return count;
}
const createTel = (i: number) => String(13_900_000_000 + i);
const repeat = <Item>(length: number, create: (i: number) => Item) => Array.from({ length }, (_, i) => create(i));

test.each([
  ['20 newcomers behind one Wi-Fi at once', repeat(20, i => ({ from: PHONE_IP, to: createTel(i) })), 20],
  [
    'a stranger who has them all sent to one number, and then its owner',
    [
      ...repeat(12, i => ({ from: PHONE_IP, to: i % 2 ? createTel(0) : `86${createTel(0)}` })),
      { from: '2.2.2.2', to: createTel(0) },
    ],
    6,
  ],
  [
    'a stranger with many IPv6 networks who has them all sent to one number, and then its owner',
    [
      ...repeat(40, i => ({ from: `2001:db8:2:${i.toString(16)}::1`, to: createTel(0) })),
      { from: '2.2.2.2', to: createTel(0) },
    ],
    6,
  ],
  [
    'a stranger who hides the number in JSON',
    repeat(12, () => ({ from: PHONE_IP, to: '', json: `{"\\u0074el":"${createTel(0)}"}` })),
    5,
  ],
  ['a flood from everywhere to one number', repeat(40, i => ({ from: `${PHONE_IP}${i}`, to: createTel(0) })), 30],
  ['a stranger with many numbers', repeat(90, i => ({ from: PHONE_IP, to: createTel(i) })), 50],
  [
    'a stranger who names the action in a field',
    repeat(90, i => ({ from: PHONE_IP, to: createTel(i), path: 'My/mySet', fields: { s: 'My/sendMsg' } })),
    50,
  ],
  [
    'a stranger with many IPv6 networks',
    repeat(400, i => ({ from: `2001:db8:1:${i.toString(16)}::1`, to: createTel(i) })),
    300,
  ],
  [
    'a stranger who would use up the codes of 60 others by one request',
    [
      { from: PHONE_IP, to: repeat(60, createTel).join('&tel=') },
      { from: '2.2.2.2', to: createTel(59) },
    ],
    1,
  ],
])('codes by SMS in ten minutes: %s', async (_, requests, sent) => {
  expect(await countCodes(requests)).toBe(sent);
});

test('a phone number gets codes again after ten minutes', async () => {
  const requests = repeat(6, () => ({ from: PHONE_IP, to: createTel(0) }));
  expect([await countCodes(requests), await countCodes(requests)]).toEqual([5, 5]);
});
