/** Texts with too little contrast to their background. Those over pictures and gradients are skipped. */
export function unreadableTexts() {
  const LEAST_CONTRAST = 1.25;
  const context = document.createElement('canvas').getContext('2d', { willReadFrequently: true })!;
  /** RGB, and opacity from 0 to 1. */
  const parseColour = (colour: string) => {
    context.clearRect(0, 0, 1, 1);
    context.fillStyle = colour;
    context.fillRect(0, 0, 1, 1);
    const [red, green, blue, opacity] = context.getImageData(0, 0, 1, 1).data as unknown as [number, number, number, number];
    return { rgb: [red, green, blue] as const, opacity: opacity / 255 };
  };
  const brightness = (rgb: readonly number[]) => rgb.reduce((sum, part, i) => {
    const share = part / 255;
    return sum + [0.2126, 0.7152, 0.0722][i]! * (share <= 0.04045 ? share / 12.92 : ((share + 0.055) / 1.055) ** 2.4);
  }, 0.05);

  /** The background colour under a text, if it is plain. */
  const backgroundAt = (x: number, y: number, holder: Element) => {
    const stack = document.elementsFromPoint(x, y);
    // Skips covered texts. Only an overlay of a surrounding element may lie above, as in Vant's buttons.
    if (!stack[0] || !holder.contains(stack[0]) && !stack[0].contains(holder)) return undefined;
    for (const element of stack) {
      const { backgroundImage, backgroundColor } = getComputedStyle(element);
      if (backgroundImage !== 'none' || element.matches('img, canvas, video, iframe')) return undefined;
      const { rgb, opacity } = parseColour(backgroundColor);
      if (opacity === 1) return rgb;
      if (opacity > 0) return undefined;
    }
    return undefined;
  };

  const found: string[] = [];
  const texts = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
  while (texts.nextNode()) {
    const text = texts.currentNode.textContent!.trim();
    const holder = texts.currentNode.parentElement!;
    if (!text || holder.matches('script, style, option')) continue;
    const range = document.createRange();
    range.selectNodeContents(texts.currentNode);
    const [box] = range.getClientRects();
    const background = box && backgroundAt(box.x + box.width / 2, box.y + box.height / 2, holder);
    if (!background) continue;
    const [darker, lighter] = [brightness(background), brightness(parseColour(getComputedStyle(holder).color).rgb)].sort((one, other) => one - other) as [number, number];
    if (lighter / darker < LEAST_CONTRAST) found.push(text);
  }
  return found;
}
