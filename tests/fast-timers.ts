import { vi } from 'vitest';

/**
 * Makes timers from 1 s to less than 10 s run ten times faster in the test file that calls this, also those of
 * `waitSeconds`. Timers of 2 s, which toasts use, stay as they are.
 */
export function speedUpTimers() {
  const { setTimeout: originalSetTimeout } = globalThis;
  vi.stubGlobal('setTimeout', (work: () => void, ms = 0) =>
    originalSetTimeout(work, ms >= 1000 && ms < 10_000 && ms !== 2000 ? ms / 10 : ms),
  );
}
export const waitSeconds = (count: number) => new Promise(resolve => setTimeout(resolve, count * 1000));
