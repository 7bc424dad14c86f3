import { drawCar } from './cars';
import { drawGlyph, glyphFor } from './glyphs';
import { at, colourOf, ground, type Size, text, tone } from './paper';

interface Poster {
  /** What a poster offers, or what a button says. */
  title: string;
  lines?: string[];
  /** A small picture to tap instead of a poster. */
  isButton?: true;
}

/** What stands on the pictures under `pic/` whose names say nothing. Each part of the app adds its own. */
export const posters: Record<string, Poster> = {
  'logo.png': { title: 'Mirelo养车' },
  'pic_fx.jpg': { title: 'Mirelo养车', lines: ['爱车的事，一个应用就够'] },
  'kanjia_06.png': { title: '分享给好友砍价', isButton: true },
  'kanjia_07.png': { title: '立即购买', isButton: true },
};

const WIDTH = 750, PADDING = 56, TITLE = 64, LINE = 34, STEP = 62;
/** Chinese letters are as wide as they are high. */
const wrapped = (words: string, high: number) => words.match(new RegExp(`.{1,${Math.floor((WIDTH - 2 * PADDING) / high)}}`, 'gu')) ?? [];
const heading = ({ title }: Poster) => wrapped(title, TITLE);
const rows = ({ lines = [] }: Poster) => lines.flatMap(line => wrapped(line, LINE));

const bare = (name: string) => name.replace(/^pic\//, '');
const posterOf = (name: string): Poster => posters[bare(name)] ?? { title: bare(name).replace(/\.\w+$/, '') };

const PICTURE = 260, BUTTON: Size = { width: 320, height: 88 };
export function posterSize(name: string): Size {
  const poster = posterOf(name);
  return poster.isButton ? BUTTON : { width: WIDTH, height: 2 * PADDING + heading(poster).length * TITLE * 1.3 + rows(poster).length * STEP + PICTURE };
}

export function drawPoster(size: Size, name: string) {
  const poster = posterOf(name);
  const { width: w, height: h } = size;
  const colour = colourOf(name);
  if (poster.isButton) return ground(size, colour, tone(colour, 0.2), h / 2) + text(poster.title, w / 2, h * 0.62, Math.min(34, w * 0.85 / poster.title.length), '#fff', 'font-weight="600" text-anchor="middle"');
  const titles = heading(poster).map((line, i) => text(line, PADDING, PADDING + TITLE * (1 + i * 1.3), TITLE, '#fff', 'font-weight="700"'));
  const from = PADDING + titles.length * TITLE * 1.3 + LINE;
  const texts = rows(poster).map((line, i) => text(line, PADDING, from + i * STEP, LINE, 'rgb(255 255 255 / 88%)'));
  return ground(size, colour) + `<circle cx="${w * 0.9}" cy="${h - 120}" r="260" fill="#fff" opacity=".12"/>`
    + titles.join('') + texts.join('') + at(PADDING, h - PICTURE + 40, 6, drawGlyph(glyphFor(poster.title + name), 'rgb(255 255 255 / 55%)', 1.3)) + at(w - 460, h - PICTURE + 40, 2, drawCar(name));
}

/** An insurer's shield with the first letter of its name, and the name below. */
export function drawInsurer(size: Size, name: string) {
  const { width: w } = size;
  const words = bare(name).replace(/\.\w+$/, '');
  const colour = colourOf(words);
  return ground(size, '#ffffff', tone(colour, 0.9)) + `<path d="M${w / 2} ${w * 0.1}l${w * 0.26} ${w * 0.09}v${w * 0.2}c0 ${w * 0.17}-${w * 0.12} ${w * 0.27}-${w * 0.26} ${w * 0.33}c-${w * 0.14}-${w * 0.06}-${w * 0.26}-${w * 0.16}-${w * 0.26}-${w * 0.33}v-${w * 0.2}z" fill="${colour}"/>`
    + text(words.slice(0, 1), w / 2, w * 0.49, w * 0.28, '#fff', 'font-weight="700" text-anchor="middle"') + text(words.slice(0, 8), w / 2, w * 0.9, Math.min(w * 0.13, w * 0.9 / words.length), tone(colour, -0.3), 'text-anchor="middle"');
}
