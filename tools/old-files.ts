import { existsSync, readdirSync, readFileSync, rmSync, statSync, utimesSync } from 'node:fs';
import { join } from 'node:path';
import type { Plugin } from 'vite';

const MONTH_MS = 30 * 24 * 3_600_000;
const builtFiles = new Set<string>();
let publicFolder = '';
/** Whether a file belongs to the current build: generated, or copied from `public`. */
export const isOfThisBuild = ({ url }: { url: string }) => builtFiles.has(url) || existsSync(join(publicFolder, url));

/** Keeps the files of older builds for a month, since open browser tabs still request them. */
export const keepOldFiles: Plugin = {
  name: 'old-files',
  configResolved({ publicDir }) {
    publicFolder = publicDir;
  },
  writeBundle({ dir = '' }, files) {
    for (const name of Object.keys(files)) builtFiles.add(name);
    // File list of the previous build.
    const list = join(dir, 'service-worker.js');
    const previousList = existsSync(list) ? readFileSync(list, 'utf8') : '';
    const now = new Date();
    for (const name of readdirSync(join(dir, 'assets'))) {
      const file = join(dir, 'assets', name);
      if (previousList.includes(name)) utimesSync(file, now, now);
      else if (now.getTime() - statSync(file).mtimeMs > MONTH_MS) rmSync(file);
    }
  },
};
