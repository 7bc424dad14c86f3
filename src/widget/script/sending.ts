import { ref } from 'vue';
import { restTaps } from '@/engine/taps';

let troubles = 0;
/** A request got no answer, or a refusal: what its page shows may be wrong now. */
export const noteTrouble = () => { troubles++; };

/**
 * What a button starts runs once at a time: `sending` is true until it has ended, and further taps do nothing meanwhile.
 * `again` reads what the page shows: it runs after no answer and after a refusal, so that the next tap isn't told the opposite.
 */
export function useSending<Args extends unknown[]>(work: (...args: Args) => unknown, again?: () => unknown) {
  const sending = ref(false);
  async function send(...args: Args) {
    if (sending.value) return;
    sending.value = true;
    const before = troubles;
    try {
      await work(...args);
      if (troubles !== before) await again?.();
    } finally { sending.value = false; }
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
