import { openWin } from '@/engine/windows';
import { showPhotos } from '@/engine/photos';

/** Lays photos over the page, from the one at `index`. A pull downwards closes them. */
export const PhotoViewer = (addresses: string[], index: number) => showPhotos({ addresses, index });

/** Opens pictures of the shop by their names, from the one that was tapped. A tap closes them. */
export const photoView = (names: string[], index: number) =>
  openWin({ name: 'photoBrower', page: 'photo-brower', background: 'transparent', enter: 'fade', param: { data: names, imgIndex: index } });
