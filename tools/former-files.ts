import { existsSync, readdirSync, readFileSync, rmSync, statSync, utimesSync } from 'node:fs';
import { join } from 'node:path';
import type { Plugin } from 'vite';

const MONTH_MS = 30 * 24 * 3_600_000;
const built = new Set<string>();
let copied = '';
/** Whether it belongs to the build that is under way: made by it, or copied as it is. */
export const isOfThisBuild = ({ url }: { url: string }) => built.has(url) || existsSync(join(copied, url));

/** Windows that are still open go on asking for the files that they have started with. These stay for a month after a newer build has replaced them. */
export const formerFiles: Plugin = {
  name: 'former-files',
  configResolved({ publicDir }) { copied = publicDir; },
  writeBundle({ dir = '' }, files) {
    for (const name of Object.keys(files)) built.add(name);
    // The list that the last build has left.
    const list = join(dir, 'kept-files.js');
    const last = existsSync(list) ? readFileSync(list, 'utf8') : '';
    const now = new Date();
    for (const name of readdirSync(join(dir, 'assets'))) {
      const file = join(dir, 'assets', name);
      if (last.includes(name)) utimesSync(file, now, now);
      else if (now.getTime() - statSync(file).mtimeMs > MONTH_MS) rmSync(file);
    }
  },
};
