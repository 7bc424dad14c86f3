import Big from 'big.js';
import type { CoverageChoice } from '@/screens/insurance/quote/requests';

/** What a year of each coverage costs, in yuan, before an insurer's own factor. */
const liability: Record<string, number> = {
  '10万': 620, '20万': 710, '30万': 790, '50万': 910, '100万': 1180, '150万': 1320, '200万': 1450, '250万': 1560, '300万': 1660, '350万': 1750,
};
const scratches: Record<string, number> = { '0.2万': 200, '0.5万': 300, '1万': 480, '2万': 760, '5万': 1400 };
const SEAT = 8.2, PASSENGERS = 4, PASSENGER = 5.2;
const units = (amount: string) => parseFloat(amount) || 0;

export const priced = ['csx', 'szx', 'sjx', 'ckx', 'hhx', 'jjrfb'] as const;
type Priced = typeof priced[number];
const tariff: Record<Priced, (choice: CoverageChoice) => number> = {
  csx: () => 1860,
  szx: ({ szx_m }) => liability[szx_m] ?? 910,
  sjx: ({ sjx_m }) => units(sjx_m) * SEAT,
  ckx: ({ ckx_m }) => units(ckx_m) * PASSENGER * PASSENGERS,
  hhx: ({ hhx_m }) => scratches[hhx_m] ?? 200,
  jjrfb: () => 68,
};

/** The premium of each coverage that was chosen, and their sum. `total` is a price that a person has named for all of them. */
export function premiums(choice: CoverageChoice, factor: number, total?: string) {
  const bought = priced.filter(flag => choice[flag] === 'YES');
  const usual = bought.map(flag => new Big(tariff[flag](choice)).times(factor).round(2));
  const sum = usual.reduce((all, one) => all.plus(one), new Big(0));
  const asked = total && sum.gt(0) ? new Big(total) : sum;
  const shares = sum.gt(0) ? usual.map(one => one.times(asked).div(sum).round(2)) : [];
  // What rounding leaves over goes to the first.
  const rest = shares.reduce((left, one) => left.minus(one), asked);
  if (shares[0]) shares[0] = shares[0].plus(rest);
  return { sum: asked.toFixed(2), each: Object.fromEntries(bought.map((flag, i) => [`${flag}_p`, shares[i]!.toFixed(2)])) as Partial<Record<`${Priced}_p`, string>> };
}

const COMPULSORY = { PERSON: 855, COM: 1000 };
const VESSEL_TAX = 360;
/** Compulsory insurance costs the same everywhere, unless a person has named a price. */
export function compulsory(carType: keyof typeof COMPULSORY, named?: string) {
  const jqx_p = new Big(named ?? COMPULSORY[carType]);
  return { jqx_p: jqx_p.toFixed(2), jqx_ccs_p: VESSEL_TAX.toFixed(2), now_pay_jqx: jqx_p.plus(VESSEL_TAX).toFixed(2) };
}
