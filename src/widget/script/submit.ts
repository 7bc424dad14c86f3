import { ref } from 'vue';
import { pauseTaps } from '@/engine/tap-pause';

/** Runs a button's action once at a time: `isSubmitting` is true until it ends, and further taps are ignored. */
export function useSubmit<Args extends unknown[]>(action: (...args: Args) => unknown) {
  const isSubmitting = ref(false);
  async function submit(...args: Args) {
    if (isSubmitting.value) return;
    isSubmitting.value = true;
    try {
      await action(...args);
    } finally {
      isSubmitting.value = false;
    }
  }
  return { isSubmitting, submit };
}

/**
 * `useSubmit` for actions on a row after which the rows move, such as deleting it; `action` also reloads the list, and
 * asks the user first if need be. Afterwards taps pause for a moment, as another row has moved under the finger.
 */
export const useRowAction = <Args extends unknown[]>(action: (...args: Args) => unknown) =>
  useSubmit(async (...args: Args) => {
    await action(...args);
    pauseTaps();
  });
