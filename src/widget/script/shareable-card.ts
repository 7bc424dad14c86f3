import { ref, type ShallowRef } from 'vue';
import { chooseAction, showToast } from '@/engine/dialogs';
import { DOWNLOADED_TEXT, saveOrShowPicture } from '@/engine/files';
import type { Scene } from '@/engine/modules/share-sheet';
import { usePage } from '@/engine/page';
import { useSubmit } from './submit';

const scenes: Scene[] = ['session', 'timeline'];
/** Asks where to share; `undefined` if the user cancels. `verb` stands before each place. */
export async function chooseScene(verb: '' | '分享到' = '') {
  return scenes[await chooseAction([`${verb}微信好友`, `${verb}朋友圈`])];
}

/** Captures an element as a picture. `undefined` if that failed; the user is told. */
export function useElementPicture() {
  const page = usePage();
  return async (card: HTMLElement) => {
    try {
      return await page.runTask(async () => (await import('@/engine/modules/pictures')).captureElement(card));
    } catch {
      showToast('图片生成失败，请重试', 'middle');
      return undefined;
    }
  };
}

/**
 * Saves or shares an element as a picture. The page sets `isReady` when its QR code is drawn, and disables its buttons
 * until then.
 */
export function useShareableCard(card: Readonly<ShallowRef<HTMLElement | null>>, sharedMessage?: string) {
  const captureCard = useElementPicture();
  const isReady = ref(false);
  const { isSubmitting: saving, submit: save } = useSubmit(async () => {
    const picture = await captureCard(card.value!);
    if (!picture) return;
    try {
      if (await saveOrShowPicture(picture, `mirelo-${Date.now()}.png`)) showToast(DOWNLOADED_TEXT, 'middle');
    } catch {
      showToast('图片保存失败，请重试', 'middle');
    }
  });
  const { isSubmitting: sharing, submit: share } = useSubmit(async () => {
    const picture = await captureCard(card.value!);
    const scene = picture && (await chooseScene());
    if (!scene) return;
    const { sharePictures } = await import('@/engine/modules/share-sheet');
    const result = await sharePictures({ scene, pictures: [picture] });
    if (result === false) showToast('分享失败');
    else if (result && sharedMessage) showToast(sharedMessage);
  });
  return { isReady, saving, save, sharing, share };
}
