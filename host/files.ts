import type { Context } from 'hono';
import { forward } from './forward';
import { setting } from './settings';

/** A page may read another server's file only if that server allows it. The host may, and carries those of the hosts that the setting names. */
export async function carryFile(c: Context) {
  const { url = '' } = c.req.query();
  const hosts = setting('VITE_FILE_HOSTS')?.split(/[\s,]+/) ?? [];
  if (c.req.method !== 'GET' || !URL.canParse(url) || !hosts.includes(new URL(url).host)) return c.notFound();
  // The browser comes back with the next address, which has to be one of these as well.
  return forward(c, new URL(url), (_, address, location) => `/files/?${new URLSearchParams({ url: new URL(location, address).href })}`);
}
