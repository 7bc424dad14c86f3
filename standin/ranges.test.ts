import { openSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { Hono } from 'hono';
import { expect, test } from 'vitest';
import { sendFile } from './send-file';

const path = join(tmpdir(), `ranges-${process.pid}`);
writeFileSync(path, 'abcdefghi');
const file = openSync(path, 'r');
rmSync(path);
const files = new Hono().get('/', c => sendFile(c, file, 'video/mp4'));

test.each([
  [undefined, 200, 'abcdefghi', null],
  ['bytes=0-1', 206, 'ab', 'bytes 0-1/9'],
  ['bytes=7-', 206, 'hi', 'bytes 7-8/9'],
  ['bytes=-3', 206, 'ghi', 'bytes 6-8/9'],
  ['bytes=5-99', 206, 'fghi', 'bytes 5-8/9'],
  ['bytes=9-', 416, '', 'bytes */9'],
])('a request with the range %s is answered with status %s and "%s"', async (range, status, text, contentRange) => {
  const answer = await files.request('/', { headers: range ? { range } : {} });
  expect([answer.status, await answer.text(), answer.headers.get('content-range')]).toEqual([
    status,
    text,
    contentRange,
  ]);
});
