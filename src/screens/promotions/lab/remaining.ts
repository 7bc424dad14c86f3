/*
 * Turns a number of seconds into the text of a countdown, or into a fixed text once the time is
 * up.
 */
import { splitDuration } from '@/widget/script/countdown';

/** Formats the remaining time: 2天3时4分5秒. */
export function formatRemaining(secondsLeft: number) {
  // Zero and negative values end here, so splitDuration gets only positive ones.
  if (secondsLeft <= 0) return '已过期';
  const { days, hours, minutes, seconds } = splitDuration(secondsLeft);
  return `${days}天${hours}时${minutes}分${seconds}秒`;
}
