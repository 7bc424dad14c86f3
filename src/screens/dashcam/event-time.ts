import { formatDate } from '@/widget/script/dates';

/** Formats an event's time, given in seconds: 2026-12-08  09:05 */
export const formatEventTime = (seconds: number) => formatDate(seconds * 1000).slice(0, 'YYYY-MM-DD HH:mm'.length).replace(' ', '  ');
