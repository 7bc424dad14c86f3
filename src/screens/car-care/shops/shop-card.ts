import type { RepairShopRecord } from '@/widget/requests';
import { openInWin } from '@/widget/script/win';

const parseKilometres = (distance: string) => {
  const number = parseFloat(distance);
  return Number.isNaN(number) ? Infinity : number;
};
/** Sorts by distance; shops without one come last, and ties keep their order. */
export const sortByDistance = <Shop extends { distance: string }>(shops: Shop[]) =>
  shops.toSorted((a, b) => parseKilometres(a.distance) - parseKilometres(b.distance) || 0);

/** Adds the unit if it is missing. */
export function formatDistance(distance: string | null | undefined, fromCentre = false) {
  const text = String(distance ?? '');
  return text && `${fromCentre ? '距市中心' : ''}${text}${/\d$/.test(text) ? 'km' : ''}`;
}

const LINE_WIDTH = 12;
const LETTER_WIDTH = 0.55;
/** The services that fit on one line. `padding`: padding of each name. */
export function limitServices(project = '', padding = 0.8) {
  let usedWidth = 0;
  const names = project.split(',').filter(Boolean);
  const end = names.findIndex(name => (usedWidth += name.length * LETTER_WIDTH + padding) >= LINE_WIDTH);
  return end < 0 ? names : names.slice(0, end);
}

export const openShop = (shop: Partial<RepairShopRecord>) =>
  openInWin({ name: 'business-detail', page: 'business-detail', title: '门店详情', data: shop });
