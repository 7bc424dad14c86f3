import { Hono } from 'hono';
import { afterEach, expect, test, vi } from 'vitest';
import { callerOf } from './callers';

afterEach(() => vi.unstubAllEnvs());

const INVENTED = '9.9.9.9', PHONE = '1.2.3.4', CDN = '5.6.7.8';
test.each([
  ['a phone without a proxy', undefined, `::ffff:${PHONE}`, INVENTED],
  ['a phone behind a proxy on this machine', undefined, '127.0.0.1', `${INVENTED}, ${PHONE}`],
  ['a phone behind two proxies of the own network', undefined, '10.0.0.2', `${INVENTED}, ${PHONE}, 172.17.0.3`],
  ['a phone behind a proxy and one far away', '2', '127.0.0.1', `${INVENTED}, ${PHONE}, ${CDN}`],
  ['a phone that gets past one of two proxies', '2', PHONE, ''],
])('%s cannot invent its address', async (_, proxies, remoteAddress, said) => {
  vi.stubEnv('PROXIES', proxies);
  const host = new Hono().get('*', c => c.text(callerOf(c)));
  expect(await (await host.request('/', { headers: { 'x-forwarded-for': said } }, { incoming: { socket: { remoteAddress } } })).text()).toBe(PHONE);
});
