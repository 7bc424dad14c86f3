/** Transactions of a day or other group. */
export interface LedgerGroup {
  date: string;
  /** Income, and expenses. */
  imoney: string;
  omoney: string;
  data: { tip: string; money: string; evt: string; ct_time?: string; time?: string }[];
}
export interface MonthLedger { totalIn: string; totalOut: string; list: LedgerGroup[] }

export const formatSigned = (evt: string, amount: number | string | undefined) => `${evt === 'OUT' ? '-' : '+'}${amount ?? 0}`;
