/**
 * Text around server values: textIfAny`¥${price}元`. Missing values stay blank; `undefined` if all are missing or empty.
 */
export function textIfAny(words: TemplateStringsArray, ...values: (string | number | undefined)[]) {
  return values.some(value => value !== undefined && value !== '')
    ? String.raw({ raw: words }, ...values.map(value => value ?? ''))
    : undefined;
}
