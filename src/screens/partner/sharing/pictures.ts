import { hideProgress, showToast } from '@/engine/dialogs';
import { download, keepFile, saveFile } from '@/engine/files';
import { shareFiles } from '@/engine/modules/share-sheet';
import { sharePictures } from '@/engine/modules/wechat';
import { usePage } from '@/engine/page';
import { phone } from '@/engine/phone';
import { ossPath } from '@/widget/script/addresses';
import { _showLoader } from '@/widget/script/tk';

export function useSharedPictures() {
  const page = usePage();

  /** Fetches all pictures, in their order, before anything is done with them. Nothing when one can't be had. */
  async function fetchAll(names: string[]) {
    page.whileOpen(_showLoader)();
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
    if (!files) return;
    files.forEach((file, i) => saveFile(file, `mirelo-${Date.now()}-${i + 1}.jpg`));
    showToast('名片已保存到相册！', 'middle');
  }

  /** Settles with whether the pictures were shared. */
  async function shareAll(names: string[], title: string) {
    const files = await fetchAll(names);
    if (!files) return false;
    const pictures = files.map(keepFile);
    if (phone.systemType === 'ios') return shareFiles(title, pictures);
    const shared = await sharePictures({ scene: 'timeline', description: title, pictures });
    if (!shared) showToast('分享失败!', 'middle');
    return shared;
  }

  return { saveAll, shareAll };
}
