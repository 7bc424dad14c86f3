import { vi } from 'vitest';

/**
 * Timers of 1 to 10 s run ten times faster in this test file, except those of 2 s (toasts). `waitSeconds` waits in real time, and is sped up
 * too.
 */
export function speedUpTimers() {
  const { setTimeout: originalSetTimeout } = globalThis;
  vi.stubGlobal('setTimeout', (work: () => void, ms = 0) => originalSetTimeout(work, ms >= 1000 && ms < 10_000 && ms !== 2000 ? ms / 10 : ms));
}
export const waitSeconds = (count: number) => new Promise(resolve => setTimeout(resolve, count * 1000));
