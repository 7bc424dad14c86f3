import { serveStatic } from '@hono/node-server/serve-static';
import { Hono } from 'hono';
import { compress } from 'hono/compress';
import { app } from './app';

const YEAR_S = 31_536_000;

/** The built app and, behind it, the servers. */
export function siteFrom(folder: string) {
  const site = new Hono();
  site.use(compress());
  site.use(serveStatic({
    root: folder,
    // The names of built files change with what they hold, but for those of the page itself and the drawings.
    onFound: (path, c) => c.header('Cache-Control', path.includes('assets') ? `public, max-age=${YEAR_S}, immutable` : 'no-cache'),
  }));
  site.route('/', app);
  return site;
}
