import { showToast } from '@/engine/dialogs';
import { sendEvent } from '@/engine/events';

/** Every change of a password ends the same way: the reason shows, and only a success closes the page. */
export function endChange(reply: { status: number; msg: string } | undefined, closeWin: () => void) {
  if (!reply) return;
  showToast(reply.msg, 'middle');
  if (reply.status !== 200) return;
  sendEvent('setSuccess');
  closeWin();
}
