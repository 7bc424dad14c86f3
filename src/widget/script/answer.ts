import { computed, ref, shallowRef } from 'vue';
import { showToast } from '@/engine/dialogs';
import { tellFailure } from './url';

/**
 * What a page asks a server for when it opens, and again with `load`. Only the answer to the latest question counts.
 * `reply` keeps the last one that came; `failed` says that there is none to show, and `TryAgain` offers another try.
 */
export function useAnswer<Reply>(ask: () => Promise<Reply | undefined>) {
  const reply = shallowRef<Reply>();
  const failed = ref(false);
  let latest = 0;

  async function load() {
    const order = ++latest;
    failed.value = false;
    const answer = await tellFailure(ask);
    if (order !== latest) return;
    if (answer) reply.value = answer;
    failed.value = !reply.value;
  }
  void load();
  return { reply, failed, load };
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
  const granted = computed<Extract<Reply, { status: 200 }> | undefined>(before => answer.reply.value?.status === 200 ? answer.reply.value as Extract<Reply, { status: 200 }> : before);
  return { ...answer, granted };
}
