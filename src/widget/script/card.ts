import { ref, type ShallowRef } from 'vue';
import { chooseAction, showToast } from '@/engine/dialogs';
import { savePicture } from '@/engine/files';
import type { Scene } from '@/engine/modules/share-sheet';
import { usePage } from '@/engine/page';
import { useSending } from './sending';

const scenes: Scene[] = ['session', 'timeline'];
/** Asks whom to share with. Nothing when the person gives up. */
export async function chooseScene(labels: [chat: string, moments: string] = ['微信好友', '朋友圈']) { return scenes[await chooseAction(labels)]; }

/** Draws a part of the page as a picture. Nothing when that fails; the user hears of it. */
export function useDrawing() {
  const page = usePage();
  return async (card: HTMLElement) => {
    try {
      return await page.wait(async () => (await import('@/engine/modules/pictures')).takeElement(card));
    } catch {
      showToast('图片没有生成，请重试', 'middle');
      return undefined;
    }
  };
}

/** A part of the page that goes out as a picture, as soon as its QR code is there or has failed. */
export function useCard(card: Readonly<ShallowRef<HTMLElement | null>>, saved: string, shared?: string) {
  const drawCard = useDrawing();
  const isReady = ref(false);
  const { sending: saving, send: save } = useSending(async () => {
    const picture = await drawCard(card.value!);
    if (!picture) return;
    try {
      if (await savePicture(picture, `mirelo-${Date.now()}.png`)) showToast(saved, 'middle');
    } catch { showToast('图片没有保存，请重试', 'middle'); }
  });
  const { sending: sharing, send: share } = useSending(async () => {
    const picture = await drawCard(card.value!);
    const scene = picture && await chooseScene();
    if (!scene) return;
    const { sharePictures } = await import('@/engine/modules/share-sheet');
    const ending = await sharePictures({ scene, pictures: [picture] });
    if (ending === false) showToast('分享失败');
    else if (ending && shared) showToast(shared);
  });
  return { isReady, saving, save, sharing, share };
}
