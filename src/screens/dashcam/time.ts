import { formatDate } from '@/widget/script/dates';

/** The time of an event, which comes in seconds: 2026-12-08  09:05 */
export const timeUx = (seconds: number) => formatDate(seconds * 1000).slice(0, 'YYYY-MM-DD HH:mm'.length).replace(' ', '  ');
