/**
 * Pairs each digit with the unit of its place, then cleans up zeros and units by replacements that
 * build on one another's results.
 */
const digits = '零壹贰叁肆伍陆柒捌玖';
/**
 * Aligned from the right: 12.5 becomes the digits 1250, then 壹拾贰元伍角零分 before the replacements.
 */
const units = '千百拾亿千百拾万千百拾元角分';

/** Converts yuan to formal Chinese numerals: 22000 becomes 贰万贰千元整. Cuts after two decimals. */
export function formatYuanInChinese(amount: number | string) {
  const text = String(amount);
  if (text === '0') return '零';
  if (!/^(0|[1-9]\d*)(\.\d+)?$/.test(text)) return '';
  const [whole, cents = ''] = text.split('.');
  const allDigits = whole + `${cents}00`.slice(0, 2);
  return [...allDigits]
    .map((digit, i) => digits[Number(digit)]! + (units[units.length - allDigits.length + i] ?? ''))
    .join('')
    .replace(/零[千百拾角]/g, '零')
    .replace(/零+/g, '零')
    .replace(/零([万亿元])/g, '$1')
    .replace('亿万', '亿')
    .replace(/壹拾/g, '拾')
    .replace(/^元零?|零分/g, '')
    .replace(/元$/, '元整');
}
