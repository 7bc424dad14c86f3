/** The characters of credit codes; each stands for its place in this row. */
const CHARACTERS = '0123456789ABCDEFGHJKLMNPQRTUWXY';
const WEIGHTS = [1, 3, 9, 27, 19, 26, 16, 17, 20, 29, 25, 13, 8, 24, 10, 30, 28, 1];

/** Whether the text is a company's credit code (统一社会信用代码). Its last character checks the others. */
export function isCreditCode(text: string) {
  const values = [...text.toUpperCase()].map(character => CHARACTERS.indexOf(character));
  if (values.length !== WEIGHTS.length || values.includes(-1)) return false;
  return values.reduce((sum, value, i) => sum + value * WEIGHTS[i]!, 0) % CHARACTERS.length === 0;
}
