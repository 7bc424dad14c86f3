/** Name of the cache with the app's files, for opening offline. */
export const APP_CACHE = 'built';

interface Estimate extends StorageEstimate {
  usageDetails?: { caches?: number; serviceWorkerRegistrations?: number };
}

/**
 * Bytes that the app has stored on the phone, besides its own files. Some browsers tell only the sum of both, so there
 * it is 0: after clearing, the own files remain.
 */
export async function getCacheSize() {
  const { usage = 0, usageDetails } = ((await navigator.storage?.estimate?.()) as Estimate | undefined) ?? {};
  if (!usageDetails) return 0;
  const { caches: cacheBytes = 0, serviceWorkerRegistrations: workerBytes = 0 } = usageDetails;
  return usage - cacheBytes - workerBytes;
}

/** Whether the host has a newer build of the app than the one that runs; `undefined` if it doesn't respond. */
export async function hasNewBuild() {
  const page = await fetch('/', { cache: 'no-store' }).catch(() => undefined);
  if (!page?.ok) return undefined;
  const { pathname } = new URL(document.querySelector<HTMLScriptElement>('script[type=module]')!.src);
  return !(await page.text()).includes(pathname);
}

export async function clearCache() {
  if (!('caches' in globalThis)) return;
  await Promise.all((await caches.keys()).filter(name => name !== APP_CACHE).map(name => caches.delete(name)));
}
