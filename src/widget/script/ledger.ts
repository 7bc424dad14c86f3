/** A day or another group of a month's movements. */
export interface MonthGroup {
  date: string;
  /** What came in, and what went out. */
  imoney: string;
  omoney: string;
  data: { tip: string; money: string; evt: string; ct_time?: string; time?: string }[];
}
export interface MonthLedger { totalIn: string; totalOut: string; list: MonthGroup[] }

/** The rows of a page: 201 means that there are none at all, 202 that there are no more. Nothing when the server refused. */
export function rowsOf<Row>(reply: { status: number; list?: Row[] } | undefined) {
  if (reply?.status === 200) return reply.list ?? [];
  return reply?.status === 201 || reply?.status === 202 ? [] : undefined;
}

export const signed = (evt: string, amount: number | string | undefined) => `${evt === 'OUT' ? '-' : '+'}${amount ?? 0}`;
