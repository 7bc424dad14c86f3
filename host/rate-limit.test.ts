import { Hono } from 'hono';
import { afterEach, expect, test, vi } from 'vitest';
import { getClientIp, limitRate } from './rate-limit';

afterEach(() => {
  vi.unstubAllEnvs();
  vi.useRealTimers();
});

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
  ['/wechat/sns/oauth2/access_token', 30],
  ['/cloud/device/sendBindSMS', 5],
  ['/storage/card/a.jpg', 500],
  ['/ipcity', 100],
  ['/user/razo51/My/login_out', 600],
])('of 600 requests a minute from one IP address to %s, %i pass', async (path, maxAccepted) => {
  vi.useFakeTimers({ toFake: ['Date'], now: 0 });
  const host = new Hono().use(limitRate).get('*', c => c.text(''));
  const countAccepted = async () => {
    const responses = await Promise.all(
      Array.from({ length: 600 }, () => host.request(path, { headers: { 'x-forwarded-for': PHONE_IP } })),
    );
    return responses.filter(({ ok }) => ok).length;
  };
  const firstMinute = await countAccepted();
  vi.setSystemTime(60_000);
  expect([firstMinute, await countAccepted()]).toEqual([maxAccepted, maxAccepted]);
});
