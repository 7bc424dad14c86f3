import { chooseButton, showAlert } from '@/engine/dialogs';
import { createAlbumSaver, downloadBlob, DOWNLOADED_TEXT, type TransferOptions } from '@/engine/files';
import { usePage } from '@/engine/page';
import type { MediaType } from '@/widget/script/dashcam/hotspot';
import { _hideLoader, _showLoader } from '@/widget/script/tk';
import { mediaTexts, PHOTO } from './media';

/** Downloads a photo or video, and adds it to `albumSaver`. `false` if that fails. */
export async function downloadToAlbum(
  albumSaver: ReturnType<typeof createAlbumSaver>,
  type: MediaType,
  url: string,
  options: TransferOptions,
) {
  const name = `${Date.now()}${type === PHOTO ? '.jpg' : '.mp4'}`;
  const file = await downloadBlob(url, options);
  if (file) albumSaver.add(file, name);
  return Boolean(file);
}

/**
 * Returns a function that saves photos or videos in the phone's album, and tells the user how that went. It resolves
 * with the URLs of those that failed, which the user can repeat.
 */
export function useDownloads(type: MediaType) {
  const page = usePage();
  const showLoader = page.bindCallback(_showLoader);
  return async function download(urls: string[]): Promise<string[]> {
    const albumSaver = createAlbumSaver();
    const save = () => {
      _hideLoader();
      return albumSaver.finish();
    };
    const failedUrls: string[] = [];
    let savedCount = 0;
    for (const url of urls) {
      if (albumSaver.isFull()) await save();
      showLoader(savedCount ? mediaTexts[type].progress(savedCount) : '下载中');
      if (await page.runTask(signal => downloadToAlbum(albumSaver, type, url, { signal }))) savedCount++;
      else failedUrls.push(url);
    }
    const isDownloaded = await save();
    if (!failedUrls.length) {
      if (isDownloaded) await showAlert(DOWNLOADED_TEXT);
      return [];
    }
    const button = await chooseButton(`${failedUrls.length}个文件下载失败`, { buttons: ['重试', '取消'] });
    return button === 0 ? download(failedUrls) : failedUrls;
  };
}
