import { vi } from 'vitest';

/** What waits for seconds waits a tenth as long in this test file. Toasts still show for two, and tests stay patient. */
export function hurry() {
  const { setTimeout: wait } = globalThis;
  vi.stubGlobal('setTimeout', (work: () => void, ms = 0) => wait(work, ms >= 1000 && ms < 10_000 && ms !== 2000 ? ms / 10 : ms));
}
export const seconds = (count: number) => new Promise(resolve => setTimeout(resolve, count * 1000));
