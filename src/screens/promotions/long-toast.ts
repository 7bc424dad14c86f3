import { showToast } from '@/engine/dialogs';

/** Shows a message in the middle of the screen for 4 s. */
export const showLongToast = (text: string) => showToast(text, 'middle', 4000);
/** Shows why the server refused, if it did. */
export const showRefusal = ({ status, msg }: { status: number; msg: string }) => {
  if (status !== 200 && msg) showLongToast(msg);
};
