import { money } from '@/widget/script/money';

/** A price or a distance with two places at most, and without zeros at the end. What is no number stays as it is. */
export const short = (value: number | string | undefined) =>
  value === undefined || value === '' ? '--' : Number.isNaN(Number(value)) ? String(value) : String(Number(money(value)));
