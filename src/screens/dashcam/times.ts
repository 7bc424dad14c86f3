import { formatDate } from '@/widget/script/dates';

const TO_MINUTES = 'YYYY-MM-DD HH:mm'.length;

/** The time of day: 09:05 */
export const formatTimeOfDay = (time: number | Date) => formatDate(time).slice('YYYY-MM-DD '.length, TO_MINUTES);

/** Formats a time of the dashcam cloud, given in seconds: 2026-12-08  09:05 */
export const formatCloudTime = (seconds: number) =>
  formatDate(seconds * 1000)
    .slice(0, TO_MINUTES)
    .replace(' ', '  ');
