import { computed, type Ref, ref } from 'vue';
import { div, mul, sub } from '@/widget/script/money';

export const RED_PACKETS_PER_YUAN = 100;
const MIN_RED_PACKETS = 1000;
const STEP = 100;

interface Limits {
  /** In yuan. */ price: string;
  /** Red packets owned, in yuan. */ ownedYuan?: string;
  /** Maximum number of red packets. */ maxRedPackets: number;
}

/**
 * Number of red packets used as a discount: 0, or at least 1000 in steps of 100. Limited by the balance, the price and
 * `maxRedPackets`.
 */
export function useRedPacketDiscount(limits: Ref<Limits | undefined>) {
  const wantedCount = ref(MIN_RED_PACKETS);
  const maxCount = computed(() => {
    const { price, ownedYuan, maxRedPackets } = limits.value ?? { price: 0, maxRedPackets: 0 };
    return (
      Math.floor(
        Math.min(Number(maxRedPackets) || 0, mul(ownedYuan, RED_PACKETS_PER_YUAN), mul(price, RED_PACKETS_PER_YUAN)) /
          STEP,
      ) * STEP
    );
  });
  const canUseRedPackets = computed(() => maxCount.value >= MIN_RED_PACKETS);
  const usedCount = computed(() => (canUseRedPackets.value ? Math.min(wantedCount.value, maxCount.value) : 0));
  const discountYuan = computed(() => div(usedCount.value, RED_PACKETS_PER_YUAN));
  const totalYuan = computed(() => sub(limits.value?.price, discountYuan.value));

  const increase = () => {
    wantedCount.value = usedCount.value ? Math.min(usedCount.value + STEP, maxCount.value) : MIN_RED_PACKETS;
  };
  const decrease = () => {
    wantedCount.value = usedCount.value > MIN_RED_PACKETS ? usedCount.value - STEP : 0;
  };
  return { canUseRedPackets, usedCount, discountYuan, totalYuan, increase, decrease };
}
