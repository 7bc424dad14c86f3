import { computed, ref } from 'vue';
import { pauseTaps } from '@/engine/tap-pause';
import { isWaitingForUser } from '@/engine/wait-for-user';

/**
 * Runs a button's action once at a time: further taps are ignored until it ends. `isSubmitting` is true meanwhile,
 * except while the user reads a message or makes a choice.
 */
export function useSubmit<Args extends unknown[]>(action: (...args: Args) => unknown) {
  const isRunning = ref(false);
  const isSubmitting = computed(() => isRunning.value && !isWaitingForUser.value);
  async function submit(...args: Args) {
    if (isRunning.value) return;
    isRunning.value = true;
    try {
      await action(...args);
    } finally {
      isRunning.value = false;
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
