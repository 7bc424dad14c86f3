import { expect, test } from 'vitest';
import { getCacheSize } from './cache';

test.each([
  [{ usage: 9_000_000, usageDetails: { caches: 6_000_000, serviceWorkerRegistrations: 1_000_000 } }, 2_000_000],
  // The browser tells only the sum.
  [{ usage: 7_000_000 }, 0],
])("of the stored data %o, %i bytes aren't the app's own files", async (estimate, otherBytes) => {
  Object.defineProperty(navigator, 'storage', { configurable: true, value: { estimate: async () => estimate } });
  expect(await getCacheSize()).toBe(otherBytes);
});
