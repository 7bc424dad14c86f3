import { shallowReactive } from 'vue';
import { orderWasPaidLately } from '@/widget/script/recent-payments';
import type { CartRow } from './requests';

/** Cart rows of each new order. The server may list them until it learns of the payment. */
const rowIdsByOrder = shallowReactive(new Map<string, string[]>());
export const rememberOrderedRows = (orderNum: string, rowIds: string[]) => { rowIdsByOrder.set(orderNum, rowIds); };

export const isPaidRow = ({ id }: CartRow) => [...rowIdsByOrder].some(([orderNum, rowIds]) => rowIds.includes(id) && orderWasPaidLately(orderNum));
/** Forgets orders without rows in the cart. */
export function forgetOrdersNotInCart(cartRows: CartRow[]) {
  for (const [orderNum, rowIds] of rowIdsByOrder) if (!cartRows.some(({ id }) => rowIds.includes(id))) rowIdsByOrder.delete(orderNum);
}
