import type { CoverFlag } from '@/screens/shell/homes/requests';

type Covers = Partial<Record<CoverFlag, 'YES' | 'NO'>>;
const flags: [flag: CoverFlag, label: string, entryLabel?: string][] = [
  ['jqx_ccs', '交强险'], ['szx', '三者险', '第三方责任险'], ['sjx', '司机险'], ['ckx', '乘客险'], ['blx', '玻璃险'], ['hhx', '划痕险'], ['csx', '车损险'],
  ['dqx', '盗抢险'], ['zrx', '自然险'], ['tyx', '特约险'], ['bjmp', '不计免赔', '不计免赔险'], ['ssx', '涉水险'], ['zxc', '指定专修厂', '指定专修厂险'],
];
export const coverFlags = flags.map(([flag]) => flag);

/** The coverages of a record. */
export const coversOf = (covers: Covers) => flags.filter(([flag]) => covers[flag] === 'YES').map(([, label]) => label).join();

const LONGEST = 12;
/** The same while they are being chosen: in longer words, and cut to one line. */
export function xztype(covers: Covers) {
  const text = flags.filter(([flag]) => covers[flag] === 'YES').map(([, label, longer = label]) => longer).join();
  return text.length > LONGEST ? `${text.slice(0, LONGEST)}...` : text;
}
