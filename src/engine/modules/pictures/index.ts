import { showAlert } from '../../dialogs';
import { isIos } from '../../phone';
import { onNextTouch } from '../../tap-actions';
import { draw as drawOn, type Drawing } from './draw';

export type { CropBox, Watermark } from './draw';

let worker: Worker | undefined;
let lastId = 0;

/** iOS before 16.4 can't draw in a worker. */
async function drawOnMainThread(drawing: Drawing) {
  const url = URL.createObjectURL(drawing.picture);
  try {
    const source = Object.assign(new Image(), { src: url });
    await source.decode();
    const canvas = document.createElement('canvas');
    drawOn(drawing, source, canvas);
    return await new Promise<Blob>((resolve, reject) => {
      canvas.toBlob(
        picture => {
          if (picture) resolve(picture);
          else reject(new Error('The picture is too large'));
        },
        drawing.type,
        drawing.quality,
      );
    });
  } finally {
    URL.revokeObjectURL(url);
  }
}

/** Up to iOS 17 a canvas above 16,777,216 pixels stays black; the margin is for rounding. */
const maxPixels = isIos ? 16_700_000 : undefined;

async function draw(options: Drawing) {
  const drawing = { ...options, maxPixels };
  // Without `Worker` the picture stays unchanged.
  if (typeof Worker === 'undefined') return drawing.picture;
  if (typeof OffscreenCanvas === 'undefined') return drawOnMainThread(drawing);
  worker ??= new Worker(new URL('./worker.ts', import.meta.url), { type: 'module' });
  const currentWorker = worker;
  const id = ++lastId;
  const listening = new AbortController();
  const { signal } = listening;
  return new Promise<Blob>((resolve, reject) => {
    currentWorker.addEventListener(
      'message',
      ({ data }: MessageEvent<{ id: number; picture?: Blob; error?: string }>) => {
        if (data.id !== id) return;
        listening.abort();
        if (data.picture) resolve(data.picture);
        else reject(new Error(data.error));
      },
      { signal },
    );
    // Without a network, the worker's file may not load.
    currentWorker.addEventListener(
      'error',
      () => {
        listening.abort();
        if (worker === currentWorker) worker = undefined;
        resolve(drawOnMainThread(drawing));
      },
      { signal },
    );
    currentWorker.postMessage({ ...drawing, id });
  });
}

export interface Capture {
  from: 'camera' | 'album';
  /** In percent. */
  quality: number;
  /** The longest side, in pixels. */
  maxSide?: number;
}

/** Lets the user take or pick a file; `undefined` if cancelled. */
const pickFile = (accept: string, from: Capture['from']) =>
  new Promise<File | undefined>(resolve => {
    const field = document.createElement('input');
    Object.assign(field, { type: 'file', accept, hidden: true });
    if (from === 'camera') field.setAttribute('capture', 'environment');
    const finish = () => {
      field.remove();
      resolve(field.files?.[0]);
    };
    field.addEventListener('change', finish);
    field.addEventListener('cancel', finish);
    // Older browsers (without `popover`) send no `cancel` event.
    if (!('popover' in field)) onNextTouch(finish);
    document.body.append(field);
    field.click();
  });

/** Lets the user pick a video; `undefined` if cancelled. */
export const pickVideo = () => pickFile('video/*', 'album');

const isHeic = ({ type, name }: File) => [type, name].some(text => /\bhei[cf]$/i.test(text));
/**
 * Lets the user take or pick a picture; `undefined` if cancelled or in a format that only phones can read, after a
 * message. Throws if the file can't be read.
 */
export async function takePicture({ from, quality, maxSide }: Capture) {
  const picture = await pickFile('image/*', from);
  try {
    return picture && (await draw({ picture, maxSide, type: 'image/jpeg', quality: quality / 100 }));
  } catch (error) {
    if (!isHeic(picture!)) throw error;
    await showAlert('浏览器不能读取 HEIC 格式的照片。请打开这张照片截屏，再选择截图。');
    return undefined;
  }
}

/** Pixels needed to read a driving licence. */
const CROP_MAX_SIDE_PX = 1600;
/** Crops a picture, small enough for a quick upload. */
export const cropPicture = (picture: Blob, crop: Drawing['crop']) =>
  draw({ picture, crop, maxSide: CROP_MAX_SIDE_PX, type: 'image/jpeg', quality: 0.9 });

/** Takes a screenshot of an element in triple size. Throws if one of its pictures fails to load. */
export async function captureElement(element: HTMLElement) {
  const { domToBlob } = await import('modern-screenshot');
  let isComplete = true;
  function placeholderImage() {
    isComplete = false;
    return '';
  }
  const picture = await domToBlob(element, { scale: 3, type: 'image/png', fetch: { placeholderImage } });
  if (!isComplete) throw new Error('A picture is missing');
  return picture;
}

/** Writes a text on a copy of a picture. */
export const addWatermark = (picture: Blob, watermark: Drawing['watermark']) =>
  draw({ picture, watermark, type: 'image/jpeg', quality: 0.9 });
