import { vi } from 'vitest';
import type { HttpFailure } from '@/engine/http';

/** Console warnings and errors of the running test, which fail it. */
export const consoleMessages: string[] = [];

/** Replaces `console.warn` and `console.error`. */
export function recordMessage(...words: unknown[]) {
  // Only simulated failures leave a request without a reply.
  if ((words[1] as Partial<HttpFailure> | undefined)?.isUnanswered) return;
  consoleMessages.push(words.slice(0, 2).map(String).join(' '));
}

/** Waits until this page has crashed. Its crashes until then don't fail the test. */
export async function expectCrash(page: string) {
  const isCrash = (message: string) => message.startsWith(`${page}:`);
  await vi.waitUntil(() => consoleMessages.some(isCrash));
  consoleMessages.splice(0, Infinity, ...consoleMessages.filter(message => !isCrash(message)));
}
