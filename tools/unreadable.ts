/** The texts on screen that can hardly be told from what lies behind them. Over a picture or a gradient nothing is said. */
export function unreadableTexts() {
  const LEAST_CONTRAST = 1.25;
  const pen = document.createElement('canvas').getContext('2d', { willReadFrequently: true })!;
  /** Red, green, blue and how much it covers, from 0 to 1. */
  const partsOf = (colour: string) => {
    pen.clearRect(0, 0, 1, 1);
    pen.fillStyle = colour;
    pen.fillRect(0, 0, 1, 1);
    const [red, green, blue, cover] = pen.getImageData(0, 0, 1, 1).data as unknown as [number, number, number, number];
    return { rgb: [red, green, blue] as const, cover: cover / 255 };
  };
  const brightness = (rgb: readonly number[]) => rgb.reduce((sum, part, i) => {
    const share = part / 255;
    return sum + [0.2126, 0.7152, 0.0722][i]! * (share <= 0.04045 ? share / 12.92 : ((share + 0.055) / 1.055) ** 2.4);
  }, 0.05);

  /** The first plain colour under a text, if there is one. */
  const groundAt = (x: number, y: number, holder: Element) => {
    const stack = document.elementsFromPoint(x, y);
    // What covers the text belongs to somebody else. Only an empty layer of an element around it, as Vant's buttons have, may lie above.
    if (!stack[0] || !holder.contains(stack[0]) && !stack[0].contains(holder)) return undefined;
    for (const element of stack) {
      const { backgroundImage, backgroundColor } = getComputedStyle(element);
      if (backgroundImage !== 'none' || element.matches('img, canvas, video, iframe')) return undefined;
      const { rgb, cover } = partsOf(backgroundColor);
      if (cover === 1) return rgb;
      if (cover > 0) return undefined;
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
    const ground = box && groundAt(box.x + box.width / 2, box.y + box.height / 2, holder);
    if (!ground) continue;
    const [darker, lighter] = [brightness(ground), brightness(partsOf(getComputedStyle(holder).color).rgb)].sort((one, other) => one - other) as [number, number];
    if (lighter / darker < LEAST_CONTRAST) found.push(text);
  }
  return found;
}
