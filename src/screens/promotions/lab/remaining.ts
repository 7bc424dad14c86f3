const MINUTE_S = 60, HOUR_S = 60 * MINUTE_S, DAY_S = 24 * HOUR_S;

/** Formats the remaining time: 2天3时4分5秒. */
export function formatRemaining(seconds: number) {
  if (seconds <= 0) return '已过期';
  return `${Math.floor(seconds / DAY_S)}天${Math.floor(seconds % DAY_S / HOUR_S)}时${Math.floor(seconds % HOUR_S / MINUTE_S)}分${Math.floor(seconds % MINUTE_S)}秒`;
}
