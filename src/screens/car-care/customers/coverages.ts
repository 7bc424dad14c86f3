import type { CoverageField } from '@/screens/shell/homes/requests';

type CoverageFlags = Partial<Record<CoverageField, 'YES' | 'NO'>>;
const coverageList: [flag: CoverageField, label: string, entryLabel?: string][] = [
  ['jqx_ccs', '交强险'], ['szx', '三者险', '第三方责任险'], ['sjx', '司机险'], ['ckx', '乘客险'], ['blx', '玻璃险'], ['hhx', '划痕险'], ['csx', '车损险'],
  ['dqx', '盗抢险'], ['zrx', '自然险'], ['tyx', '特约险'], ['bjmp', '不计免赔', '不计免赔险'], ['ssx', '涉水险'], ['zxc', '指定专修厂', '指定专修厂险'],
];
export const coverageFields = coverageList.map(([flag]) => flag);

/** Coverages as text. */
export const formatCoverages = (choices: CoverageFlags) => coverageList.filter(([flag]) => choices[flag] === 'YES').map(([, label]) => label).join();

const MAX_LENGTH = 12;
/** Coverages for the form: longer names, cut to one line. */
export function summarizeCoverages(choices: CoverageFlags) {
  const text = coverageList.filter(([flag]) => choices[flag] === 'YES').map(([, label, longer = label]) => longer).join();
  return text.length > MAX_LENGTH ? `${text.slice(0, MAX_LENGTH)}...` : text;
}
