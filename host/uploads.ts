import type { Socket } from 'node:net';
import type { HttpBindings } from '@hono/node-server';
import type { Context } from 'hono';

const MEGABYTE = 1024 * 1024;
/** Allowed uploads: type, name and maximum size. SVG is excluded, since it can contain scripts. */
const uploadTypes = [
  { type: /^image\/(?!svg)[\w.-]+$/i, name: /^(\/[\w-]+)+\.jpg$/, maxBytes: 30 * MEGABYTE },
  { type: /^video\/[\w.-]+$/i, name: /^(\/[\w-]+)+\.mp4$/, maxBytes: 300 * MEGABYTE },
];

/** Sockets of running uploads. */
const activeSockets = new Set<Socket | undefined>();
/** Aborts all running uploads. Phones send them again. */
export const abortUploads = () => {
  for (const socket of activeSockets) socket?.destroy();
};

/** Middleware: checks an upload's type, name and size before it is streamed to the storage. */
export async function checkUpload(c: Context, next: () => Promise<void>) {
  const kind = uploadTypes.find(({ type }) => type.test(c.req.header('content-type') ?? ''));
  if (!kind) return c.text('Neither picture nor video', 415);
  if (!kind.name.test(c.req.path)) return c.text('Not a name of the app', 400);
  const length = c.req.header('transfer-encoding') ? Infinity : Number(c.req.header('content-length'));
  if (length > kind.maxBytes) return c.text('Too large', 413);
  const socket = (c.env as Partial<HttpBindings> | undefined)?.incoming?.socket;
  activeSockets.add(socket);
  try {
    await next();
  } finally {
    activeSockets.delete(socket);
  }
}
