import type { Context } from 'hono';
import { forward } from './forward';
import { setting } from './settings';

/** Proxy for files that CORS would keep from pages. Only hosts in VITE_FILE_HOSTS are allowed. */
export async function proxyFile(c: Context) {
  const { url = '' } = c.req.query();
  const hosts = setting('VITE_FILE_HOSTS')?.split(/[\s,]+/) ?? [];
  if (c.req.method !== 'GET' || !URL.canParse(url) || !hosts.includes(new URL(url).host)) return c.notFound();
  // Redirects lead through this proxy too, so that their host is checked as well.
  return forward(
    c,
    new URL(url),
    (_, requestedUrl, location) => `/files/?${new URLSearchParams({ url: new URL(location, requestedUrl).href })}`,
  );
}
