import { showToast } from '@/engine/dialogs';
import { sendEvent } from '@/engine/events';

const READ_MS = 1000;

/** Ends the adding or deleting of a card: on success the page closes once its message can have been read. */
export async function endCardChange(reply: { status: number; msg: string } | undefined, failed: string, event: string, closeWin: () => void) {
  if (!reply) return;
  const done = reply.status === 200;
  showToast(done ? reply.msg : failed, 'middle');
  if (!done) return;
  await new Promise(resolve => { setTimeout(resolve, READ_MS); });
  sendEvent(event);
  closeWin();
}
