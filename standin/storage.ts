/** The storage for uploaded photos and videos. */
import { randomUUID } from 'node:crypto';
import { fstatSync, openSync, rmSync } from 'node:fs';
import { writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { Hono } from 'hono';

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

export const storageServer = new Hono().put('/*', async c => {
  const key = c.req.path.replace(/^\/storage\//, '');
  const fileDescriptor = await writeTemporaryFile(c.req.raw.body!);
  uploadedFiles.set(key, { type: c.req.header('content-type')!, size: fstatSync(fileDescriptor).size, fileDescriptor });
  return c.json({ key });
});
