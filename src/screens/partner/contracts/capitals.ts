const digits = '零壹贰叁肆伍陆柒捌玖';
const units = '千百拾亿千百拾万千百拾元角分';

/** An amount in yuan as contracts write it: 22000 is 贰万贰千元整. What follows the second decimal is cut. */
export function inCapitals(amount: number | string) {
  const text = String(amount);
  if (text === '0') return '零';
  if (!/^(0|[1-9]\d*)(\.\d+)?$/.test(text)) return '';
  const [whole, cents = ''] = text.split('.');
  const all = whole + `${cents}00`.slice(0, 2);
  return [...all].map((digit, i) => digits[Number(digit)]! + (units[units.length - all.length + i] ?? '')).join('')
    .replace(/零[千百拾角]/g, '零').replace(/零+/g, '零').replace(/零([万亿元])/g, '$1')
    .replace('亿万', '亿').replace(/壹拾/g, '拾').replace(/^元零?|零分/g, '').replace(/元$/, '元整');
}
