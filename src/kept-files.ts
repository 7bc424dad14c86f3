import { OWN_FILES } from './engine/cache';

/**
 * Runs in the browser beside the app and keeps the built files on the phone, so that every page opens at once and also
 * without a network. What the servers answer is never kept, and web pages in frames go their own way.
 */

interface Task extends Event { waitUntil: (work: Promise<unknown>) => void }
interface Asked extends Task { request: Request; respondWith: (answer: Promise<Response>) => void }
declare const self: {
  /** The build puts the list in place. Files whose names don't change with what they hold have a revision. */
  __WB_MANIFEST: { url: string; revision: string | null }[];
  clients: { claim: () => Promise<void> };
  addEventListener: ((type: 'install' | 'activate', listener: (event: Task) => void) => void) & ((type: 'fetch', listener: (event: Asked) => void) => void);
};

/** Under which address each file of this version is kept. */
const files = new Map(self.__WB_MANIFEST.map(({ url, revision }) => [`/${url}`, revision ? `/${url}?${revision}` : `/${url}`]));
const keep = () => caches.open(OWN_FILES);
/** Some browsers now and then fail to look into what they keep. Then it counts as not there. */
const kept = (address: string) => keep().then(built => built.match(address, { ignoreVary: true })).catch(() => undefined);

/** Few at a time, since the user is waiting for other things. What an earlier try or version has brought is not fetched again. */
const AT_A_TIME = 3;
async function fetchAll() {
  const built = await keep();
  const left = [...files.values()];
  await Promise.all(Array.from({ length: AT_A_TIME }, async () => {
    for (let file = left.shift(); file; file = left.shift()) if (!await kept(file)) await built.add(file);
  }));
}

async function dropOld() {
  const built = await keep();
  const current = new Set(files.values());
  const old = (await built.keys()).filter(({ url }) => !current.has(url.slice(location.origin.length)));
  await Promise.all(old.map(file => built.delete(file)));
}

/** The host writes its settings into the page's first tag. A page of another version has other files, and is kept with them. */
const withoutSettings = (page: string) => page.replace(/<html[^>]*>/, '');
async function keepSettings(newest: Response) {
  const address = files.get('/index.html')!, old = await kept(address);
  if (old && withoutSettings(await old.text()) === withoutSettings(await newest.clone().text())) await (await keep()).put(address, newest);
}

/** A start brings the newest version, but doesn't wait long for it. */
const START_MS = 2000;
async function start(event: Asked) {
  const newest = fetch(event.request).then(answer => answer.ok ? answer : undefined, () => undefined);
  event.waitUntil(newest.then(answer => answer && keepSettings(answer.clone())).catch(() => { /* The next start tries again. */ }));
  const late = new Promise<undefined>(resolve => setTimeout(resolve, START_MS));
  return await Promise.race([newest, late]) ?? await kept(files.get('/index.html')!) ?? await newest ?? Response.error();
}

self.addEventListener('install', event => event.waitUntil(fetchAll()));
// A new version takes over once no window of the old one is open, so a running app never loses its files.
self.addEventListener('activate', event => event.waitUntil(dropOld().finally(() => self.clients.claim())));
self.addEventListener('fetch', event => {
  const { request } = event;
  const { origin, pathname } = new URL(request.url);
  if (origin !== location.origin || request.method !== 'GET') return;
  if (request.mode === 'navigate') {
    if (pathname === '/' && request.destination === 'document') event.respondWith(start(event));
  } else if (files.has(pathname) || pathname.startsWith('/assets/')) {
    // A window that has started with a newer version finds its files here too.
    event.respondWith(kept(files.get(pathname) ?? pathname).then(file => file ?? fetch(request)));
  }
});
