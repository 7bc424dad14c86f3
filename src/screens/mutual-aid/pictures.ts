import { openPhotoViewer } from '@/widget/script/photos';
import { imgBuisnessPath } from '@/widget/script/url';

/** Splits "car-1/a.jpg,car-1/b.jpg" into names. */
export const splitNames = (list?: string | null) => (list ?? '').split(',').filter(Boolean);

/** The place of a claim's photo, 1 to 6, with which its name ends; `undefined` if it ends otherwise. */
export function getPhotoPlace(name: string) {
  const place = /([1-6])\.jpg$/.exec(name)?.[1];
  return place ? Number(place) : undefined;
}

/** URL of a photo that the server scales to `size`. */
export const getResizedUrl = (name: string, size: string, { skipsCache = false } = {}) =>
  `${imgBuisnessPath}${name}?x-oss-process=image/resize,${size}${skipsCache ? `&timestatus=${Date.now()}` : ''}`;

export const viewPhotos = (names: string[], tappedIndex: number) =>
  openPhotoViewer(
    names.map(name => getResizedUrl(name, 'h_1536,w_1536', { skipsCache: true })),
    tappedIndex,
  );
