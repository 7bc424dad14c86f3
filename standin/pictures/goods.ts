import { drawGlyph, findGlyphPath } from './glyphs';
import { pickColour, drawBackground, type Size, placeAt, lighten } from './svg';

type Draw = (colour: string) => string;

/** Product drawings on 100 × 100, by words in the name. */
const products: [words: string, draw: Draw][] = [
  [
    '机油 oil 玻璃水',
    c =>
      `<path d="M30 30h30l10 12v40a4 4 0 0 1-4 4H34a4 4 0 0 1-4-4z" fill="${c}"/><path d="M36 18h14v12H36z" fill="${lighten(c, -0.3)}"/><path d="M56 34l8 9v10h-8z" fill="#fff" opacity=".7"/><path d="M36 52h28v22H36z" fill="#fff"/><path d="M50 56c4 5 6 7 6 10a6 6 0 0 1-12 0c0-3 2-5 6-10z" fill="${lighten(c, -0.1)}"/>`,
  ],
  [
    '轮胎 tyre',
    () =>
      '<circle cx="50" cy="50" r="34" fill="#2a303c"/><circle cx="50" cy="50" r="34" fill="none" stroke="#454d5e" stroke-width="4" stroke-dasharray="5 4"/><circle cx="50" cy="50" r="19" fill="#d7dde8"/><circle cx="50" cy="50" r="5" fill="#2a303c"/><path d="M50 33v10M50 57v10M33 50h10M57 50h10" stroke="#8993a6" stroke-width="5"/>',
  ],
  [
    '坐垫 座垫 seat',
    c =>
      `<path d="M38 16h24c6 0 8 4 8 9l-4 34H34l-4-34c0-5 2-9 8-9z" fill="${c}"/><path d="M28 60h44c6 0 8 3 8 8v10H20V68c0-5 2-8 8-8z" fill="${lighten(c, -0.2)}"/><path d="M50 20v36M36 30h28" stroke="#fff" opacity=".5" stroke-width="2"/>`,
  ],
  [
    '记录仪 dashcam',
    c =>
      `<path d="M22 34h56a6 6 0 0 1 6 6v26a6 6 0 0 1-6 6H22a6 6 0 0 1-6-6V40a6 6 0 0 1 6-6z" fill="#2a303c"/><circle cx="58" cy="53" r="14" fill="#11151d"/><circle cx="58" cy="53" r="8" fill="${c}"/><circle cx="55" cy="50" r="2.500" fill="#fff"/><path d="M42 24h16v10H42z" fill="#454d5e"/><circle cx="28" cy="44" r="2.500" fill="#ff5a4f"/>`,
  ],
  [
    '香薰 香水 fresh',
    c =>
      `<path d="M38 40h24l8 12v28a6 6 0 0 1-6 6H36a6 6 0 0 1-6-6V52z" fill="${lighten(c, 0.5)}"/><path d="M34 60h32v20H34z" fill="${c}" opacity=".7"/><path d="M42 26h16v14H42z" fill="#c79b62"/>`,
  ],
  [
    '雨刮 雨刷 wiper',
    () =>
      '<path d="M14 70L84 30" stroke="#2a303c" stroke-width="6" stroke-linecap="round"/><path d="M18 76L88 36" stroke="#7c879a" stroke-width="3" stroke-linecap="round"/><path d="M50 50l8 30" stroke="#454d5e" stroke-width="5" stroke-linecap="round"/>',
  ],
  [
    '支架 holder',
    c =>
      `<path d="M36 16h28a4 4 0 0 1 4 4v44a4 4 0 0 1-4 4H36a4 4 0 0 1-4-4V20a4 4 0 0 1 4-4z" fill="#2a303c"/><path d="M36 22h28v38H36z" fill="${lighten(c, 0.5)}"/><path d="M50 68v12M34 84h32" stroke="#454d5e" stroke-width="7" stroke-linecap="round"/>`,
  ],
  [
    '电瓶 电池 battery 充电 charger',
    c =>
      `<path d="M20 36h60v44H20z" fill="${lighten(c, -0.2)}"/><path d="M28 26h12v10H28zM60 26h12v10H60z" fill="#454d5e"/><path d="M54 42L38 62h10l-3 14 17-21H52z" fill="#ffd34d"/>`,
  ],
  [
    '滤 filter',
    c =>
      `<circle cx="50" cy="50" r="32" fill="${c}"/><circle cx="50" cy="50" r="23" fill="#f3ead7"/><circle cx="50" cy="50" r="23" fill="none" stroke="#d9c9a6" stroke-width="6" stroke-dasharray="2 4"/><circle cx="50" cy="50" r="10" fill="#454d5e"/>`,
  ],
  [
    '洗车 毛巾 wash',
    c =>
      `<path d="M24 44h52l-6 42H30z" fill="${c}"/><path d="M28 44c0-28 44-28 44 0" fill="none" stroke="#7c879a" stroke-width="3"/><circle cx="38" cy="36" r="8" fill="#fff"/><circle cx="52" cy="32" r="10" fill="#fff"/><circle cx="64" cy="38" r="7" fill="#fff"/>`,
  ],
];

export function drawGoods(size: Size, name: string) {
  const colour = pickColour(name);
  const product =
    products.find(([words]) => words.split(' ').some(word => name.includes(word)))?.[1] ??
    ((c: string) =>
      `<circle cx="50" cy="50" r="32" fill="${lighten(c, 0.7)}"/>${placeAt(26, 26, 2, drawGlyph(findGlyphPath(name), c))}`);
  const scale = Math.min(size.width, size.height) / 100;
  return (
    drawBackground(size, '#f7f9fc', lighten(colour, 0.86)) +
    `<ellipse cx="${size.width / 2}" cy="${size.height / 2 + 37 * scale}" rx="${30 * scale}" ry="${3 * scale}" fill="#1d2433" opacity=".1"/>` +
    placeAt((size.width - 100 * scale) / 2, (size.height - 100 * scale) / 2, scale, product(colour))
  );
}
