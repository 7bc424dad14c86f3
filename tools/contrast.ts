/** Least contrast between a text and its background, and least contrast of placeholders and switched-off elements. */
const LEAST = 4.5;
const LEAST_WHEN_OFF = 2.5;
const SWITCHED_OFF = ':disabled, [aria-disabled="true"], [class*="disabled"]';
const PLACEHOLDER = '.placeholder';

async function getPixels(screenshot: string) {
  const picture = await createImageBitmap(await (await fetch(`data:image/png;base64,${screenshot}`)).blob());
  const context = new OffscreenCanvas(picture.width, picture.height).getContext('2d', { willReadFrequently: true })!;
  context.drawImage(picture, 0, 0);
  return ({ x, y, width, height }: DOMRect) =>
    context.getImageData(
      ...([x, y, width, height].map(length => Math.round(length * devicePixelRatio)) as [
        number,
        number,
        number,
        number,
      ]),
    ).data;
}

const getBrightness = (rgb: number[]) =>
  rgb.reduce((sum, part, i) => {
    const share = part / 255;
    return sum + [0.2126, 0.7152, 0.0722][i]! * (share <= 0.04045 ? share / 12.92 : ((share + 0.055) / 1.055) ** 2.4);
  }, 0.05);

/** Texts and placeholders on screen that nothing covers. */
function getVisibleTexts() {
  const found: { text: string; box: DOMRect; least: number }[] = [];
  function add(text: string, box: DOMRect | undefined, holder: Element, least: number) {
    if (!text || !box?.width || !holder.checkVisibility({ visibilityProperty: true })) return;
    if (box.x < 0 || box.y < 0 || box.right > innerWidth || box.bottom > innerHeight) return;
    const top = document.elementFromPoint(box.x + box.width / 2, box.y + box.height / 2);
    // An overlay of a surrounding element may lie above, as in Vant's buttons.
    if (top && (holder.contains(top) || top.contains(holder))) found.push({ text, box, least });
  }
  const texts = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
  while (texts.nextNode()) {
    const holder = texts.currentNode.parentElement!;
    const range = document.createRange();
    range.selectNodeContents(texts.currentNode);
    add(
      texts.currentNode.textContent!.trim(),
      range.getClientRects()[0],
      holder,
      holder.closest(`${PLACEHOLDER}, ${SWITCHED_OFF}`) ? LEAST_WHEN_OFF : LEAST,
    );
  }
  for (const field of document.querySelectorAll<HTMLInputElement>(':placeholder-shown'))
    add(field.placeholder, field.getBoundingClientRect(), field, LEAST_WHEN_OFF);
  return found;
}

/** Texts that can hardly be told from what lies behind them, by two screenshots: with all texts, and without. */
export async function findWeakTexts(withTexts: string, withoutTexts: string) {
  const [getText, getBackground] = (await Promise.all([withTexts, withoutTexts].map(getPixels))) as [
    Awaited<ReturnType<typeof getPixels>>,
    Awaited<ReturnType<typeof getPixels>>,
  ];
  return getVisibleTexts().flatMap(({ text, box, least }) => {
    const [pixels, background] = [getText(box), getBackground(box)];
    let contrast = 1;
    // The edges of letters are blurred, so the strongest pixel counts.
    for (let i = 0; i < pixels.length; i += 4) {
      if (pixels[i] === background[i] && pixels[i + 1] === background[i + 1] && pixels[i + 2] === background[i + 2])
        continue;
      const [one, other] = [pixels, background].map(data => getBrightness([...data.subarray(i, i + 3)])) as [
        number,
        number,
      ];
      contrast = Math.max(contrast, one / other, other / one);
    }
    return contrast < least ? [`“${text}” (${contrast.toFixed(1)})`] : [];
  });
}
