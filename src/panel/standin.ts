import { onScopeDispose } from 'vue';
import { sendEvent } from '@/engine/events';
import { readAllAgain } from '@/widget/script/reading';

/** Tells the stand-in servers something, or asks them. Real servers have no such address, and nothing comes back. */
export async function ask<Answer>(what: string, words?: object) {
  const answer = await fetch(`/standin/${what}`, words && { method: 'POST', body: JSON.stringify(words) }).catch(() => undefined);
  return answer?.ok ? await answer.json() as Answer : undefined;
}

/** What the servers have has changed beside the phone, money too: all open pages read again. */
export function tellPages() {
  readAllAgain();
  sendEvent('PAYOK');
}

const EVERY_MS = 3000;
/** Looks now and then, as long as the panel stands. */
export function keepLooking(look: () => unknown) {
  void look();
  const timer = setInterval(look, EVERY_MS);
  onScopeDispose(() => clearInterval(timer));
}
