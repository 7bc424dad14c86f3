import { showToast } from '@/engine/dialogs';
import { sendEvent } from '@/engine/events';
import { usePage } from '@/engine/page';
import { useSending } from './sending';

interface Answer { status: number; msg: string }

interface Ending {
  /** Tells the other pages what has changed. */
  event?: string;
  /** Said after a success, in place of the server's words. */
  saved?: string;
  /** Said after a refusal without a reason. */
  refused?: string;
  /** The page stays for a moment, so that its message can be read there. */
  lingers?: boolean;
  /** In place of closing the page's window. */
  leave?: () => unknown;
}

const READ_MS = 1000;

/**
 * What ends a page: `ask` checks and sends, the answer is told, and after a success the other pages hear of it and this one closes.
 * An `ask` that settles with nothing has sent nothing or got no answer; the page then stays as it is.
 */
export function useSaving<Args extends unknown[]>(ask: (...args: Args) => Promise<Answer | void>, { event, saved, refused, lingers, leave }: Ending = {}) {
  const page = usePage();
  const { sending, send } = useSending(async (...args: Args) => {
    const answer = await ask(...args);
    if (!answer) return;
    const done = answer.status === 200;
    const told = done ? saved ?? answer.msg : answer.msg || refused;
    if (told) showToast(told, 'middle');
    if (!done) return;
    if (lingers) await new Promise(resolve => { setTimeout(resolve, READ_MS); });
    if (event) sendEvent(event);
    page.whileOpen(leave ?? page.closeWin)();
  });
  return { sending, save: send };
}
