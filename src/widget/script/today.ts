import { computed, ref, watch } from 'vue';
import { usePage } from '@/engine/page';
import { refreshPaths } from './auto-refresh';
import { formatDate } from './dates';
import type { AnyPath } from './url';

const getToday = () => formatDate(Date.now(), 'DATENO');
const MINUTE_MS = 60_000;

/** Today's date. When it changes, the given paths are read again. */
export function useTodayAndReload(...paths: AnyPath[]) {
  const page = usePage();
  const today = ref(getToday());
  const updateToday = () => {
    today.value = getToday();
  };
  page.listen('resume', updateToday);
  page.repeat(MINUTE_MS, updateToday);
  watch(today, () => refreshPaths(paths));
  return today;
}

/** A date that the user can choose: today, also after midnight, until he has chosen one. */
export function useDateOrToday() {
  const today = useTodayAndReload();
  const chosen = ref('');
  const date = computed({
    get: () => chosen.value || today.value,
    set: newDate => {
      chosen.value = newDate;
    },
  });
  return { today, date };
}
