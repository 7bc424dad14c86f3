import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { type IncomingMessage, request } from 'node:http';
import { buffer } from 'node:stream/consumers';
import { tmpdir } from 'node:os';
import { brotliDecompressSync, gunzipSync } from 'node:zlib';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { startHost } from '../tools/serve';

const SCRIPT = 'open();'.repeat(1000);
const folder = mkdtempSync(`${tmpdir()}/site-`);
let host: Awaited<ReturnType<typeof startHost>>;
beforeAll(async () => {
  mkdirSync(`${folder}/assets`);
  writeFileSync(`${folder}/assets/a-1.js`, SCRIPT);
  host = await startHost(folder);
});
afterAll(async () => {
  await host.close();
  rmSync(folder, { recursive: true });
});

async function requestScript(encodings: string, method = 'GET') {
  const response = await new Promise<IncomingMessage>((resolve, reject) => {
    request(`${host.address}/assets/a-1.js`, { method, headers: { 'accept-encoding': encodings } }, resolve)
      .on('error', reject)
      .end();
  });
  return { headers: response.headers, body: await buffer(response) };
}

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
