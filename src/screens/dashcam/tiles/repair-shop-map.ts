/*
 * Opens the same page under the same window name as `openBigMap`.
 */
import { openInWin } from '@/widget/script/win';

export const openRepairShopMap = () =>
  openInWin({ name: 'vtl-index-openbigwin', page: 'vtl-index-openbigwin', title: '地图', data: {} });
