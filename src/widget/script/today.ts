import { computed, ref } from 'vue';
import { usePage } from '@/engine/page';
import { formatDate } from './dates';

/** The current time in ms. It is updated every `ms`, and when the user comes back to the app. */
export function useNow(ms: number) {
  const page = usePage();
  const now = ref(Date.now());
  const update = () => {
    now.value = Date.now();
  };
  page.listen('resume', update);
  page.repeat(ms, update);
  return now;
}

const MINUTE_MS = 60_000;
/** Today's date, also after midnight. */
export function useToday() {
  const now = useNow(MINUTE_MS);
  return computed(() => formatDate(now.value, 'DATENO'));
}

/** A date that the user can choose: today, also after midnight, until he has chosen one. */
export function useDateOrToday() {
  const today = useToday();
  const chosen = ref('');
  const date = computed({
    get: () => chosen.value || today.value,
    set: newDate => {
      chosen.value = newDate;
    },
  });
  return { today, date };
}
