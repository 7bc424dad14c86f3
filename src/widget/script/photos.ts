import { showPhotos } from '@/engine/photo-viewer';
import { openWin } from '@/engine/windows';

/** Shows photos in full screen, starting at `index`. The ✕ or pulling down closes them. */
export const openPhotoViewer = (urls: string[], index: number) => showPhotos({ urls, index });

/** Shows photos of licences and ID cards; a tap closes them. */
export const viewCardPhotos = (urls: string[], index = 0) => showPhotos({ urls, index, closesOnTap: true });

/** Shows pictures from the server's folder `shop` by file name, starting at `index`; a tap closes them. */
export const viewShopPhotos = (fileNames: string[], index: number) =>
  openWin({
    name: 'photoBrower',
    page: 'photo-brower',
    background: 'transparent',
    enter: 'fade',
    param: { data: fileNames, imgIndex: index },
  });
