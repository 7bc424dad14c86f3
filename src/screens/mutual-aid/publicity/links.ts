import { openInWin } from '@/widget/script/win';
import type { SrbPublicCase } from '../claims/requests';

export const openCase = (publicCase: SrbPublicCase) =>
  openInWin({ name: 'srb-event-details', page: 'srb-event-details', title: '事件详情', data: publicCase });
