import { randomUUID } from 'node:crypto';
import { readFile } from 'node:fs/promises';
import { promisify } from 'node:util';
import { brotliCompress } from 'node:zlib';
import { serveStatic } from '@hono/node-server/serve-static';
import { type Context, Hono, type Next } from 'hono';
import { compress } from 'hono/compress';
import { getCookie, setCookie } from 'hono/cookie';
import { apiProxy } from './app';
import { proxyChargingPages } from './charging';
import { addSettings, createPageHeaders } from './index-page';

const YEAR_S = 31_536_000;

const compressWithBrotli = promisify(brotliCompress);
/** Built scripts and styles, compressed, by path. Their names contain a hash of the content, so they never change. */
const brotliFiles = new Map<string, Promise<Uint8Array<ArrayBuffer>>>();
async function compressOnce(path: string, file: ArrayBuffer) {
  const compressed =
    brotliFiles.get(path) ?? compressWithBrotli(file).then(compressedFile => new Uint8Array(compressedFile));
  brotliFiles.set(path, compressed);
  try {
    return await compressed;
  } catch (error) {
    brotliFiles.delete(path);
    throw error;
  }
}

/** Sends scripts and styles with brotli, which makes them a tenth smaller than gzip but takes long: so only once. */
async function sendWithBrotli(c: Context, next: Next) {
  await next();
  const { path, method } = c.req;
  const acceptsBrotli = /\bbr\b/.test(c.req.header('Accept-Encoding') ?? '');
  if (!acceptsBrotli || method !== 'GET' || c.res.status !== 200 || !/\.(js|css)$/.test(path)) return;
  c.res = new Response(await compressOnce(path, await c.res.arrayBuffer()), c.res);
  c.res.headers.delete('Content-Length');
  c.res.headers.set('Content-Encoding', 'br');
  c.res.headers.append('Vary', 'Accept-Encoding');
}

/**
 * Cookie by which a load balancer leads a phone to the same host each time: only that one recognises the phone's repeated
 * requests. An IP address changes with the network.
 */
const BALANCER_COOKIE = 'phone';

/** Serves the built app and the API proxy. */
export function createHostApp(folder: string) {
  const site = new Hono();
  site.use(compress());
  // Before the app's own files: the provider's have the same paths.
  site.use(proxyChargingPages);
  site.use('/assets/*', sendWithBrotli);
  async function sendIndexPage(c: Context) {
    if (!getCookie(c, BALANCER_COOKIE))
      setCookie(c, BALANCER_COOKIE, randomUUID(), { maxAge: YEAR_S, httpOnly: true, sameSite: 'Lax' });
    const html = await readFile(`${folder}/index.html`, 'utf8');
    return c.html(addSettings(html), 200, createPageHeaders(html));
  }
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
