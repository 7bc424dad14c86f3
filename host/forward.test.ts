import { createServer, type IncomingHttpHeaders, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { Hono } from 'hono';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { SEND_AS } from '../src/engine/host-headers';
import { addressAt, forward, NoAnswer } from './forward';
import { signFuel } from './fuel';
import { services } from './services';

/** A real server that notes what reaches it. */
let server: Server;
let address = '';
const seen: { method?: string; url?: string; headers: IncomingHttpHeaders; body: string }[] = [];
beforeAll(async () => {
  server = createServer((request, response) => {
    let body = '';
    request.on('data', part => { body += String(part); });
    request.on('end', () => {
      seen.push({ method: request.method, url: request.url, headers: request.headers, body });
      if (request.url === '/upgrade') return response.writeHead(101, { connection: 'upgrade', upgrade: 'other' }).end();
      if (request.url?.startsWith('/moved')) return response.writeHead(302, { location: decodeURIComponent(request.url.slice('/moved?'.length)) }).end();
      if (request.headers.range) return response.writeHead(206, { 'accept-ranges': 'bytes', 'content-range': 'bytes 2-4/9', 'content-length': 3 }).end('cde');
      response.writeHead(201, { 'content-type': 'application/json', 'set-cookie': 'secret=1' }).end('{"status":200}');
    });
  });
  await new Promise<void>(ready => { server.listen(0, '127.0.0.1', ready); });
  address = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
});
afterAll(() => server.close());

const host = new Hono();
let failed: unknown;
host.onError((error, c) => { failed = error; return c.text('', 500); });
host.all('/*', c => forward(c, addressAt(address, c)));

test('a GET with a body reaches the server as the page wrote it, without what is not for the server', async () => {
  const answer = await host.request('/user/razo51/Money/redPaperGetList%20', {
    method: 'POST', body: '{"a":1}', headers: { [SEND_AS]: 'GET', 'content-type': 'application/json', 'user-token': 'mine', 'cookie': 'other=1', 'referer': 'http://here' },
  });
  expect(seen.at(-1)).toMatchObject({ method: 'GET', url: '/razo51/Money/redPaperGetList%20', body: '{"a":1}', headers: { 'user-token': 'mine' } });
  expect(Object.keys(seen.at(-1)!.headers).filter(name => ['cookie', 'referer', SEND_AS].includes(name))).toEqual([]);
  expect([answer.status, await answer.json(), answer.headers.get('set-cookie')]).toEqual([201, { status: 200 }, null]);
});

test('a part of a video is asked for and comes as such', async () => {
  const answer = await host.request('/picture/file/video', { headers: { range: 'bytes=2-4' } });
  expect(seen.at(-1)!.headers.range).toBe('bytes=2-4');
  expect([answer.status, await answer.text(), ...['accept-ranges', 'content-range', 'content-length'].map(name => answer.headers.get(name))]).toEqual([206, 'cde', 'bytes', 'bytes 2-4/9', '3']);
});

test('a server that cannot be reached gives no answer, and neither does one that answers in another way than HTTP', async () => {
  await host.request('/user/upgrade');
  expect(failed).toBeInstanceOf(NoAnswer);
  failed = undefined;
  const working = address;
  address = 'http://127.0.0.1:1';
  await host.request('/user/anything');
  address = working;
  expect(failed).toBeInstanceOf(NoAnswer);
});

test.each([
  ['/there?x=1#part', '/web/there?x=1#part'],
  ['https://elsewhere.example/', 'https://elsewhere.example/'],
])('a server that sends on to %s sends the page to %s', async (location, next) => {
  expect((await host.request(`/web/moved?${encodeURIComponent(location)}`)).headers.get('location')).toBe(next);
});

test('a key that the host adds does not come back with a redirect', async () => {
  const signed = new Hono().get('*', c => {
    const target = addressAt(address, c);
    target.searchParams.set('key', 'secret');
    return forward(c, target);
  });
  const answer = await signed.request('/map/moved?%2Fthere');
  expect([answer.status, answer.headers.get('location')]).toEqual([302, null]);
});

test('outside services are asked at their whole address, and tell the city in whatever form', async () => {
  Object.assign(process.env, { REACH_SERVICE: `${address}/lookup.php`, IP_CITY_SERVICE: 'https://city.example/?ip={ip}' });
  const outside = new Hono().get('/reach/', services.reach!.real!).get('/ipcity/', services.ipcity!.real!);
  await outside.request('/reach/?format=json');
  expect(seen.at(-1)!.url).toBe('/lookup.php?format=json');
  const asked = vi.mocked(fetch).mockResolvedValueOnce(new Response('var city = {"ip": "1.2.3.4", "id": "500100"};'));
  expect(await (await outside.request('/ipcity/', { headers: { 'x-forwarded-for': '1.2.3.4, 10.0.0.1' } })).json()).toEqual({ city_code: '500100' });
  expect(asked.mock.calls.map(([url]) => url)).toEqual(['https://city.example/?ip=1.2.3.4']);
});

test('the fuel platform gets every request signed, whatever the page says of a signature', () => {
  Object.assign(process.env, { FUEL_APP_KEY: 'key', FUEL_APP_SECRET: 'secret', FUEL_PLATFORM_TYPE: '92600001' });
  const asked = new URL('http://fuel/services?timestamp=1000&phone=138&sign=forged');
  signFuel(asked);
  // md5 of: secret app_keykey phone138 platformType92600001 timestamp1000 secret
  expect(asked.search).toBe('?app_key=key&phone=138&platformType=92600001&timestamp=1000&sign=e3787977b1a768c791d70c2c2e073acd');
  const orders = new URL('http://fuel/services/v3/orderws/platformOrderInfoV2?phone=138');
  signFuel(orders);
  expect([orders.searchParams.get('orderSource'), orders.searchParams.has('platformType')]).toEqual(['92600001', false]);
});

test('the pay pages of the fuel platform open on their own address, which names the app', async () => {
  Object.assign(process.env, { FUEL_PLATFORM_TYPE: '92600001', FUEL_PAY_PAGES: 'https://pay.example/' });
  const pages = new Hono().get('*', services.fuelpay!.real!);
  const answer = await pages.request('/fuelpay/redirection/todo?authCode=a%26b&gasId=101&gunNo=3');
  expect(answer.headers.get('location')).toBe('https://pay.example/redirection/todo?platformType=92600001&authCode=a%26b&gasId=101&gunNo=3');
});

test('the charging partner learns from the User-Agent who opens its page, and nobody else does', async () => {
  process.env.CHARGING_PARTNER = 'https://charge.example';
  const pages = new Hono().get('*', services.charging!.real!).onError(() => new Response(null, { status: 504 }));
  const open = (url: string) => pages.request(`/charging/?${new URLSearchParams({ url, seq: '0042' })}`, { headers: { 'user-agent': 'Phone' } });
  const asked = vi.mocked(fetch).mockResolvedValueOnce(new Response('<html><head><title>充电</title></head></html>'));
  expect(await (await open('https://charge.example/pile?order=1')).text()).toContain('<head><base href="https://charge.example/pile?order=1"><title>');
  expect(asked.mock.calls.map(([url, sent]) => [String(url), sent?.headers])).toMatchObject([['https://charge.example/pile?order=1', { 'User-Agent': 'Phone 0042' }]]);
  expect([(await open('https://elsewhere.example/')).status, asked.mock.calls.length]).toEqual([404, 1]);
  asked.mockResolvedValueOnce(new Response('x'.repeat(6_000_000)));
  expect((await open('https://charge.example/without-end')).status).toBe(504);
});
