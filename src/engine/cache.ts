/** Name of the cache with the app's files, for opening offline. */
export const APP_CACHE = 'built';

interface Estimate extends StorageEstimate {
  usageDetails?: { caches?: number; serviceWorkerRegistrations?: number };
}

/**
 * Bytes that the app has stored on the phone. Browser caches, which hold the app's own files, don't count, except in
 * browsers that give no details.
 */
export async function getCacheSize() {
  const { usage = 0, usageDetails: { caches: cacheBytes = 0, serviceWorkerRegistrations: workerBytes = 0 } = {} } =
    ((await navigator.storage?.estimate?.()) as Estimate | undefined) ?? {};
  return usage - cacheBytes - workerBytes;
}

export async function clearCache() {
  if (!('caches' in globalThis)) return;
  await Promise.all((await caches.keys()).filter(name => name !== APP_CACHE).map(name => caches.delete(name)));
}
