import { createReadStream, fstatSync } from 'node:fs';
import { Readable } from 'node:stream';
import type { Context } from 'hono';

/** Answers with a whole open file, or with the part that is asked for. iPhones play no video from a server that can't do that. */
export function answerFile(c: Context, file: number, type: string) {
  const { size } = fstatSync(file);
  const headers = { 'Content-Type': type, 'Accept-Ranges': 'bytes' };
  const read = (start: number, end?: number) => Readable.toWeb(createReadStream('', { fd: file, autoClose: false, start, end })) as ReadableStream;
  const [, first = '', last = ''] = /^bytes=(\d*)-(\d*)$/.exec(c.req.header('range') ?? '') ?? [];
  if (!first && !last) return c.body(read(0), 200, { ...headers, 'Content-Length': String(size) });
  // Without a first byte it is the last ones that are wanted.
  const from = first ? Number(first) : Math.max(0, size - Number(last));
  const to = first && last ? Math.min(Number(last), size - 1) : size - 1;
  if (from > to) return c.body(null, 416, { 'Content-Range': `bytes */${size}` });
  return c.body(read(from, to), 206, { ...headers, 'Content-Range': `bytes ${from}-${to}/${size}`, 'Content-Length': String(to + 1 - from) });
}
