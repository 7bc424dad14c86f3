import type { Win } from './windows';

/**
 * Once the user has left a window, an answer that it still waits for opens no other.
 * Code can't tell which page it belongs to. But what a tap starts belongs to the window on top, and all else says here for whom it works.
 * What goes on after a timer or a lazy import of its own gets past this: there a page asks by itself whether it is still open.
 */
interface Work { for?: Win; isLate: boolean }
const ofUser: Work = { isLate: false };
let now = ofUser;

export const isLate = () => now.isLate;
export const worksFor = () => now.for;

export function workFor<Result>(win: Win, work: () => Result) {
  const before = now;
  now = { for: win, isLate: false };
  try { return work(); } finally { now = before; }
}

/** More promises than a page has between an answer and what it opens. All are kept before the next tap can come. */
const PROMISES = 20;
/** What follows an answer works for the window that asked. */
export async function answerFor(win: Win | undefined, late: boolean) {
  const own = now = { for: win, isLate: late };
  for (let kept = 0; kept < PROMISES; kept++) await undefined;
  if (now === own) now = ofUser;
}
