import { formatDate } from '@/widget/script/dates';

/** Formats a time of the dashcam cloud, given in seconds: 2026-12-08  09:05 */
export const formatCloudTime = (seconds: number) =>
  formatDate(seconds * 1000)
    .slice(0, 'YYYY-MM-DD HH:mm'.length)
    .replace(' ', '  ');
