import { formatMoney } from '@/widget/script/money';

/**
 * Formats a price or distance: two decimals at most, no trailing zeros, and -- if it is missing. Other texts stay as
 * they are.
 */
export const formatDecimal = (value: number | string | undefined) =>
  value === undefined || value === ''
    ? '--'
    : Number.isNaN(Number(value))
      ? String(value)
      : String(Number(formatMoney(value)));
