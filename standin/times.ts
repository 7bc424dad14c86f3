/** Times as the servers write them, and the lengths of time for reckoning with them. */
export const SECOND_MS = 1000;
export const MINUTE_MS = 60 * SECOND_MS;
export const HOUR_MS = 60 * MINUTE_MS;
export const DAY_MS = 24 * HOUR_MS;

export const getTimeDaysAgo = (days: number) => Date.now() - days * DAY_MS;

const padTwo = (number: number) => String(number).padStart(2, '0');
/** 2026-12-08 */
export function formatDate(time: number) {
  const date = new Date(time);
  return `${date.getFullYear()}-${padTwo(date.getMonth() + 1)}-${padTwo(date.getDate())}`;
}
/** 2026-12-08 09:05:03 */
export function formatTime(time: number) {
  const date = new Date(time);
  const clock = [date.getHours(), date.getMinutes(), date.getSeconds()].map(padTwo).join(':');
  return `${formatDate(time)} ${clock}`;
}

export const getTimeText = (daysAgo = 0) => formatTime(getTimeDaysAgo(daysAgo));
export const getDateText = (daysAgo = 0) => formatDate(getTimeDaysAgo(daysAgo));
