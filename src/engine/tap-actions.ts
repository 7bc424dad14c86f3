import { copyText } from './device';
import { chooseButton, showAlert } from './dialogs';
import { inWeChat } from './phone';
import { pauseSpinnersUntil } from './wait-for-user';

/** true: done; false: failed; undefined: cancelled, or the user has been told. */
export type ActionResult = boolean | undefined;

/** Browsers allow `action` only right after a tap. If the tap is too long ago, a dialog asks for another. */
async function runAfterTap(
  action: () => Promise<ActionResult | 'late'>,
  tapAgainText: string,
  button: string,
): Promise<ActionResult> {
  const result = await action();
  if (result !== 'late') return result;
  if ((await chooseButton(tapAgainText, { buttons: [button, '取消'] })) !== 0) return undefined;
  const second = await action();
  return second !== 'late' && second;
}

/** Time that a window of the system, such as the camera or the share sheet, takes to open. */
const OPENING_MS = 1000;
/**
 * Calls `callback` at the next touch on the page, which means that the user has closed a window of the system: some
 * browsers don't tell.
 */
export const onNextTouch = (callback: () => void) =>
  setTimeout(() => addEventListener('pointerdown', callback, { capture: true, once: true }), OPENING_MS);

export const canShareFiles = (files: File[]) => 'canShare' in navigator && navigator.canShare({ files });
/** Opens the system's share sheet. */
export const share = (data: ShareData, tapAgainText: string) =>
  runAfterTap(
    async () => {
      try {
        // On iOS 15 sharing never ends after a video was saved.
        await pauseSpinnersUntil(Promise.race([navigator.share(data), new Promise<void>(onNextTouch)]));
        return true;
      } catch (error) {
        const { name } = error as Error;
        if (name === 'InvalidStateError')
          return void (await showAlert('手机还没有结束上一次分享，请关闭并重新打开本应用后再试'));
        return name === 'AbortError' ? undefined : name === 'NotAllowedError' && 'late';
      }
    },
    tapAgainText,
    '分享',
  );

export const copyToClipboard = (text: string, tapAgainText: string) =>
  runAfterTap(async () => (await copyText(text)) || 'late', tapAgainText, '复制');

/** Opens an outside page in a new tab, or its app. WeChat has no tabs, so there it replaces our page. */
export const openOutsidePage = (url: string, tapAgainText: string) =>
  runAfterTap(
    async () => {
      if (inWeChat) {
        location.href = url;
        return true;
      }
      const tab = window.open(url);
      if (!tab) return 'late';
      tab.opener = null;
      return true;
    },
    tapAgainText,
    '打开',
  );
