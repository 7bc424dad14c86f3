import Big from 'big.js';

type Amount = number | string | undefined;

/** Parses a server's amount; missing or invalid ones count as 0. */
function big(amount: Amount) {
  try { return new Big(amount || 0); } catch { return new Big(0); }
}

/** Exact decimal arithmetic for amounts: 0.1 + 0.2 is 0.3. */
export const add = (...amounts: Amount[]) => amounts.reduce<Big>((sum, amount) => sum.plus(big(amount)), new Big(0)).toNumber();
export const sub = (from: Amount, amount: Amount) => big(from).minus(big(amount)).toNumber();
export const mul = (amount: Amount, times: Amount) => big(amount).times(big(times)).toNumber();
export const div = (amount: Amount, by: Amount) => big(amount).div(big(by)).toNumber();

/** An amount as pages show it: two decimals, never as 1e-7. */
export const formatMoney = (amount: Amount) => big(amount).toFixed(2);
