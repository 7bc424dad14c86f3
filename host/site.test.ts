import { createHash } from 'node:crypto';
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { type IncomingMessage, request } from 'node:http';
import { buffer } from 'node:stream/consumers';
import { tmpdir } from 'node:os';
import { brotliCompress, brotliDecompressSync, gunzipSync } from 'node:zlib';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { startHost } from '../tools/serve';

vi.mock('node:zlib', async importOriginal => {
  const zlib = await importOriginal<typeof import('node:zlib')>();
  const mocked = { ...zlib, brotliCompress: vi.fn(zlib.brotliCompress) };
  return { ...mocked, default: mocked };
});

const SCRIPT = 'open();'.repeat(1000);
const folder = mkdtempSync(`${tmpdir()}/site-`);
let host: Awaited<ReturnType<typeof startHost>>;
beforeAll(async () => {
  mkdirSync(`${folder}/assets`);
  for (const name of ['a-1', 'b-1']) writeFileSync(`${folder}/assets/${name}.js`, SCRIPT);
  writeFileSync(
    `${folder}/index.html`,
    '<html><script>start()</script><script type="module" src="/a.js"></script></html>',
  );
  host = await startHost(folder);
});
afterAll(async () => {
  await host.close();
  rmSync(folder, { recursive: true });
});

async function requestFile(path: string, encodings = '', method = 'GET') {
  const response = await new Promise<IncomingMessage>((resolve, reject) => {
    request(host.address + path, { method, headers: { 'accept-encoding': encodings } }, resolve)
      .on('error', reject)
      .end();
  });
  return { headers: response.headers, body: await buffer(response) };
}

const requestScript = (encodings: string, method?: string) => requestFile('/assets/a-1.js', encodings, method);

test('only the app can frame its page, and only its own scripts run there', async () => {
  const { headers } = await requestFile('/');
  const hash = createHash('sha256').update('start()').digest('base64');
  const policy = String(headers['content-security-policy']).split('; ');
  expect(policy).toContain(`script-src 'self' 'unsafe-eval' 'sha256-${hash}'`);
  expect(policy).toContain("frame-ancestors 'self'");
});

test('a script comes whole, as small as the browser can take it', async () => {
  // It has no body, which mustn't be kept as the script's.
  await requestScript('br', 'HEAD');
  const first = await requestScript('gzip, br');
  const second = await requestScript('gzip, br');
  expect(first.headers).toMatchObject({
    'content-encoding': 'br',
    'cache-control': expect.stringContaining('immutable'),
  });
  for (const { body } of [first, second]) expect(String(brotliDecompressSync(body))).toBe(SCRIPT);
  expect(String(gunzipSync((await requestScript('gzip')).body))).toBe(SCRIPT);
  expect(String((await requestScript('identity')).body)).toBe(SCRIPT);
});

test('phones that load a new script at the same time have it compressed once', async () => {
  vi.mocked(brotliCompress).mockClear();
  const files = await Promise.all(Array.from({ length: 5 }, () => requestFile('/assets/b-1.js', 'br')));
  for (const { body } of files) expect(String(brotliDecompressSync(body))).toBe(SCRIPT);
  expect(brotliCompress).toHaveBeenCalledOnce();
});
