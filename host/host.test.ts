import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import http, { createServer, type IncomingHttpHeaders, type OutgoingHttpHeaders, type Server } from 'node:http';
import { type AddressInfo, connect } from 'node:net';
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { WebSocket } from 'ws';
import { AGAIN_AFTER } from '../src/engine/host-headers';

/** Every real server in one. It knows one user, calls all that it says a web page and writes its codes as texts, and notes what reaches it. */
const seen: { method?: string; url: string; headers: IncomingHttpHeaders; size: number }[] = [];
const brokenOff: string[] = [];
const TOKEN = 'good', TEL = '13800000001';
const real = createServer((request, response) => {
  const { method, url = '', headers } = request;
  const one = { method, url, headers, size: 0 };
  seen.push(one);
  request.on('data', (part: Buffer) => { one.size += part.length; });
  request.on('error', () => brokenOff.push(url));
  request.on('end', () => {
    // The storage replaces nothing.
    if (url.includes('/there.')) return response.writeHead(409, { 'content-type': 'application/xml' }).end('<Error><Code>FileAlreadyExists</Code></Error>');
    if (url.endsWith('/fails')) return response.writeHead(500).end();
    if (url.endsWith('/moved')) return response.writeHead(302, { location: `http://${headers.host}/there`, 'set-cookie': ['a=1; Domain=partner.example; Path=/', 'b=2'] }).end();
    response.setHeader('content-type', 'Text/HTML');
    response.end(JSON.stringify({ status: headers['user-token'] === TOKEN ? '200' : '401', tel: Number(TEL), openid: url.startsWith('/sns/') ? 'own' : undefined }));
  });
});
const listen = (server: Server, port = 0) => new Promise<number>((resolve, reject) => {
  server.once('error', reject).listen(port, '127.0.0.1', () => resolve((server.address() as AddressInfo).port));
});

/** A server that the settings don't name. Its port ends in 62, which is how a browser may write a "b". */
const foreign = createServer((_, response) => response.end('secret'));
async function listenAt62(port = 20_062): Promise<number> {
  try { return await listen(foreign, port); } catch { return listenAt62(port + 100); }
}

/** Under this name the host is the charging partner. */
const PARTNER = 'charge.example';
/** The host starts as a process of its own, which takes long on a busy machine. */
const START_MS = 60_000;
let host: ChildProcess;
let logged = '';
let port = 0;
beforeAll(async () => {
  const address = `http://127.0.0.1:${await listen(real)}`;
  const foreignPort = await listenAt62();
  host = spawn(process.execPath, ['--import', 'tsx', 'host/main.ts'], {
    stdio: ['ignore', 'pipe', 'pipe'],
    env: {
      ...process.env, PORT: '0', USER_SERVICE: address, FUEL_SERVICE: address, DASHCAM: address, PICTURE_HOST: `http://127.0.0.1:${String(foreignPort).slice(0, -2)}`,
      WECHAT_SERVICE: address, CHARGING_PARTNER: address, CHARGING_ADDRESS: `http://${PARTNER}`,
      // A domain of its own has no bucket in front.
      STORAGE_ENDPOINT: address.replace('127.0.0.1', 'localhost'), STORAGE_CNAME: 'yes', STORAGE_REGION: 'cn-chengdu', STORAGE_BUCKET: 'bucket', STORAGE_KEY_ID: 'id', STORAGE_KEY_SECRET: 'secret',
    },
  });
  host.stderr!.on('data', said => { logged += String(said); });
  port = await new Promise(resolve => host.stdout!.on('data', said => { const [, found] = /localhost:(\d+)/.exec(String(said)) ?? []; if (found) resolve(Number(found)); }));
}, START_MS);
afterAll(() => {
  // Whatever was sent, the host still runs.
  expect(host.exitCode).toBeNull();
  host.kill();
  real.close();
  foreign.close();
});
beforeEach(() => { seen.length = 0; });

const send = (method: string, path: string, headers: OutgoingHttpHeaders = {}) => http.request({ port, host: '127.0.0.1', method, path, headers });
const answerTo = (request: http.ClientRequest) => new Promise<{ status?: number; headers: IncomingHttpHeaders }>((resolve, reject) => {
  request.on('error', reject).on('response', answer => { answer.resume(); resolve({ status: answer.statusCode, headers: answer.headers }); });
});
const ask = (method: string, path: string, headers?: OutgoingHttpHeaders, body = '') => answerTo(send(method, path, headers).end(body));
const login = { 'user-token': TOKEN, 'user-guid': 'me' };

test.each<[path: string, origin?: string, host?: string]>([
  ['constructor'], ['__proto__'], ['/'], ['live?port=80', 'http://elsewhere.example'], ['live?port=80', `http://${PARTNER}`, PARTNER],
])('a WebSocket to /%s leads nowhere and harms nobody', async (path, origin, host) => {
  const socket = new WebSocket(`ws://127.0.0.1:${port}/${path}`, { origin, headers: host ? { host } : {} });
  expect(String(await new Promise(resolve => { socket.on('error', resolve); }))).toContain('404');
  expect((await ask('GET', '/regions/1.json')).status).toBe(200);
});

test('who asks for a WebSocket that isn\'t there and hangs up at once doesn\'t end the host', async () => {
  for (let i = 0; i < 50; i++) {
    const line = connect(port, '127.0.0.1');
    await once(line, 'connect');
    await new Promise(resolve => { line.write('GET /nowhere HTTP/1.1\r\nHost: host\r\nConnection: upgrade\r\nUpgrade: websocket\r\n\r\n', resolve); });
    line.resetAndDestroy();
  }
  expect((await ask('GET', '/regions/1.json')).status).toBe(200);
});

test.each([{ 'content-length': 9_000_000 }, { 'transfer-encoding': 'chunked' }])('a body that is far too large goes no further: %o', async headers => {
  const request = send('POST', '/user/razo51/My/sendMsg', headers);
  const answer = answerTo(request);
  request.write(Buffer.alloc(3_000_000));
  expect((await answer).status).toBe(413);
  request.destroy();
  expect(seen).toEqual([]);
});

test('an upload goes on to the storage while it comes, as what was checked', async () => {
  const half = 400_000;
  const request = send('PUT', '/storage/card/a1.jpg', { ...login, 'content-type': 'image/png', 'content-length': 2 * half });
  const answer = answerTo(request);
  request.write(Buffer.alloc(half));
  await vi.waitFor(() => expect(seen.at(-1)).toMatchObject({ method: 'PUT', url: '/card/a1.jpg', headers: { 'content-type': 'image/png' }, size: half }));
  expect(seen.at(-1)!.headers.authorization).toMatch(/^OSS4-HMAC-SHA256 Credential=id\/\d+\/cn-chengdu\/oss\//);
  request.end(Buffer.alloc(half));
  expect([(await answer).status, seen.at(-1)!.size]).toEqual([200, 2 * half]);
});

const picture = { 'content-type': 'image/png' };
test('the log says why the storage takes nothing, also when a phone has just given up', async () => {
  const request = send('PUT', '/storage/card/half.jpg', { ...login, ...picture, 'content-length': 2 });
  const broken = answerTo(request);
  request.write('x');
  await vi.waitFor(() => expect(seen.at(-1)).toMatchObject({ method: 'PUT', size: 1 }));
  request.destroy();
  await expect(broken).rejects.toThrow();
  await vi.waitFor(() => expect(brokenOff).toContain('/card/half.jpg'));
  await ask('PUT', '/storage/card/there.jpg', { ...login, ...picture, 'content-length': 1 }, 'x');
  await vi.waitFor(() => expect(logged).toMatch(/ STORAGE_ENDPOINT: FileAlreadyExists/));
});

test.each([[{}, 504], [{ [AGAIN_AFTER]: '500' }, 200]])('a picture that is there already has arrived if it was sent before: %o', async (again, status) => {
  expect((await ask('PUT', '/storage/card/there.jpg', { ...login, ...picture, ...again, 'content-length': 1 }, 'x')).status).toBe(status);
});

test.each<[string, string, OutgoingHttpHeaders, number]>([
  ['a picture of nobody', 'card/a.jpg', picture, 401],
  ['a picture with an invented token', 'card/a.jpg', { ...picture, 'user-token': 'x' }, 401],
  ['a web page', 'card/a.jpg', { ...login, 'content-type': 'text/html' }, 415],
  ['a drawing that may hold a script', 'card/a.jpg', { ...login, 'content-type': 'image/SVG+xml' }, 415],
  ['a web page that says it is a picture', 'card/evil.html', { ...login, ...picture }, 400],
  ['a picture without a name', 'card/.jpg', { ...login, ...picture }, 400],
  ['a picture that is far too large', 'card/a.jpg', { ...login, ...picture, 'content-length': 31 * 1024 * 1024 }, 413],
  ['a picture that does not say how large it is', 'card/a.jpg', { ...login, ...picture, 'transfer-encoding': 'chunked' }, 413],
])('%s is not stored', async (_, key, headers, status) => {
  const request = send('PUT', `/storage/${key}`, headers);
  const answer = answerTo(request);
  request.write('x');
  expect((await answer).status).toBe(status);
  request.destroy();
  expect(seen.filter(({ method }) => method === 'PUT')).toEqual([]);
});

const orders = '/fuel/services/v3/orderws/platformOrderInfoV2';
test.each<[string, string, OutgoingHttpHeaders, number]>([
  ['the own orders', `${orders}?phone=${TEL}`, login, 200],
  ['the orders of somebody else', `${orders}?phone=13900000000`, login, 403],
  ['the orders of somebody else, behind the own number', `${orders}?phone=${TEL}&phone=13900000000`, login, 403],
  ['orders that name nobody, behind the own number in another field', `${orders}?platformCode=${TEL}`, login, 403],
  ['orders without a login', `${orders}?phone=${TEL}`, {}, 401],
  ['something that the app never asks', `/fuel/services/v3/refund?phone=${TEL}`, login, 404],
])('the fuel platform is asked for %s: %#', async (_, path, headers, status) => {
  expect((await ask('POST', path, headers)).status).toBe(status);
  const asked = seen.filter(({ url }) => url.includes('sign='));
  expect(asked.map(one => one.headers['user-token'])).toEqual(status === 200 ? [undefined] : []);
});

test.each([
  'user/server-status', 'user/razo51/../server-status', 'user/razo51/%2E%2e/server-status', 'user/razo51/..%2fserver-status', 'user/razo51/.%252e/server-status', 'hotspot/VT365-001/admin',
])('what a server shows to its own machine stays there: %s', async path => {
  expect((await ask('GET', `/${path}`)).status).toBeGreaterThanOrEqual(400);
  expect(seen).toEqual([]);
});

test('an address can ask for few codes by SMS, however it writes that, and others go on', async () => {
  const statuses = async (from: string, paths: string[]) => Promise.all(paths.map(async path => (await ask('POST', `/user/razo51/${path}`, { 'x-forwarded-for': `1.1.1.1, ${from}` })).status));
  expect(await statuses('2.2.2.2', ['My/sendMsg', 'My/sendMsg', 'My/sendMsg', 'My/sendMsg', 'my/SendMsg', 'My/%73endMsg', 'My/mySet'])).toEqual([200, 200, 200, 200, 200, 429, 200]);
  expect(await statuses('3.3.3.3', ['My/sendMsg'])).toEqual([200]);
  expect(seen.map(({ headers }) => headers['x-forwarded-for'])).toEqual([...Array<string>(6).fill('2.2.2.2'), '3.3.3.3']);
});

test.each(['x-mirelo-request', 'user-guid'])('what the host remembers is short: %s', async name => {
  const status = async (length: number) => (await ask('POST', '/user/razo51/My/mySet', { [name]: 'x'.repeat(length) })).status;
  expect([await status(64), await status(65), seen.length]).toEqual([200, 400, 1]);
});

test('the log names a server that fails, and one that answers a request by sending it elsewhere', async () => {
  await ask('POST', '/user/razo51/fails');
  // Files may move on.
  await ask('GET', '/hotspot/VT365/file/moved');
  await ask('POST', '/wechat/sns/moved', { 'x-mirelo-request': 'moved' });
  await vi.waitFor(() => expect(logged).toMatch(/ USER_SERVICE: 500 for \/user\/razo51\/fails\n[^]* WECHAT_SERVICE: 302 for/));
  expect(logged).not.toContain(' DASHCAM:');
});

test('only who comes from WeChat logs in with a WeChat account, and with no other', async () => {
  const form = { 'content-type': 'application/x-www-form-urlencoded' };
  const logIn = async (from: string, fields: string, headers: OutgoingHttpHeaders = form, query = '') =>
    (await ask('POST', `/user/razo51/My/wx_logined${query}`, { 'x-forwarded-for': from, ...headers }, fields)).status;
  expect(await logIn('4.4.4.4', 'openid=own')).toBe(403);
  await ask('GET', '/wechat/sns/oauth2/access_token?code=1', { 'x-forwarded-for': '4.4.4.4' });
  expect([await logIn('4.4.4.4', 'openid=own'), await logIn('5.5.5.5', 'openid=own'), await logIn('4.4.4.4', 'openid=own&openid=other'), await logIn('4.4.4.4', '', form, '?openid=other'), await logIn('4.4.4.4', '', form, '?s=/My/wx_login/openid/other')]).toEqual([200, 403, 403, 403, 403]);
  // Some servers read the path as fields.
  const inPath = async (field: string) => (await ask('POST', `/user/razo51/My/wx_login/${field}/own`, { 'x-forwarded-for': '4.4.4.4', ...form })).status;
  expect([await inPath('openid'), await inPath('open%69d'), await inPath('%FF%2F%6F%70%65%6E%69%64')]).toEqual([403, 403, 403]);
  // Some pages write what they ask as JSON.
  const json = { 'content-type': 'application/json;charset=utf-8' };
  expect([await logIn('4.4.4.4', '{"user_guid":"me"}', json), await logIn('4.4.4.4', '{"openid":"other"}', json), await logIn('4.4.4.4', 'openid=other', { 'content-type': 'text/plain' })]).toEqual([200, 403, 415]);
});

test('no way to write the name of a service leads to another server', async () => {
  expect((await ask('GET', '/pictur%65/secret')).status).toBe(504);
  // What cannot be reached stands in the log, and not for each who asks.
  expect((await ask('GET', '/picture/page.html')).status).toBe(504);
  await vi.waitFor(() => expect(logged.match(/ PICTURE_HOST: connect ECONNREFUSED/g)).toHaveLength(1));
});

test('a web page of a server is known however its type is written', async () => {
  expect((await ask('GET', '/user/razo51/page.html')).headers['content-security-policy']).toMatch(/^sandbox/);
});

test('the charging partner has an address of its own, where it learns who opens its pages and nothing of the app can be reached', async () => {
  const open = async (path: string, headers: OutgoingHttpHeaders = {}) => (await ask('GET', path, { 'host': PARTNER, 'user-agent': 'Phone', ...headers })).headers;
  const first = await ask('GET', `/charging/?${new URLSearchParams({ url: '/pile?order=a%2Bb', seq: '0042' })}`);
  const own = `http://${PARTNER}`, entry = first.headers.location!;
  expect(entry.startsWith(`${own}/pile?`)).toBe(true);
  const { location, 'set-cookie': [visit] = [] } = await open(entry.slice(own.length));
  expect(location).toBe(`${own}/pile?order=a%2Bb`);

  const cookie = visit!.split(';')[0]!;
  expect((await open('/pile?order=a%2Bb', { cookie, origin: own }))['content-security-policy']).toBeUndefined();
  expect(seen.at(-1)).toMatchObject({ url: '/pile?order=a%2Bb', headers: { 'user-agent': 'Phone 0042', 'origin': `http://${seen.at(-1)!.headers.host}` } });
  expect(await open('/moved', { cookie })).toMatchObject({ 'location': `${own}/there`, 'set-cookie': ['a=1; Path=/', 'b=2'] });
  for (const path of ['/', '/user/razo51/My/mySet', '/regions/1.json']) {
    await open(path, { cookie });
    expect(seen.at(-1)!.url).toBe(path);
  }
  expect((await ask('GET', `/charging/?${new URLSearchParams({ url: 'https://elsewhere.example/' })}`)).status).toBe(404);
});
