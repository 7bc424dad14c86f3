import { getRows } from './reply';

/** Transactions of a day or other group. */
interface LedgerGroup {
  date: string;
  /** Income; `omoney` has the expenses. */
  imoney: string;
  omoney: string;
  data: { tip: string; money: string; evt: string; ct_time?: string; time?: string }[];
}
export interface MonthLedger {
  totalIn: string;
  totalOut: string;
  list: LedgerGroup[];
}

/**
 * Total income and expenses from the reply with this page of the list: 0 if there are no transactions, `undefined` if
 * the totals already shown still hold.
 */
export function getTotals(reply: { status: number; totalIn?: string; totalOut?: string } | undefined, page: number) {
  if (reply?.status === 200) return { in: reply.totalIn, out: reply.totalOut };
  return page === 1 && getRows(reply) ? { in: reply?.totalIn ?? '0', out: reply?.totalOut ?? '0' } : undefined;
}

export const formatSigned = (evt: string, amount: number | string | undefined) =>
  `${evt === 'OUT' ? '-' : '+'}${amount ?? 0}`;
