import { formatDate } from '@/widget/script/dates';
import type { CommercialPolicy, CompulsoryPolicy } from './requests';

/** What the user reads about a paid policy. It is in force from its first day to its last one. */
export function getPolicyState(
  status: (CommercialPolicy | CompulsoryPolicy)['status'],
  start: string | undefined,
  end: string | undefined,
  today: string,
) {
  if (status === 'PAY') return '出单中';
  if (start && formatDate(start, 'DATENO') > today) return '未生效';
  const lastDay = end && formatDate(end, 'DATENO');
  return lastDay && lastDay < today ? '已到期' : '有效';
}
