const MINUTE = 60, HOUR = 60 * MINUTE, DAY = 24 * HOUR;

/** How long an activity still goes on: 2天3时4分5秒. */
export function remainingText(seconds: number) {
  if (seconds <= 0) return '已过期';
  return `${Math.floor(seconds / DAY)}天${Math.floor(seconds % DAY / HOUR)}时${Math.floor(seconds % HOUR / MINUTE)}分${Math.floor(seconds % MINUTE)}秒`;
}
