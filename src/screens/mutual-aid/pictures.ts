import { PhotoViewer } from '@/widget/script/photos';
import { imgBuisnessPath } from '@/widget/script/url';

/** The names in a list such as "car-1/a.jpg,car-1/b.jpg". */
export const namesIn = (list?: string | null) => (list ?? '').split(',').filter(Boolean);

/** A picture of the plan in the size of its place. `fresh` passes by what the phone has kept of it. */
export const resized = (name: string, size: string, fresh = false) =>
  `${imgBuisnessPath}${name}?x-oss-process=image/resize,${size}${fresh ? `&timestatus=${Date.now()}` : ''}`;

/** Lays photos over the page, from the tapped one on. */
export const viewPhotos = (names: string[], tapped: number) => PhotoViewer(names.map(name => resized(name, 'h_1536,w_1536', true)), tapped);
