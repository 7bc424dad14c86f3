import { readFile } from 'node:fs/promises';
import { serveStatic } from '@hono/node-server/serve-static';
import { type Context, Hono } from 'hono';
import { compress } from 'hono/compress';
import { apiProxy } from './app';
import { proxyChargingPages } from './charging';
import { withSettings } from './index-page';

const YEAR_S = 31_536_000;

/** Serves the built app and the API proxy. */
export function createHostApp(folder: string) {
  const site = new Hono();
  site.use(compress());
  site.use(proxyChargingPages);
  const sendIndexPage = async (c: Context) =>
    c.html(withSettings(await readFile(`${folder}/index.html`, 'utf8')), 200, { 'Cache-Control': 'no-cache' });
  site.get('/', sendIndexPage).get('/index.html', sendIndexPage);
  site.use(
    serveStatic({
      root: folder,
      // Names in `assets` contain a hash of the content, so these files can be cached for good.
      onFound: (path, c) =>
        c.header('Cache-Control', path.includes('assets') ? `public, max-age=${YEAR_S}, immutable` : 'no-cache'),
    }),
  );
  site.route('/', apiProxy);
  return site;
}
