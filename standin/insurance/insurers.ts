import type { QuoteInsurer } from '@/screens/insurance/quote/requests';

export interface Insurer {
  id: string;
  name: string;
  letter: string;
  /** By this its prices differ from the tariff. */
  factor: number;
  /** A person makes the quotes. */
  byHand?: boolean;
  /** Takes no cars of this kind, so that its quotes fail. */
  declines?: boolean;
}
const insurer = (id: string, name: string, letter: string, factor: number, more: Partial<Insurer> = {}): Insurer => ({ id, name, letter, factor, ...more });

export const insurers: Insurer[] = [
  insurer('1', '安途财险', 'A', 0.96),
  insurer('2', '川盾财险', 'C', 0.93),
  insurer('3', '恒舟车险', 'H', 1.04),
  insurer('4', '江宁保险', 'J', 0.98, { byHand: true }),
  insurer('5', '明渡车险', 'M', 1, { declines: true }),
  insurer('6', '青禾财险', 'Q', 0.95),
  insurer('7', '同桥保险', 'T', 1.02, { byHand: true }),
  insurer('8', '远岚财险', 'Y', 0.99),
];
export const insurerById = (id: string) => insurers.find(one => one.id === id)!;

const CHENGDU = '510100', NOT_SERVED = '540100';
const AUTOMATIC = 25, BY_HAND = 1;
/** The first one is preferred where all of them quote. Smaller cities have three, and one city has none. */
export function insurersIn(cityCode: string): QuoteInsurer[] {
  if (cityCode === NOT_SERVED) return [];
  return (cityCode === CHENGDU ? insurers : insurers.slice(1, 4)).map(({ id, name, byHand }, i) => ({
    id, prvId: `PRV00${id}`, bx_name: name, source: byHand ? BY_HAND : AUTOMATIC, is_top: cityCode === CHENGDU && !i ? 'YES' : 'NO',
  }));
}

const letters = [...new Set(insurers.map(({ letter }) => letter))];
export const insurerDirectory = {
  count: letters.length,
  wallBx: letters.map(initials => ({ initials })),
  bxs: Object.fromEntries(letters.map(initials => {
    const under = insurers.filter(({ letter }) => letter === initials).map(({ id, name }) => ({ id, name }));
    return [initials, { count: under.length, ...under }];
  })),
};
