import Big from 'big.js';
import type { CoverageChoice } from '@/screens/insurance/quote/requests';

/** Yearly price of liability cover (三者险) by insured amount, before the insurer's factor. */
const liabilityPrices: Record<string, number> = {
  '10万': 620,
  '20万': 710,
  '30万': 790,
  '50万': 910,
  '100万': 1180,
  '150万': 1320,
  '200万': 1450,
  '250万': 1560,
  '300万': 1660,
  '350万': 1750,
};
const scratchPrices: Record<string, number> = { '0.2万': 200, '0.5万': 300, '1万': 480, '2万': 760, '5万': 1400 };
const DRIVER_RATE = 8.2;
const PASSENGER_COUNT = 4;
const PASSENGER_RATE = 5.2;
const parseAmount = (amount: string) => parseFloat(amount) || 0;

const pricedCoverages = ['csx', 'szx', 'sjx', 'ckx', 'hhx', 'jjrfb'] as const;
type Priced = (typeof pricedCoverages)[number];
const priceByCoverage: Record<Priced, (choice: CoverageChoice) => number> = {
  csx: () => 1860,
  szx: ({ szx_m }) => liabilityPrices[szx_m] ?? 910,
  sjx: ({ sjx_m }) => parseAmount(sjx_m) * DRIVER_RATE,
  ckx: ({ ckx_m }) => parseAmount(ckx_m) * PASSENGER_RATE * PASSENGER_COUNT,
  hhx: ({ hhx_m }) => scratchPrices[hhx_m] ?? 200,
  jjrfb: () => 68,
};

/**
 * The premium of each chosen coverage, and the sum. The insurer's `manualTotal` replaces the sum, and the premiums are
 * scaled to it.
 */
export function calculatePremiums(choice: CoverageChoice, factor: number, manualTotal?: string) {
  const bought = pricedCoverages.filter(flag => choice[flag] === 'YES');
  const listPrices = bought.map(flag => new Big(priceByCoverage[flag](choice)).times(factor).round(2));
  const sum = listPrices.reduce((all, one) => all.plus(one), new Big(0));
  const sumToPay = manualTotal && sum.gt(0) ? new Big(manualTotal) : sum;
  const premiumShares = sum.gt(0) ? listPrices.map(one => one.times(sumToPay).div(sum).round(2)) : [];
  // The first share takes the rounding difference.
  const roundingRest = premiumShares.reduce((left, one) => left.minus(one), sumToPay);
  if (premiumShares[0]) premiumShares[0] = premiumShares[0].plus(roundingRest);
  return {
    sum: sumToPay.toFixed(2),
    each: Object.fromEntries(bought.map((flag, i) => [`${flag}_p`, premiumShares[i]!.toFixed(2)])) as Partial<
      Record<`${Priced}_p`, string>
    >,
  };
}

const COMPULSORY_YUAN = { PERSON: 855, COM: 1000 };
const VEHICLE_TAX_YUAN = 360;
/**
 * Prices of compulsory insurance (交强险), of the vehicle tax, and of both. The insurer's `manualPrice` replaces the
 * first.
 */
export function calculateCompulsoryPrices(carType: keyof typeof COMPULSORY_YUAN, manualPrice?: string) {
  const jqx_p = new Big(manualPrice ?? COMPULSORY_YUAN[carType]);
  return {
    jqx_p: jqx_p.toFixed(2),
    jqx_ccs_p: VEHICLE_TAX_YUAN.toFixed(2),
    now_pay_jqx: jqx_p.plus(VEHICLE_TAX_YUAN).toFixed(2),
  };
}
