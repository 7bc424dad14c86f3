import { randomUUID } from 'node:crypto';
import { fstatSync, openSync, rmSync } from 'node:fs';
import { writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { Hono } from 'hono';

/** The files that were uploaded, by their keys. The picture host shows them. Videos are large, so all lie on the disk, open. */
export const storage = new Map<string, { type: string; size: number; file: number }>();

/** Keeps it in a file without a name, which goes when this process ends. */
async function keep(content: ReadableStream) {
  const path = join(tmpdir(), randomUUID());
  try {
    await writeFile(path, content);
    return openSync(path, 'r');
  } finally { rmSync(path, { force: true }); }
}

export const store = new Hono().put('/*', async c => {
  const key = c.req.path.replace(/^\/storage\//, '');
  const file = await keep(c.req.raw.body!);
  storage.set(key, { type: c.req.header('content-type')!, size: fstatSync(file).size, file });
  return c.json({ key });
});
