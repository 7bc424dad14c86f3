/** What the browser keeps of this app besides its store, in bytes. */
export async function cacheSize() {
  const { usage = 0 } = await navigator.storage?.estimate?.() ?? {};
  return usage;
}

export async function clearCache() {
  if (!('caches' in globalThis)) return;
  await Promise.all((await caches.keys()).map(name => caches.delete(name)));
}
