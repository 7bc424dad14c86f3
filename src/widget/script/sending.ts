import { ref } from 'vue';
import { restTaps } from '@/engine/taps';

/** What a button starts runs once at a time: `sending` is true until it has ended, and further taps do nothing meanwhile. */
export function useSending<Args extends unknown[]>(work: (...args: Args) => unknown) {
  const sending = ref(false);
  async function send(...args: Args) {
    if (sending.value) return;
    sending.value = true;
    try { await work(...args); } finally { sending.value = false; }
  }
  return { sending, send };
}

/**
 * The same for what takes a row out of a list; `work` also reads the list again. Until it stands its buttons rest,
 * and a moment longer: where the finger is there lies another row now.
 */
export const useRemoving = <Args extends unknown[]>(work: (...args: Args) => unknown) => useSending(async (...args: Args) => {
  await work(...args);
  restTaps();
});
