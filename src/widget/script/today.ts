import { ref, watch } from 'vue';
import { usePage } from '@/engine/page';
import { refreshPaths } from '@/widget/script/auto-refresh';
import { formatDate } from '@/widget/script/dates';
import type { AnyPath } from '@/widget/script/url';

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
