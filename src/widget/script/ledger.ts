import { rowsOf } from './reply';

/** Transactions of a day or other group. */
export interface LedgerGroup {
  date: string;
  /** Income, and expenses. */
  imoney: string;
  omoney: string;
  data: { tip: string; money: string; evt: string; ct_time?: string; time?: string }[];
}
export interface MonthLedger { totalIn: string; totalOut: string; list: LedgerGroup[] }

/** Total income and expenses as a page of a ledger gives them: 0 if there are no transactions, `undefined` if they stay as they are. */
export function getTotals(reply: { status: number; totalIn?: string; totalOut?: string } | undefined, page: number) {
  if (reply?.status === 200) return { in: reply.totalIn, out: reply.totalOut };
  return page === 1 && rowsOf(reply) ? { in: reply?.totalIn ?? '0', out: reply?.totalOut ?? '0' } : undefined;
}

export const formatSigned = (evt: string, amount: number | string | undefined) => `${evt === 'OUT' ? '-' : '+'}${amount ?? 0}`;
