import { md5 } from '@/engine/digest';
import type { CoverageChoice, YesNo } from './requests';

type AmountOf<Field> = Field extends `${string}_m` ? Field : never;
export type Amount = AmountOf<keyof CoverageChoice>;
export type Coverage = Exclude<keyof CoverageChoice, Amount>;

export interface CoverageRow { flag: Coverage; label: string; amount?: Amount }

export const noCoverage: Readonly<CoverageChoice> = {
  csx: 'NO', dqx: 'NO', szx: 'NO', szx_m: '50万', sjx: 'NO', sjx_m: '1万', ckx: 'NO', ckx_m: '1万', bjmp: 'NO',
  blx: 'NO', blx_m: '国产', hhx: 'NO', hhx_m: '0.2万', jjrfb: 'NO', zrx: 'NO', ssx: 'NO', tyx: 'NO', zxc: 'NO',
};

const seats = ['1万', '2万', '3万', '5万', '8万', '10万', '15万', '20万', '25万'];
export const amounts: Record<Amount, string[]> = {
  szx_m: ['10万', '20万', '30万', '50万', '100万', '150万', '200万', '250万', '300万', '350万'],
  sjx_m: seats,
  ckx_m: seats,
  blx_m: ['国产', '进口'],
  hhx_m: ['0.2万', '0.5万', '1万', '2万', '5万'],
};

const main: Coverage[] = ['csx', 'dqx', 'szx', 'sjx', 'ckx'];
/** These add to the cover of the car itself. */
const onDamage: Coverage[] = ['blx', 'zxc', 'tyx', 'zrx', 'jjrfb'];
const without = (choice: CoverageChoice, flags: Coverage[]) => ({ ...choice, ...Object.fromEntries(flags.map(flag => [flag, 'NO'])) });

/** The choice with a coverage added or taken away, or the reason why it can't be added. */
export function changeCoverage(choice: CoverageChoice, flag: Coverage, now: YesNo): CoverageChoice | string {
  if (now === 'YES') {
    if (onDamage.includes(flag) && choice.csx === 'NO') return '选择该险种前，必须选择车损险。';
    if (flag === 'bjmp' && ![...main, 'jjrfb' as const].some(one => choice[one] === 'YES')) return '选择该险种前，必须选择一项主险种。';
    return { ...choice, [flag]: now };
  }
  return without(choice, [flag, ...main.includes(flag) ? ['bjmp' as const] : [], ...flag === 'csx' ? onDamage : []]);
}

/** Whether the choice makes a commercial policy: additional coverages alone don't. */
export const chooseFdl = (choice: CoverageChoice): YesNo => main.some(flag => choice[flag] === 'YES') ? 'YES' : 'NO';

/** By this text the server knows that the choice has arrived as it was made. The passengers' flag has never been part of it. */
export function checkOf(prvId: string, choice: CoverageChoice, chooseJqx: YesNo) {
  const { csx, dqx, szx, sjx, bjmp, blx, hhx, zrx, ssx, tyx, zxc, szx_m, sjx_m, ckx_m, blx_m, hhx_m, jjrfb } = choice;
  return md5([prvId, csx, dqx, szx, sjx, bjmp, blx, hhx, zrx, ssx, tyx, zxc, szx_m, sjx_m, ckx_m, blx_m, hhx_m, jjrfb, chooseJqx, chooseFdl(choice)].join(''));
}
