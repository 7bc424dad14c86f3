import Big from 'big.js';

type Amount = number | string | undefined;

/** Parses a server's amount; missing or invalid ones count as 0. */
function parseAmount(amount: Amount) {
  try {
    return new Big(amount || 0);
  } catch {
    return new Big(0);
  }
}

/** Exact decimal arithmetic for amounts: 0.1 + 0.2 is 0.3. */
export const add = (...amounts: Amount[]) =>
  amounts.reduce<Big>((sum, amount) => sum.plus(parseAmount(amount)), new Big(0)).toNumber();
export const sub = (from: Amount, amount: Amount) => parseAmount(from).minus(parseAmount(amount)).toNumber();
export const mul = (amount: Amount, times: Amount) => parseAmount(amount).times(parseAmount(times)).toNumber();
export const div = (amount: Amount, by: Amount) => parseAmount(amount).div(parseAmount(by)).toNumber();

/** A number of pieces as services take it: 50.00 becomes 50. */
export const toCount = (typed: string) => typed.replace(/\.0*$/, '');

/** An amount as pages show it: two decimals, never as 1e-7. */
export const formatMoney = (amount: Amount) => parseAmount(amount).toFixed(2);
