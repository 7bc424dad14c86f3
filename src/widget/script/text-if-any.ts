/** Whether a server has sent a value: 0 is one, an empty text is none. */
export const hasValue = <Value>(value: Value): value is Exclude<NonNullable<Value>, ''> => (value ?? '') !== '';

/**
 * Text around server values: textIfAny`¥${price}元`. Missing values stay blank; `undefined` if all are missing or empty.
 */
export function textIfAny(words: TemplateStringsArray, ...values: (string | number | undefined)[]) {
  return values.some(hasValue) ? String.raw({ raw: words }, ...values.map(value => value ?? '')) : undefined;
}
