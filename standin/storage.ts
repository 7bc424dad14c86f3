/** The storage for uploaded photos and videos. */
import { randomUUID } from 'node:crypto';
import { fstatSync, openSync, rmSync } from 'node:fs';
import { writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { Hono } from 'hono';
import { NoResponseError } from '../host/forward';
import { FIRST_TRY_AGE_HEADER } from '../src/engine/host-headers';

/** Uploaded files by key, open on disk because videos are large. The picture host serves them. */
export const uploadedFiles = new Map<string, { type: string; size: number; fileDescriptor: number }>();

/** Writes a temporary file that disappears with this process. */
async function writeTemporaryFile(content: ReadableStream) {
  const path = join(tmpdir(), randomUUID());
  try {
    await writeFile(path, content);
    return openSync(path, 'r');
  } finally {
    rmSync(path, { force: true });
  }
}

/** Overwrites no file; a repeated upload of one that has arrived counts as a success. */
export const storageServer = new Hono().put('/*', async c => {
  const key = c.req.path.replace(/^\/storage\//, '');
  if (uploadedFiles.has(key)) {
    if (c.req.header(FIRST_TRY_AGE_HEADER)) return c.json({ key });
    throw new NoResponseError();
  }
  const fileDescriptor = await writeTemporaryFile(c.req.raw.body!);
  uploadedFiles.set(key, { type: c.req.header('content-type')!, size: fstatSync(fileDescriptor).size, fileDescriptor });
  return c.json({ key });
});
