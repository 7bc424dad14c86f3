import { createServer, type IncomingHttpHeaders, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { gzipSync } from 'node:zlib';
import { Hono } from 'hono';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { SEND_AS } from '../src/engine/host-headers';
import { addressAt, forward, NoAnswer } from './forward';
import { signFuel } from './fuel';
import { services } from './services';

/** A real server that notes what reaches it. */
let server: Server;
let address = '';
const seen: { method?: string; url?: string; headers: IncomingHttpHeaders; body: string; line?: number }[] = [];
beforeAll(async () => {
  server = createServer((request, response) => {
    let body = '';
    request.on('data', part => { body += String(part); });
    request.on('end', () => {
      seen.push({ method: request.method, url: request.url, headers: request.headers, body, line: request.socket.remotePort });
      if (request.url === '/upgrade') return response.writeHead(101, { connection: 'upgrade', upgrade: 'other' }).end();
      if (request.url?.startsWith('/moved')) return response.writeHead(302, { location: decodeURIComponent(request.url.slice('/moved?'.length)) }).end();
      if (request.headers['if-none-match']) return response.writeHead(304, { etag: '"1"' }).end();
      if (request.url === '/packed') return response.writeHead(200, { 'content-type': 'application/json', 'content-encoding': 'gzip' }).end(gzipSync('{"status":200}'));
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

test('a picture that the phone has kept is not sent again, and its connection is free for the next request', async () => {
  for (const time of [1, 2]) {
    const answer = await host.request('/picture/a.png', { headers: { 'if-none-match': '"1"', 'user-agent': 'Phone' } });
    expect([time, answer.status, answer.headers.get('etag'), seen.at(-1)!.headers['user-agent']]).toEqual([time, 304, '"1"', 'Phone']);
    await new Promise(resolve => setTimeout(resolve, 10));
  }
  expect(seen.at(-1)!.line).toBe(seen.at(-2)!.line);
});

test('what a server packs without being asked is unpacked', async () => {
  expect(await (await host.request('/user/packed')).json()).toEqual({ status: 200 });
});

test('files come from the hosts that the settings name, also where these send on to, and from no others', async () => {
  process.env.VITE_FILE_HOSTS = `elsewhere.example,${new URL(address).host}`;
  const files = new Hono().get('*', services.files!.real!);
  const ask = (url: string) => files.request(`/files/?${new URLSearchParams({ url })}`);
  expect((await ask(`${address}/photo.jpg?signed=a%2Bb%20c`)).status).toBe(201);
  expect(seen.at(-1)!.url).toBe('/photo.jpg?signed=a%2Bb%20c');
  const next = (await ask(`${address}/moved?%2Fthere`)).headers.get('location')!;
  expect([(await files.request(next)).status, seen.at(-1)!.url]).toEqual([201, '/there']);
  const away = (await ask(`${address}/moved?http%3A%2F%2F127.0.0.1%2Fsecret`)).headers.get('location')!;
  const asked = seen.length;
  for (const url of [away, ...[`${address.replace('127.0.0.1', 'localhost')}/x`, 'http://elsewhere.example@127.0.0.1/', 'photo.jpg'].map(one => `/files/?${new URLSearchParams({ url: one })}`)]) {
    expect([url, (await files.request(url)).status]).toEqual([url, 404]);
  }
  expect(seen.length).toBe(asked);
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
  expect(await (await outside.request('/ipcity/', { headers: { 'x-forwarded-for': '9.9.9.9, ::ffff:1.2.3.4, 10.0.0.1' } })).json()).toEqual({ city_code: '500100' });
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
