import { ref } from 'vue';
import { usePage } from '@/engine/page';

/** More than a tall tablet shows at once, with four in a row. */
const STEP = 100;
const NEAR_END_PX = 400;
/** How many rows to draw of lists that come whole and may be long: 100, and more as the user scrolls near the end. */
export function useShownCount() {
  const count = ref(STEP);
  usePage().onBottom(NEAR_END_PX, () => {
    count.value += STEP;
  });
  return count;
}
