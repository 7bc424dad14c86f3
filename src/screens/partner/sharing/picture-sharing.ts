/*
 * Fetches named pictures from the shop folder and passes them to the album or to a share sheet.
 * Saving and sharing both go through `downloadAll` first, so neither begins with an incomplete
 * set. That function reports its own failure, which is why its callers just stop.
 */
import { hideProgress, showToast } from '@/engine/dialogs';
import { downloadBlob, createAlbumSaver, DOWNLOADED_TEXT } from '@/engine/files';
import { shareThroughSystem, sharePictures } from '@/engine/modules/share-sheet';
import { usePage } from '@/engine/page';
import { phone } from '@/engine/phone';
import { ossPath } from '@/widget/script/server-paths';
import { _showLoader } from '@/widget/script/tk';

export function usePictureSharing() {
  const page = usePage();

  /** Downloads all pictures. `undefined` if one fails. */
  async function downloadAll(names: string[]) {
    page.bindCallback(_showLoader)();
    // `finally` hides the progress display on success, on a failed picture and when something
    // throws.
    try {
      const files: Blob[] = [];
      for (const name of names) {
        // One at a time, so the files keep the order of `names` and the first failure ends the
        // loop.
        const file = await page.runTask(signal => downloadBlob(`${ossPath}shop/${name}`, { signal }));
        if (!file) {
          showToast('图片加载失败，请重试', 'middle');
          return undefined;
        }
        files.push(file);
      }
      return files;
    } finally {
      hideProgress();
    }
  }

  async function saveAll(names: string[]) {
    const files = await downloadAll(names);
    if (!files) return;
    const album = createAlbumSaver();
    // The files may share one millisecond; the suffix -1, -2 and so on keeps their names apart.
    files.forEach((file, i) => album.add(file, `mirelo-${Date.now()}-${i + 1}.jpg`));
    if (await album.finish()) showToast(DOWNLOADED_TEXT, 'middle');
  }

  /** Shares all pictures. True: shared, false: not shared, `undefined`: cancelled, or the user has been told. */
  async function shareAll(names: string[], title: string) {
    const pictures = await downloadAll(names);
    if (!pictures) return false;
    const shared = await (phone.systemType === 'ios'
      ? shareThroughSystem(title, pictures)
      : sharePictures({ scene: 'timeline', description: title, pictures }));
    // Compared with `false` exactly, since `undefined` must not bring up the failure message.
    if (shared === false) showToast('分享失败!', 'middle');
    return shared;
  }

  return { saveAll, shareAll };
}
