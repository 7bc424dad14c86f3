import { ref, watch } from 'vue';
import { usePage } from '@/engine/page';
import { formatDate } from '@/widget/script/dates';
import { readAgain } from '@/widget/script/reading';
import type { AnyPath } from '@/widget/script/url';

const now = () => formatDate(Date.now(), 'DATENO');
const MINUTE_MS = 60_000;

/** The date, also of a page that stays open overnight. What these paths say of each day is read again on the next. */
export function useToday(...paths: AnyPath[]) {
  const page = usePage();
  const today = ref(now());
  const look = () => { today.value = now(); };
  page.listen('resume', look);
  page.repeat(MINUTE_MS, look);
  watch(today, () => readAgain(paths));
  return today;
}
