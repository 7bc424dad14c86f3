import { computed, type Ref, ref } from 'vue';
import { div, mul, sub } from '@/widget/script/money';

/** Red packets to a yuan. */
export const PER_YUAN = 100;
const LEAST = 1000, STEP = 100;

interface Limits { /** In yuan. */ price: string; /** What the user has, in yuan. */ owned?: string; /** The most that may be used, as a count. */ allowed: number }

/** How many red packets are taken off a price: none, or 1000 and more in hundreds. Never more than the user has or than the price is. */
export function useDeduction(limits: Ref<Limits | undefined>) {
  const wanted = ref(LEAST);
  const most = computed(() => {
    const { price, owned, allowed } = limits.value ?? { price: 0, allowed: 0 };
    return Math.floor(Math.min(Number(allowed) || 0, mul(owned, PER_YUAN), mul(price, PER_YUAN)) / STEP) * STEP;
  });
  const isAllowed = computed(() => most.value >= LEAST);
  const used = computed(() => isAllowed.value ? Math.min(wanted.value, most.value) : 0);
  const yuan = computed(() => div(used.value, PER_YUAN));
  const total = computed(() => sub(limits.value?.price, yuan.value));

  const add = () => { wanted.value = used.value ? Math.min(used.value + STEP, most.value) : LEAST; };
  const min = () => { wanted.value = used.value > LEAST ? used.value - STEP : 0; };
  return { isAllowed, used, yuan, total, add, min };
}
