import { ref, shallowRef } from 'vue';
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
