import { ref } from 'vue';
import { usePage } from '@/engine/page';

/** Counts seconds down to 0, then calls `onEnd`. It goes by the clock, since timers stop while the phone sleeps. */
export function useCountdown(onEnd?: () => unknown) {
  const page = usePage();
  const secondsLeft = ref(0);
  let stopTimer = () => {};
  function start(seconds: number) {
    stopTimer();
    const endTime = Date.now() + seconds * 1000;
    secondsLeft.value = Math.max(0, seconds);
    stopTimer = page.repeat(1000, () => {
      secondsLeft.value = Math.max(0, Math.round((endTime - Date.now()) / 1000));
      if (secondsLeft.value) return;
      stopTimer();
      onEnd?.();
    });
  }
  function stop() {
    stopTimer();
    secondsLeft.value = 0;
  }
  return { secondsLeft, start, stop };
}

const MINUTE_S = 60;
const HOUR_S = 60 * MINUTE_S;
const DAY_S = 24 * HOUR_S;
/** Splits a time into whole days, hours, minutes and seconds. */
export const splitDuration = (seconds: number) => ({
  days: Math.floor(seconds / DAY_S),
  hours: Math.floor((seconds % DAY_S) / HOUR_S),
  minutes: Math.floor((seconds % HOUR_S) / MINUTE_S),
  seconds: Math.floor(seconds % MINUTE_S),
});

/** Formats the remaining time: 2天3时4分5秒, or 已过期 if none is left. */
export function formatRemaining(secondsLeft: number) {
  if (secondsLeft <= 0) return '已过期';
  const { days, hours, minutes, seconds } = splitDuration(secondsLeft);
  return `${days}天${hours}时${minutes}分${seconds}秒`;
}
