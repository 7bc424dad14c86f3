import { computed, ref, shallowRef } from 'vue';
import { showToast } from '@/engine/dialogs';
import { forTap, tellFailure } from './url';

/**
 * What a page asks a server for when it opens, and again with `load`. Only the answer to the latest question counts.
 * `reply` keeps the last one that came; `failed` says that there is none to show, and `TryAgain` offers another try.
 * `renew` is for what a tap has changed or tried to: what was known before doesn't outlive a missing answer.
 */
export function useAnswer<Reply>(ask: () => Promise<Reply | undefined>) {
  const reply = shallowRef<Reply>();
  const failed = ref(false);
  let latest = 0;

  async function read(keepsOld: boolean) {
    const order = ++latest;
    const tell = forTap('NO', {});
    failed.value = false;
    const answer = await tellFailure(ask);
    if (order !== latest) return;
    if (answer || !keepsOld) reply.value = answer;
    failed.value = !reply.value;
    // What is still there isn't new, as whoever has tapped for it would think.
    if (!answer && reply.value) tell();
  }
  const load = () => read(true);
  const renew = () => read(false);
  void load();
  return { reply, failed, load, renew };
}

/** The reply if the server gave what was asked for. Of a refusal the user hears the reason. */
export function given<Reply extends { status: number; msg?: string }>(reply: Reply | undefined, place: 'middle' | 'bottom' = 'middle') {
  if (reply?.status === 200) return reply as Extract<Reply, { status: 200 }>;
  if (reply?.msg) showToast(reply.msg, place);
  return undefined;
}

/**
 * The same for a page that only stands with a yes: `granted` is the last one that came, and a refusal is told in a toast.
 * `reply` without `granted` means that there is nothing to show.
 */
export function useGranted<Reply extends { status: number; msg: string }>(ask: () => Promise<Reply | undefined>, place: 'middle' | 'bottom' = 'middle') {
  const answer = useAnswer(async () => {
    const reply = await ask();
    given(reply, place);
    return reply;
  });
  const granted = computed<Extract<Reply, { status: 200 }> | undefined>(before => {
    if (answer.reply.value?.status === 200) return answer.reply.value as Extract<Reply, { status: 200 }>;
    return answer.failed.value ? undefined : before;
  });
  return { ...answer, granted };
}
