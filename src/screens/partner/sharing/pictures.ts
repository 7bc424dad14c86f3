/*
 * Loads a list of shop pictures and then either puts them in the album or shares them under a
 * title. `fetchAll` is the common first step and yields the complete list or `undefined`, so a
 * partial set goes no further. The loader is up only during this step, not while the share sheet
 * is open.
 */
import { hideProgress, showToast } from '@/engine/dialogs';
import { download, keepFile, openAlbum } from '@/engine/files';
import { shareFiles, sharePictures } from '@/engine/modules/share-sheet';
import { usePage } from '@/engine/page';
import { phone } from '@/engine/phone';
import { ossPath } from '@/widget/script/addresses';
import { _showLoader } from '@/widget/script/tk';

export function useSharedPictures() {
  const page = usePage();

  /** Fetches all pictures, in their order, before anything is done with them. Nothing when one can't be had. */
  async function fetchAll(names: string[]) {
    page.whileOpen(_showLoader)();
    // Leaving early by `return` still passes through `finally`, so the loader can't stay on the
    // screen.
    try {
      const files: Blob[] = [];
      for (const name of names) {
        const file = await page.wait(signal => download(`${ossPath}shop/${name}`, { signal }));
        if (!file) {
          showToast('图片没有加载出来，请重试', 'middle');
          return undefined;
        }
        files.push(file);
      }
      return files;
    } finally { hideProgress(); }
  }

  async function saveAll(names: string[]) {
    const files = await fetchAll(names);
    // An empty `names` gives an empty array, which is truthy and passes this check.
    if (!files) return;
    const album = openAlbum();
    // `i + 1` tells apart pictures stored within the same millisecond.
    files.forEach((file, i) => album.put(file, `mirelo-${Date.now()}-${i + 1}.jpg`));
    if (await album.close()) showToast('名片已保存到相册！', 'middle');
  }

  /** Settles with whether the pictures were shared. */
  async function shareAll(names: string[], title: string) {
    const files = await fetchAll(names);
    if (!files) return false;
    // `map` also passes the index and the array, so an optional second parameter of `keepFile`
    // would receive a number.
    const pictures = files.map(keepFile);
    const shared = await (phone.systemType === 'ios' ? shareFiles(title, pictures) : sharePictures({ scene: 'timeline', description: title, pictures }));
    // Only an exact `false` counts as a failure; `undefined` passes silently to the caller.
    if (shared === false) showToast('分享失败!', 'middle');
    return shared;
  }

  return { saveAll, shareAll };
}
