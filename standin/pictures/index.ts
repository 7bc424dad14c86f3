import { Hono } from 'hono';
import { sentFile, stillOf } from '../dashcams/media';
import { answerFile } from '../ranges';
import { storage } from '../storage';
import { drawCar } from './cars';
import { drawGlyph, glyphFor } from './glyphs';
import { drawGoods } from './goods';
import { drawGuide } from './guide';
import { at, colourOf, ground, INK, pick, sheet, type Size, text, tone } from './paper';
import { drawInsurer, drawPoster, posterSize } from './posters';
import { drawCard, drawDiploma, drawLabel, drawMap, drawParked, drawPerson, drawRoad, drawShop, drawStatement, drawWeather } from './scenes';

const face = { width: 160, height: 160 };
const square = { width: 320, height: 320 };

/** The file's name without folder and ending: what a headline says. */
const titleOf = (name: string) => name.split('/').at(-1)!.replace(/\.\w+$/, '');

const banner = (size: Size, name: string) => {
  const { width: w, height: h } = size;
  const colour = colourOf(name);
  return ground(size, colour) + `<circle cx="${w * 0.84}" cy="${h * 0.3}" r="${h * 0.62}" fill="#fff" opacity=".13"/><circle cx="${w * 0.95}" cy="${h * 0.95}" r="${h * 0.4}" fill="#fff" opacity=".1"/>`
    + at(w * 0.7, h * 0.1, h / 62, drawGlyph(glyphFor(name), 'rgb(255 255 255 / 55%)', 1.3)) + at(w * 0.52, h * 0.46, h / 175, drawCar(name))
    + text(titleOf(name), w * 0.06, h * 0.42, h * 0.15, '#fff', 'font-weight="700"') + text('Mirelo养车', w * 0.06, h * 0.59, h * 0.08, 'rgb(255 255 255 / 75%)');
};
/** A shop's panel: it may be cut to any shape, so the words stand in the middle. */
const panel = (size: Size, name: string) => {
  const { width: w } = size;
  return ground(size, tone(colourOf(name), 0.1)) + at(w * 0.52, w * 0.5, w / 44, drawGlyph(glyphFor(name), 'rgb(255 255 255 / 45%)', 1.3)) + text(titleOf(name), w * 0.13, w * 0.5, w * 0.14, '#fff', 'font-weight="700"');
};
/** Behind a shared card: the sharer puts goods and words on the white. */
const cover = (size: Size, name: string) => {
  const { width: w, height: h } = size;
  const colour = colourOf(name);
  return ground(size, tone(colour, 0.1)) + text(titleOf(name), w * 0.06, h * 0.06, w * 0.062, '#fff', 'font-weight="700"')
    + `<rect x="${w * 0.045}" y="${h * 0.09}" width="${w * 0.91}" height="${h * 0.83}" rx="18" fill="#fff"/>` + text('Mirelo养车商城', w * 0.5, h * 0.97, w * 0.042, '#fff', 'text-anchor="middle"');
};
const icon = (size: Size, name: string) => {
  const colour = colourOf(titleOf(name));
  return ground(size, tone(colour, 0.15), colour, size.width * 0.3) + at(size.width * 0.2, size.height * 0.2, size.width * 0.025, drawGlyph(glyphFor(name)));
};
const badge = (size: Size, name: string) => {
  const colour = colourOf(name);
  return `<circle cx="${size.width / 2}" cy="${size.height / 2}" r="${size.width * 0.48}" fill="${tone(colour, 0.85)}"/><circle cx="${size.width / 2}" cy="${size.height / 2}" r="${size.width * 0.4}" fill="none" stroke="${colour}" stroke-width="${size.width * 0.04}"/>`
    + text(titleOf(name).slice(0, 1).toUpperCase(), size.width / 2, size.height * 0.66, size.width * 0.44, tone(colour, -0.15), 'font-weight="700" text-anchor="middle"');
};

/** sign-NAME.png: the name as its owner writes it. */
const signature = ({ width: w, height: h }: Size, name: string) =>
  text(titleOf(name).replace('sign-', ''), w / 2, h * 0.68, h * 0.5, INK, `font-style="italic" font-weight="300" text-anchor="middle" transform="rotate(-4 ${w / 2} ${h / 2})"`);

/** What a picture shows, by the first folder of its name. */
const kinds: Record<string, [Size, (size: Size, name: string) => string]> = {
  banner: [{ width: 750, height: 320 }, banner],
  wash: [{ width: 750, height: 400 }, (size, name) => /^wash\/(外观|内外|打蜡)/.test(name) ? at(size.width / 2 - 200, 0, 1.25, icon(square, name)) : banner(size, name)],
  ad: [{ width: 750, height: 320 }, banner],
  panel: [square, panel],
  cover: [{ width: 600, height: 940 }, cover],
  fun: [{ width: 96, height: 96 }, icon],
  icon: [{ width: 96, height: 96 }, icon],
  brand: [{ width: 96, height: 96 }, badge],
  car: [{ width: 400, height: 160 }, (_, name) => at(0, 0, 2, drawCar(name))],
  goods: [square, drawGoods],
  guide: [{ width: 480, height: 640 }, drawGuide],
  shop: [square, (size, name) => (name.startsWith('shop/promo/') ? panel : drawShop)(size, name)],
  REPAIR: [square, (size, name) => (name.includes('shop/') ? drawShop : name.includes('goods/') ? drawGoods : drawParked)(size, name.replace('REPAIR/', ''))],
  head: [face, drawPerson],
  bank: [{ width: 640, height: 420 }, drawStatement],
  card: [{ width: 640, height: 416 }, (size, name) => name.includes('diploma') ? drawDiploma(size) : drawCard(size, name)],
  weather: [{ width: 48, height: 48 }, (_, name) => drawWeather(name)],
  map: [{ width: 640, height: 320 }, drawMap],
  photo: [{ width: 640, height: 400 }, drawRoad],
  article: [{ width: 480, height: 320 }, (size, name) => pick([drawRoad, drawShop], name)(size, name)],
};

/** Portraits, insurers' logos, and all that the company itself has drawn. */
function companyPicture(name: string): typeof kinds[string] {
  if (name.startsWith('pic/head/')) return [face, drawPerson];
  if (name === 'pic/diploma.png') return kinds.card!;
  if (name.startsWith('pic/sign-')) return [{ width: 240, height: 100 }, signature];
  return name.includes('险') ? [face, drawInsurer] : [posterSize(name), drawPoster];
}

/** An SVG for any name that is asked for. The same name always gives the same picture. */
export function drawPicture(name: string) {
  const [size, draw] = name.startsWith('pic/') ? companyPicture(name) : kinds[name.split('/')[0]!] ?? [square, drawLabel];
  return sheet(size, draw(size, name)).replaceAll('#1d2433', INK);
}

/** The picture host: what was uploaded, and a drawing for everything else that a server names. */
export const picture = new Hono().get('/*', c => {
  const name = decodeURIComponent(c.req.path).replace(/^\/picture\//, '');
  // No server names this: the page had no name.
  if (name.includes('undefined')) return c.notFound();
  const uploaded = storage.get(name);
  if (c.req.query('x-oss-process')?.startsWith('video/snapshot')) return answerFile(c, stillOf(uploaded), 'image/jpeg');
  const found = uploaded ?? sentFile(name.replace(/^dashcam\//, ''));
  return found
    ? answerFile(c, found.file, found.type)
    : c.body(drawPicture(name), 200, { 'Content-Type': 'image/svg+xml', 'Cache-Control': 'public, max-age=86400' });
});
