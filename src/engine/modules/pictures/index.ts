import { keepFile, readFile } from '../../files';
import { isIos } from '../../phone';
import { draw as drawOn, type Drawing } from './draw';

export type { Box, Mark } from './draw';

let worker: Worker | undefined;
let lastId = 0;

/** Before iOS 16.4 only the page itself can draw. */
async function drawHere(drawing: Drawing) {
  const address = URL.createObjectURL(drawing.picture);
  try {
    const source = Object.assign(new Image(), { src: address });
    await source.decode();
    const canvas = document.createElement('canvas');
    drawOn(drawing, source, canvas);
    return await new Promise<Blob>((resolve, reject) => {
      canvas.toBlob(picture => { if (picture) resolve(picture); else reject(new Error('The picture is too large')); }, drawing.type, drawing.quality);
    });
  } finally { URL.revokeObjectURL(address); }
}

/** Up to iOS 17 a canvas of more than 16,777,216 pixels stays black, and sides are rounded. */
const mostPixels = isIos ? 16_700_000 : undefined;

async function draw(wanted: Drawing) {
  const drawing = { ...wanted, mostPixels };
  // Where there is nothing to draw with, the picture stays as it is.
  if (typeof Worker === 'undefined') return drawing.picture;
  if (typeof OffscreenCanvas === 'undefined') return drawHere(drawing);
  worker ??= new Worker(new URL('./worker.ts', import.meta.url), { type: 'module' });
  const own = worker, id = ++lastId;
  return new Promise<Blob>((resolve, reject) => {
    own.addEventListener('message', function hear({ data }: MessageEvent<{ id: number; picture?: Blob; error?: string }>) {
      if (data.id !== id) return;
      own.removeEventListener('message', hear);
      if (data.picture) resolve(data.picture); else reject(new Error(data.error));
    });
    own.postMessage({ ...drawing, id });
  });
}

export interface Capture {
  from: 'camera' | 'album';
  /** In percent. */
  quality: number;
  /** The longest side, in pixels. */
  limit?: number;
}

/** A second tap may still come before the camera or the album does. */
const OPENING_MS = 1000;
/** The file that the person takes or picks; nothing when they give up. */
const askForFile = (accept: string, from: Capture['from']) => new Promise<File | undefined>(resolve => {
  const field = document.createElement('input');
  Object.assign(field, { type: 'file', accept, hidden: true });
  if (from === 'camera') field.setAttribute('capture', 'environment');
  const end = () => {
    field.remove();
    resolve(field.files?.[0]);
  };
  field.addEventListener('change', end);
  field.addEventListener('cancel', end);
  // Browsers from before 2023, which have no popovers either, don't tell of giving up. Whoever touches the page again has done so.
  if (!('popover' in field)) setTimeout(() => addEventListener('pointerdown', end, { capture: true, once: true }), OPENING_MS);
  document.body.append(field);
  field.click();
});

/** Picks a video from the phone's album. Settles with its path, or with nothing when the person gave up. */
export async function takeVideo() {
  const video = await askForFile('video/*', 'album');
  return video && keepFile(video);
}

/** Takes or picks a picture. Settles with its path, with nothing when the person gave up, and throws when it can't be read. */
export async function takePicture({ from, quality, limit }: Capture) {
  const picture = await askForFile('image/*', from);
  return picture && keepFile(await draw({ picture, limit, type: 'image/jpeg', quality: quality / 100 }));
}

/** Enough to read every letter of a licence. */
const CUT_LIMIT = 1600;
/** Keeps only a part of a picture, in a size that goes up quickly. */
export const cutPicture = async (path: string, cut: Drawing['cut']) =>
  keepFile(await draw({ picture: await readFile(path), cut, limit: CUT_LIMIT, type: 'image/jpeg', quality: 0.9 }));

/** A part of a page as a picture that stays sharp when it is enlarged. Throws when one of the pictures in it can't be had. */
export async function takeElement(element: HTMLElement) {
  const { domToBlob } = await import('modern-screenshot');
  let isWhole = true;
  function placeholderImage() {
    isWhole = false;
    return '';
  }
  const picture = await domToBlob(element, { scale: 3, type: 'image/png', fetch: { placeholderImage } });
  if (!isWhole) throw new Error('A picture is missing');
  return keepFile(picture);
}

/** Writes a text on a copy of a picture. */
export const markPicture = async (path: string, mark: Drawing['mark']) => keepFile(await draw({ picture: await readFile(path), mark, type: 'image/jpeg', quality: 0.9 }));
