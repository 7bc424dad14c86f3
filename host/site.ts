import { readFile } from 'node:fs/promises';
import { serveStatic } from '@hono/node-server/serve-static';
import { type Context, Hono } from 'hono';
import { compress } from 'hono/compress';
import { app } from './app';
import { carryPartner } from './charging';
import { withSettings } from './page';

const YEAR_S = 31_536_000;

/** The built app and, behind it, the servers. */
export function siteFrom(folder: string) {
  const site = new Hono();
  site.use(compress());
  site.use(carryPartner);
  const page = async (c: Context) => c.html(withSettings(await readFile(`${folder}/index.html`, 'utf8')), 200, { 'Cache-Control': 'no-cache' });
  site.get('/', page).get('/index.html', page);
  site.use(serveStatic({
    root: folder,
    // The names of built files change with what they hold, but for those of the page itself and the drawings.
    onFound: (path, c) => c.header('Cache-Control', path.includes('assets') ? `public, max-age=${YEAR_S}, immutable` : 'no-cache'),
  }));
  site.route('/', app);
  return site;
}
