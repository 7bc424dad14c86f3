import { showPhotos } from '@/engine/photo-viewer';
import { openWin } from '@/engine/windows';
import { ossPath, toAbsoluteUrl } from './server-paths';

/**
 * URL of a picture for a server to keep: at the picture host, which the host names in the page, as the app's own address
 * may change. In trials the app's.
 */
export function toPictureHostUrl(url: string) {
  const { pictures } = document.documentElement.dataset;
  return toAbsoluteUrl(pictures ? url.replace(ossPath, `${pictures}/`) : url);
}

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
