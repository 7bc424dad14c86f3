import OSS from 'ali-oss';
import type { Context } from 'hono';
import { NoAnswer } from './forward';
import { setting } from './settings';

let client: OSS | undefined;

/** Puts an uploaded file into the company's bucket, where every name is new: nothing that is there can be replaced. The key pair never leaves the host. */
export async function store(c: Context) {
  client ??= new OSS({
    endpoint: setting('STORAGE_ENDPOINT'), bucket: setting('STORAGE_BUCKET'),
    accessKeyId: setting('STORAGE_KEY_ID') ?? '', accessKeySecret: setting('STORAGE_KEY_SECRET') ?? '',
  });
  const key = decodeURIComponent(c.req.path).replace(/^\/storage\//, '');
  try {
    await client.put(key, Buffer.from(await c.req.arrayBuffer()), { headers: { 'x-oss-forbid-overwrite': 'true' } });
  } catch { throw new NoAnswer(); }
  return c.json({ key });
}
