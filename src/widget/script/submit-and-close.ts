import { showToast } from '@/engine/dialogs';
import { sendEvent } from '@/engine/events';
import { usePage } from '@/engine/page';
import { pauseSpinnersUntil } from '@/engine/wait-for-user';
import { useSubmit } from './submit';

interface SaveReply {
  status: number;
  msg: string;
}

interface SaveOptions {
  /** Event for other pages after a success. */
  event?: string;
  /** Success message, instead of the server's. */
  successText?: string;
  /** Text for a refusal without a reason. */
  refusalText?: string;
  /** Waits a second before closing, so that the message can be read. */
  closesLater?: boolean;
  /** Leaves the page after a success, instead of closing its window. */
  leavePage?: () => unknown;
}

const READ_MS = 1000;

/**
 * Submits a page: `submitForm` checks and sends, the reply is shown in a toast, and after a success the page closes. If
 * `submitForm` gives `undefined` (not sent, or no reply), the page stays.
 */
export function useSubmitAndClose<Args extends unknown[]>(
  submitForm: (...args: Args) => Promise<SaveReply | void>,
  { event, successText, refusalText, closesLater, leavePage }: SaveOptions = {},
) {
  const page = usePage();
  const { isSubmitting, submit } = useSubmit(async (...args: Args) => {
    const reply = await submitForm(...args);
    if (!reply) return;
    const isDone = reply.status === 200;
    const message = isDone ? (successText ?? reply.msg) : reply.msg || refusalText;
    if (message) showToast(message, 'middle');
    if (!isDone) return;
    if (closesLater)
      await pauseSpinnersUntil(
        new Promise(resolve => {
          setTimeout(resolve, READ_MS);
        }),
      );
    if (event) sendEvent(event);
    page.bindCallback(leavePage ?? page.closeWin)();
  });
  return { isSubmitting, save: submit };
}
