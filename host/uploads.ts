import type { Socket } from 'node:net';
import type { HttpBindings } from '@hono/node-server';
import type { Context } from 'hono';

const MEGABYTE = 1024 * 1024;
/** What the app uploads, under which names, and how large it may be. A drawing can hold a script, so it is no picture here. */
const kinds = [
  { type: /^image\/(?!svg)[\w.-]+$/i, name: /^(\/[\w-]+)+\.jpg$/, most: 30 * MEGABYTE },
  { type: /^video\/[\w.-]+$/i, name: /^(\/[\w-]+)+\.mp4$/, most: 300 * MEGABYTE },
];

/** The lines on which files come. */
const underWay = new Set<Socket | undefined>();
/** The phones send them again. */
export const endUploads = () => { for (const line of underWay) line?.destroy(); };

/** Stands before the storage. A file is passed on while it comes, so it has to say before how long it is. */
export async function onlyUploads(c: Context, next: () => Promise<void>) {
  const kind = kinds.find(({ type }) => type.test(c.req.header('content-type') ?? ''));
  if (!kind) return c.text('Neither picture nor video', 415);
  if (!kind.name.test(c.req.path)) return c.text('Not a name of the app', 400);
  const length = c.req.header('transfer-encoding') ? Infinity : Number(c.req.header('content-length'));
  if (length > kind.most) return c.text('Too large', 413);
  const line = (c.env as Partial<HttpBindings> | undefined)?.incoming?.socket;
  underWay.add(line);
  try { await next(); } finally { underWay.delete(line); }
}
