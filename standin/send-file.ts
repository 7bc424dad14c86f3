import { createReadStream, fstatSync } from 'node:fs';
import { Readable } from 'node:stream';
import type { Context } from 'hono';

/** Responds with an open file, which stays open, or with the requested range: iPhones need that for videos. */
export function sendFile(c: Context, fileDescriptor: number, type: string) {
  const { size } = fstatSync(fileDescriptor);
  const headers = { 'Content-Type': type, 'Accept-Ranges': 'bytes' };
  const readRange = (start: number, end?: number) =>
    Readable.toWeb(createReadStream('', { fd: fileDescriptor, autoClose: false, start, end })) as ReadableStream;
  const [, first = '', last = ''] = /^bytes=(\d*)-(\d*)$/.exec(c.req.header('range') ?? '') ?? [];
  if (!first && !last) return c.body(readRange(0), 200, { ...headers, 'Content-Length': String(size) });
  // `bytes=-3` asks for the last three bytes.
  const from = first ? Number(first) : Math.max(0, size - Number(last));
  const to = first && last ? Math.min(Number(last), size - 1) : size - 1;
  if (from > to) return c.body(null, 416, { 'Content-Range': `bytes */${size}` });
  return c.body(readRange(from, to), 206, {
    ...headers,
    'Content-Range': `bytes ${from}-${to}/${size}`,
    'Content-Length': String(to + 1 - from),
  });
}
