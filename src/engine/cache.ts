/** What the app itself consists of; without it no page opens offline. */
export const OWN_FILES = 'built';

interface Estimate extends StorageEstimate { usageDetails?: { caches?: number; serviceWorkerRegistrations?: number } }

/** What the browser keeps for this app besides its store and its own files, in bytes. Browsers that don't tell one from the other count all. */
export async function cacheSize() {
  const { usage = 0, usageDetails: { caches: files = 0, serviceWorkerRegistrations: keeper = 0 } = {} } = await navigator.storage?.estimate?.() as Estimate | undefined ?? {};
  return usage - files - keeper;
}

export async function clearCache() {
  if (!('caches' in globalThis)) return;
  await Promise.all((await caches.keys()).filter(name => name !== OWN_FILES).map(name => caches.delete(name)));
}
