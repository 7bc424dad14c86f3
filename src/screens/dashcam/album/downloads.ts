import { showAlert } from '@/engine/dialogs';
import { createAlbumSaver, downloadBlob, type TransferOptions } from '@/engine/files';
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

/** Returns a function that saves photos or videos in the phone's album, and tells the user how that went. */
export function useDownloads(type: MediaType) {
  const page = usePage();
  const showLoader = page.bindCallback(_showLoader);
  return async (urls: string[]) => {
    showLoader('下载中');
    const albumSaver = createAlbumSaver();
    let savedCount = 0;
    for (const url of urls)
      if (await page.runTask(signal => downloadToAlbum(albumSaver, type, url, { signal })))
        showLoader(mediaTexts[type].progress(++savedCount));
    _hideLoader();
    const isSaved = await albumSaver.finish();
    const failedCount = urls.length - savedCount;
    if (failedCount) await showAlert(`${failedCount}个文件下载失败，请重试`);
    else if (isSaved) await showAlert('下载完成');
  };
}
