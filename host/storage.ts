import { Readable } from 'node:stream';
import type { ReadableStream } from 'node:stream/web';
import OSS from 'ali-oss';
import type { Context } from 'hono';
import { AGAIN_AFTER } from '../src/engine/host-headers';
import { giveUp } from './forward';
import { setting } from './settings';

/** As long as a phone may take for a large video. */
const TIMEOUT = '10m';
let client: OSS | undefined;

/** Puts an uploaded file into the company's bucket, where every name is new: nothing that is there can be replaced. The key pair never leaves the host. */
export async function store(c: Context) {
  const region = setting('STORAGE_REGION');
  client ??= new OSS({
    endpoint: setting('STORAGE_ENDPOINT'), secure: true, cname: setting('STORAGE_CNAME') === 'yes', bucket: setting('STORAGE_BUCKET'), timeout: TIMEOUT,
    // Only the newer signature names the region.
    ...region && { region, authorizationV4: true },
    accessKeyId: setting('STORAGE_KEY_ID') ?? '', accessKeySecret: setting('STORAGE_KEY_SECRET') ?? '',
  });
  const key = c.req.path.replace(/^\/storage\//, '');
  const file = Readable.fromWeb(c.req.raw.body as ReadableStream);
  await client.putStream(key, file, {
    contentLength: Number(c.req.header('content-length')), mime: c.req.header('content-type'), headers: { 'x-oss-forbid-overwrite': 'true' },
  } as OSS.PutStreamOptions).catch(({ code, message }: { code?: string; message?: string }) => {
    // It had arrived, and only the phone didn't hear of it.
    if (code === 'FileAlreadyExists' && c.req.header(AGAIN_AFTER)) return;
    // A phone that breaks off says nothing of the storage.
    giveUp(c.req.raw.signal.aborted && !file.readableEnded ? undefined : new Error(`${code} ${message}`));
  });
  return c.json({ key });
}
