import { computed, type Ref, ref } from 'vue';
import { div, mul, sub } from '@/widget/script/money';

/** Red packets per yuan. */
export const RED_PACKETS_PER_YUAN = 100;
const MIN_RED_PACKETS = 1000, STEP = 100;

interface Limits { /** In yuan. */ price: string; /** Red packets owned, in yuan. */ ownedYuan?: string; /** Maximum number of red packets. */ maxRedPackets: number }

/** Number of red packets used as a discount: 0, or at least 1000 in steps of 100. Limited by the balance, the price and `maxRedPackets`. */
export function useDeduction(limits: Ref<Limits | undefined>) {
  const wantedCount = ref(MIN_RED_PACKETS);
  const maxCount = computed(() => {
    const { price, ownedYuan, maxRedPackets } = limits.value ?? { price: 0, maxRedPackets: 0 };
    return Math.floor(Math.min(Number(maxRedPackets) || 0, mul(ownedYuan, RED_PACKETS_PER_YUAN), mul(price, RED_PACKETS_PER_YUAN)) / STEP) * STEP;
  });
  const isAllowed = computed(() => maxCount.value >= MIN_RED_PACKETS);
  const used = computed(() => isAllowed.value ? Math.min(wantedCount.value, maxCount.value) : 0);
  const discountYuan = computed(() => div(used.value, RED_PACKETS_PER_YUAN));
  const total = computed(() => sub(limits.value?.price, discountYuan.value));

  const increase = () => { wantedCount.value = used.value ? Math.min(used.value + STEP, maxCount.value) : MIN_RED_PACKETS; };
  const decrease = () => { wantedCount.value = used.value > MIN_RED_PACKETS ? used.value - STEP : 0; };
  return { isAllowed, used, discountYuan, total, increase, decrease };
}
