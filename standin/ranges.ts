import type { Context } from 'hono';

/** Answers with a whole file, or with the part that is asked for. iPhones play no video from a server that can't do that. */
export function answerFile(c: Context, content: Uint8Array<ArrayBuffer> | ArrayBuffer, type: string) {
  const size = content.byteLength;
  const headers = { 'Content-Type': type, 'Accept-Ranges': 'bytes' };
  const [, first = '', last = ''] = /^bytes=(\d*)-(\d*)$/.exec(c.req.header('range') ?? '') ?? [];
  if (!first && !last) return c.body(content, 200, { ...headers, 'Content-Length': String(size) });
  // Without a first byte it is the last ones that are wanted.
  const from = first ? Number(first) : Math.max(0, size - Number(last));
  const to = first && last ? Math.min(Number(last), size - 1) : size - 1;
  if (from > to) return c.body(null, 416, { 'Content-Range': `bytes */${size}` });
  return c.body(content.slice(from, to + 1), 206, { ...headers, 'Content-Range': `bytes ${from}-${to}/${size}`, 'Content-Length': String(to + 1 - from) });
}
