/*
 * Opens the large map in its own window, passing no data.
 */
import { openInWin } from '@/widget/script/win';

export const openBigMap = () =>
  openInWin({ name: 'vtl-index-openbigwin', page: 'vtl-index-openbigwin', title: '地图', data: {} });
