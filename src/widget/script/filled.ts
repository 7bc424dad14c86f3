/** A text around what a server sent: filled`¥${price}元`. What it left out stays blank, and when nothing came there is no text at all. */
export function filled(words: TemplateStringsArray, ...sent: (string | number | undefined)[]) {
  return sent.some(value => value !== undefined) ? String.raw({ raw: words }, ...sent.map(value => value ?? '')) : undefined;
}
