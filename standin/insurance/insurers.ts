/*
 * Holds the fixed list of insurers and derives two views from it: the choice for a city and a
 * directory by initial letter. The directory is built once on loading, so later changes to the
 * list do not reach it.
 */
import type { QuoteInsurer } from '@/screens/insurance/quote/requests';

export interface Insurer {
  id: string;
  name: string;
  letter: string;
  /** Multiplies the prices of the tariff. */
  factor: number;
  /** A person makes the quotes. */
  isManual?: boolean;
  /** Declines all cars, so that its quotes fail. */
  declines?: boolean;
}
const createInsurer = (
  id: string,
  name: string,
  letter: string,
  factor: number,
  more: Partial<Insurer> = {},
): Insurer => ({ id, name, letter, factor, ...more });

export const insurers: Insurer[] = [
  createInsurer('1', '安途财险', 'A', 0.96),
  createInsurer('2', '川盾财险', 'C', 0.93),
  createInsurer('3', '恒舟车险', 'H', 1.04),
  createInsurer('4', '江宁保险', 'J', 0.98, { isManual: true }),
  createInsurer('5', '明渡车险', 'M', 1, { declines: true }),
  createInsurer('6', '青禾财险', 'Q', 0.95),
  createInsurer('7', '同桥保险', 'T', 1.02, { isManual: true }),
  createInsurer('8', '远岚财险', 'Y', 0.99),
];
/**
 * An unknown id gives undefined despite the type, so callers must pass one from the list.
 */
export const getInsurer = (id: string) => insurers.find(one => one.id === id)!;

const CHENGDU_CODE = '510100';
const CITY_WITHOUT_INSURERS = '540100';
const SOURCE_AUTOMATIC = 25;
const SOURCE_MANUAL = 1;
/** Chengdu has all insurers, with the first recommended; other cities have three, one city none. */
export function getCityInsurers(cityCode: string): QuoteInsurer[] {
  if (cityCode === CITY_WITHOUT_INSURERS) return [];
  // Outside Chengdu the slice yields the insurers with ids 2, 3 and 4, of which the last is manual
  // and gets source 1. Only index 0 in Chengdu is marked as top.
  return (cityCode === CHENGDU_CODE ? insurers : insurers.slice(1, 4)).map(({ id, name, isManual }, i) => ({
    id,
    prvId: `PRV00${id}`,
    bx_name: name,
    source: isManual ? SOURCE_MANUAL : SOURCE_AUTOMATIC,
    is_top: cityCode === CHENGDU_CODE && !i ? 'YES' : 'NO',
  }));
}

const letters = [...new Set(insurers.map(({ letter }) => letter))];
export const insurerDirectory = {
  count: letters.length,
  wallBx: letters.map(initials => ({ initials })),
  bxs: Object.fromEntries(
    letters.map(initials => {
      const insurersOfLetter = insurers
        .filter(({ letter }) => letter === initials)
        .map(({ id, name }) => ({ id, name }));
      // Spreading the array turns its indexes into keys beside `count`, so A becomes { 0: {…},
      // count: 1 }.
      return [initials, { count: insurersOfLetter.length, ...insurersOfLetter }];
    }),
  ),
};
