import type { YesNo } from './url';

/**
 * Insurance coverages of a merchant's customers, in the server's order: a short label, and a longer one if there is
 * one.
 */
const coverages = [
  ['jqx_ccs', '交强险'],
  ['szx', '三者险', '第三方责任险'],
  ['sjx', '司机险'],
  ['ckx', '乘客险'],
  ['blx', '玻璃险'],
  ['hhx', '划痕险'],
  ['csx', '车损险'],
  ['dqx', '盗抢险'],
  ['zrx', '自燃险'],
  ['tyx', '特约险'],
  ['bjmp', '不计免赔', '不计免赔险'],
  ['ssx', '涉水险'],
  ['zxc', '指定专修厂', '指定专修厂险'],
] as const;
export type CoverageField = (typeof coverages)[number][0];
export type CoverageFlags = Partial<Record<CoverageField, YesNo>>;
export const coverageFields = coverages.map(([field]) => field);

const findInsured = (flags: CoverageFlags) => coverages.filter(([field]) => flags[field] === 'YES');

/** The short labels of the coverages that are set, joined by commas. */
export const formatCoverages = (flags: CoverageFlags) =>
  findInsured(flags)
    .map(([, label]) => label)
    .join();

const MAX_LENGTH = 12;
/** The long labels of the coverages that are set, cut to one line. */
export function summarizeCoverages(flags: CoverageFlags, separator: ',' | '、') {
  const text = findInsured(flags)
    .map(([, label, longLabel = label]) => longLabel)
    .join(separator);
  return text.length > MAX_LENGTH ? `${text.slice(0, MAX_LENGTH)}...` : text;
}
