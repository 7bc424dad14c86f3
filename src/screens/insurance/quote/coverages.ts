import { md5 } from '@/engine/digest';
import type { YesNo } from '@/widget/script/url';
import type { CoverageChoice } from './requests';

type AmountOf<Field> = Field extends `${string}_m` ? Field : never;
type AmountField = AmountOf<keyof CoverageChoice>;
export type Coverage = Exclude<keyof CoverageChoice, AmountField>;

export interface CoverageRow {
  flag: Coverage;
  label: string;
  amount?: AmountField;
}

/** Names what is sold within the cover for car damage. */
export const CAR_DAMAGE_LABEL = '车损险(包括盗抢险、玻璃险、涉水险、自燃险、无法找到第三方、指定专修厂险、不计免赔险)';

export const noCoverage: Readonly<CoverageChoice> = {
  csx: 'NO',
  dqx: 'NO',
  szx: 'NO',
  szx_m: '50万',
  sjx: 'NO',
  sjx_m: '1万',
  ckx: 'NO',
  ckx_m: '1万',
  bjmp: 'NO',
  blx: 'NO',
  blx_m: '国产',
  hhx: 'NO',
  hhx_m: '0.2万',
  jjrfb: 'NO',
  zrx: 'NO',
  ssx: 'NO',
  tyx: 'NO',
  zxc: 'NO',
};

const seatAmounts = ['1万', '2万', '3万', '5万', '8万', '10万', '15万', '20万', '25万'];
export const amountOptions: Record<AmountField, string[]> = {
  szx_m: ['10万', '20万', '30万', '50万', '100万', '150万', '200万', '250万', '300万', '350万'],
  sjx_m: seatAmounts,
  ckx_m: seatAmounts,
  blx_m: ['国产', '进口'],
  hhx_m: ['0.2万', '0.5万', '1万', '2万', '5万'],
};

const mainCoverages: Coverage[] = ['csx', 'dqx', 'szx', 'sjx', 'ckx'];
/** Available only with car damage (`csx`). */
const carDamageExtras: Coverage[] = ['blx', 'zxc', 'tyx', 'zrx', 'jjrfb'];
const removeCoverages = (choice: CoverageChoice, flags: Coverage[]) => ({
  ...choice,
  ...Object.fromEntries(flags.map(flag => [flag, 'NO'])),
});

/** The message that another coverage has to be chosen before this one; `undefined` if none has to. */
export function getCoverageError(choice: CoverageChoice, flag: Coverage) {
  if (choice[flag] === 'YES') return undefined;
  if (carDamageExtras.includes(flag) && choice.csx === 'NO') return '选择该险种前，必须选择车损险。';
  if (flag === 'bjmp' && ![...mainCoverages, 'jjrfb' as const].some(one => choice[one] === 'YES'))
    return '选择该险种前，必须选择一项主险种。';
  return undefined;
}

/** Adds a coverage, or removes it with all that depend on it. */
export function toggleCoverage(choice: CoverageChoice, flag: Coverage): CoverageChoice {
  if (choice[flag] === 'NO') return { ...choice, [flag]: 'YES' };
  return removeCoverages(choice, [
    flag,
    ...(mainCoverages.includes(flag) ? ['bjmp' as const] : []),
    ...(flag === 'csx' ? carDamageExtras : []),
  ]);
}

/** Whether a main coverage is chosen. Without one there is no commercial policy. */
export const getCommercialFlag = (choice: CoverageChoice): YesNo =>
  mainCoverages.some(flag => choice[flag] === 'YES') ? 'YES' : 'NO';

/** A checksum by which the server sees that the choice arrived complete. `ckx` isn't part of it. */
export function createChecksum(insurerId: string, choice: CoverageChoice, chooseJqx: YesNo) {
  const { csx, dqx, szx, sjx, bjmp, blx, hhx, zrx, ssx, tyx, zxc, szx_m, sjx_m, ckx_m, blx_m, hhx_m, jjrfb } = choice;
  return md5(
    [
      insurerId,
      csx,
      dqx,
      szx,
      sjx,
      bjmp,
      blx,
      hhx,
      zrx,
      ssx,
      tyx,
      zxc,
      szx_m,
      sjx_m,
      ckx_m,
      blx_m,
      hhx_m,
      jjrfb,
      chooseJqx,
      getCommercialFlag(choice),
    ].join(''),
  );
}
