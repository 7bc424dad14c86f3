import { shallowReactive } from 'vue';
import { orderWasPaidLately } from '@/widget/script/paid-lately';
import type { CartRow } from './requests';

/** The rows of each order that was made here. The user service may hear of a payment a little later, and lists them until then. */
const ordered = shallowReactive(new Map<string, string[]>());
export const noteOrdered = (orderNum: string, rows: string[]) => { ordered.set(orderNum, rows); };

export const isPaidRow = ({ id }: CartRow) => [...ordered].some(([orderNum, rows]) => rows.includes(id) && orderWasPaidLately(orderNum));
/** What the service lists no more it has heard of. */
export function forgetUnlisted(listed: CartRow[]) {
  for (const [orderNum, rows] of ordered) if (!listed.some(({ id }) => rows.includes(id))) ordered.delete(orderNum);
}
