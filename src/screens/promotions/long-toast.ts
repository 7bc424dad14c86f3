import { showToast } from '@/engine/dialogs';

/** Shows a message in the middle of the screen for 4 s. */
export const showLongToast = (text: string) => showToast(text, 'middle', 4000);
/** Shows why the server refused, if it did, and returns the reply. */
export function withRefusalShown<Reply extends { status: number; msg: string }>(reply: Reply | undefined) {
  if (reply && reply.status !== 200 && reply.msg) showLongToast(reply.msg);
  return reply;
}
