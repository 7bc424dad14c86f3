/**
 * Service worker: caches the built files, so that pages open at once and offline. Server replies and web pages in
 * frames aren't cached.
 */
import { APP_CACHE } from './engine/cache';

interface ExtendableEvent extends Event {
  waitUntil: (work: Promise<unknown>) => void;
}
interface FetchEvent extends ExtendableEvent {
  request: Request;
  respondWith: (response: Promise<Response>) => void;
}
declare const self: {
  /** List of the built files, inserted by the build. `revision`: for files without a hash in their names. */
  __WB_MANIFEST: { url: string; revision: string | null }[];
  clients: { claim: () => Promise<void> };
  addEventListener: ((type: 'install' | 'activate', listener: (event: ExtendableEvent) => void) => void) &
    ((type: 'fetch', listener: (event: FetchEvent) => void) => void);
};

/** Each file's path, and its key in the cache. */
const cacheKeys = new Map(
  self.__WB_MANIFEST.map(({ url, revision }) => [`/${url}`, revision ? `/${url}?${revision}` : `/${url}`]),
);
const openCache = () => caches.open(APP_CACHE);
/** A file from the cache. If reading the cache fails, it counts as missing. */
const readCached = (key: string) =>
  openCache()
    .then(cache => cache.match(key, { ignoreVary: true }))
    .catch(() => undefined);

/** How many files are downloaded at a time. More would slow down the user's requests. */
const PARALLEL_DOWNLOADS = 3;
async function cacheAllFiles() {
  const cache = await openCache();
  const remaining = [...cacheKeys.values()];
  await Promise.all(
    Array.from({ length: PARALLEL_DOWNLOADS }, async () => {
      for (let file = remaining.shift(); file; file = remaining.shift())
        if (!(await readCached(file))) await cache.add(file);
    }),
  );
}

async function deleteOldFiles() {
  const cache = await openCache();
  const current = new Set(cacheKeys.values());
  const old = (await cache.keys()).filter(({ url }) => !current.has(url.slice(location.origin.length)));
  await Promise.all(old.map(file => cache.delete(file)));
}

/** The page without its `<html>` tag, which holds the host's settings. If the rest is equal, it is the same version. */
const withoutSettings = (html: string) => html.replace(/<html[^>]*>/, '');
async function updateCachedPage(response: Response) {
  const key = cacheKeys.get('/index.html')!;
  const old = await readCached(key);
  if (old && withoutSettings(await old.text()) === withoutSettings(await response.clone().text()))
    await (await openCache()).put(key, response);
}

/** After this time without a response, the cached page is shown. */
const NETWORK_TIMEOUT_MS = 2000;
async function fetchPage(event: FetchEvent) {
  const fromNetwork = fetch(event.request).then(
    response => (response.ok ? response : undefined),
    () => undefined,
  );
  event.waitUntil(
    fromNetwork
      .then(response => response && updateCachedPage(response.clone()))
      .catch(() => {
        /* The next start tries again. */
      }),
  );
  const timeout = new Promise<undefined>(resolve => setTimeout(resolve, NETWORK_TIMEOUT_MS));
  return (
    (await Promise.race([fromNetwork, timeout])) ??
    (await readCached(cacheKeys.get('/index.html')!)) ??
    (await fromNetwork) ??
    Response.error()
  );
}

self.addEventListener('install', event => event.waitUntil(cacheAllFiles()));
// A new version takes over once no window of the old one is open, so a running app never loses its files.
self.addEventListener('activate', event => event.waitUntil(deleteOldFiles().finally(() => self.clients.claim())));
self.addEventListener('fetch', event => {
  const { request } = event;
  const { origin, pathname } = new URL(request.url);
  if (origin !== location.origin || request.method !== 'GET') return;
  if (request.mode === 'navigate') {
    if (pathname === '/' && request.destination === 'document') event.respondWith(fetchPage(event));
  } else if (cacheKeys.has(pathname) || pathname.startsWith('/assets/')) {
    // Also serves files of a newer version that a window runs.
    event.respondWith(readCached(cacheKeys.get(pathname) ?? pathname).then(file => file ?? fetch(request)));
  }
});
