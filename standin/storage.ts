import { Hono } from 'hono';

/** The files that were uploaded, by their keys. The picture host shows them. */
export const storage = new Map<string, { type: string; content: ArrayBuffer }>();

export const store = new Hono().put('/*', async c => {
  const key = decodeURIComponent(c.req.path).replace(/^\/storage\//, '');
  storage.set(key, { type: c.req.header('content-type') ?? 'image/jpeg', content: await c.req.arrayBuffer() });
  return c.json({ key });
});
