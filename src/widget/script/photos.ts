import { openWin } from '@/engine/windows';
import { showPhotos } from '@/engine/photos';

/** Lays photos over the page, from the one at `index`. A pull downwards closes them. */
export const PhotoViewer = (addresses: string[], index: number) => showPhotos({ addresses, index });

/** The same for the photos of licences and identity cards. A tap closes them. */
export const showCards = (addresses: string[], index = 0) => showPhotos({ addresses, index, tapCloses: true });

/** Opens pictures of the shop by their names, from the one that was tapped. A tap closes them. */
export const photoView = (names: string[], index: number) =>
  openWin({ name: 'photoBrower', page: 'photo-brower', background: 'transparent', enter: 'fade', param: { data: names, imgIndex: index } });
