import type { RepairShopRecord } from '@/widget/requests';
import { openInWin } from '@/widget/script/win';

const kilometres = (distance: string) => {
  const number = parseFloat(distance);
  return Number.isNaN(number) ? Infinity : number;
};
/** The nearest first, and last those whose distance nobody knows. Equally far ones keep their order. */
export const byDistance = <Shop extends { distance: string }>(shops: Shop[]) =>
  shops.toSorted((a, b) => kilometres(a.distance) - kilometres(b.distance) || 0);

/** Some servers send the bare number. */
export const distanceText = (distance = '', fromCentre = false) => distance && `${fromCentre ? '距市中心' : ''}${distance}${/\d$/.test(distance) ? 'km' : ''}`;

const ROOM = 12, LETTER = 0.55;
/** The services that fit on one line; `edge` is the room around a name. */
export function fittingServices(project = '', edge = 0.8) {
  let used = 0;
  const names = project.split(',').filter(Boolean);
  const end = names.findIndex(name => (used += name.length * LETTER + edge) >= ROOM);
  return end < 0 ? names : names.slice(0, end);
}

export const openShop = (shop: Partial<RepairShopRecord>) => openInWin({ name: 'business-detail', page: 'business-detail', title: '门店详情', data: shop });
