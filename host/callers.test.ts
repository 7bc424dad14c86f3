import { Hono } from 'hono';
import { afterEach, expect, test, vi } from 'vitest';
import { callerOf, notTooOften } from './callers';

afterEach(() => {
  vi.unstubAllEnvs();
  vi.useRealTimers();
});

const INVENTED = '9.9.9.9', PHONE = '1.2.3.4', CDN = '5.6.7.8';
test.each([
  ['a phone without a proxy', undefined, `::ffff:${PHONE}`, INVENTED],
  ['a phone behind a proxy on this machine', undefined, '127.0.0.1', `${INVENTED}, ${PHONE}`],
  ['a phone behind two proxies of the own network', undefined, '10.0.0.2', `${INVENTED}, ${PHONE}, 172.17.0.3`],
  ['a phone behind a proxy in a provider\'s network', undefined, '100.64.0.9', `${INVENTED}, ${PHONE}, 100.127.255.1`],
  ['a phone behind a proxy and one far away', '2', '127.0.0.1', `${INVENTED}, ${PHONE}, ${CDN}`],
  ['a phone that gets past one of two proxies', '2', PHONE, ''],
])('%s cannot invent its address', async (_, proxies, remoteAddress, said) => {
  vi.stubEnv('PROXIES', proxies);
  const host = new Hono().get('*', c => c.text(callerOf(c)));
  expect(await (await host.request('/', { headers: { 'x-forwarded-for': said } }, { incoming: { socket: { remoteAddress } } })).text()).toBe(PHONE);
});

test.each([
  ['/user/razo51/My/psw_login', 30],
  ['/user/razo51/my/SMS_login', 30],
  // With a byte that is no text.
  ['/user/razo51/My/sms%5F%6C%6F%67%69%6E%2F%FF', 30],
  // In the query, or behind the end of a line.
  ['/user/razo51/?s=/My/psw_login', 30],
  ['/user/razo51/%0AMy/psw_login', 30],
  ['/ipcity', 100],
  ['/user/razo51/My/login_out', 200],
])('an address may ask for %s %i times a minute', async (path, most) => {
  vi.useFakeTimers({ toFake: ['Date'], now: 0 });
  const host = new Hono().use(notTooOften).get('*', c => c.text(''));
  const taken = async () => {
    const answers = await Promise.all(Array.from({ length: 200 }, () => host.request(path, { headers: { 'x-forwarded-for': PHONE } })));
    return answers.filter(({ ok }) => ok).length;
  };
  const first = await taken();
  vi.setSystemTime(60_000);
  expect([first, await taken()]).toEqual([most, most]);
});
