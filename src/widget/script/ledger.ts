/** A day or another group of a month's movements. */
export interface MonthGroup {
  date: string;
  /** What came in, and what went out. */
  imoney: string;
  omoney: string;
  data: { tip: string; money: string; evt: string; ct_time?: string; time?: string }[];
}
export interface MonthLedger { totalIn: string; totalOut: string; list: MonthGroup[] }

export const signed = (evt: string, amount: number | string | undefined) => `${evt === 'OUT' ? '-' : '+'}${amount ?? 0}`;
