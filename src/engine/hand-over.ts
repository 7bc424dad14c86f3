import { copyText } from './device';
import { askConfirm } from './dialogs';
import { inWeChat } from './phone';

/** True: done. False: it failed. Nothing: the user has given up, or knows already how it stands. */
export type Ending = boolean | undefined;

/** Browsers hand things to other apps only right after a tap. What has taken longer gets a button of its own. */
async function afterTap(work: () => Promise<Ending | 'late'>, ready: string, button: string): Promise<Ending> {
  const ending = await work();
  if (ending !== 'late') return ending;
  if (await askConfirm(ready, { buttons: [button, '取消'] }) !== 0) return undefined;
  const second = await work();
  return second !== 'late' && second;
}

export const canShare = (files: File[]) => 'canShare' in navigator && navigator.canShare({ files });
/** Opens the system's share sheet. */
export const share = (shared: ShareData, ready: string) => afterTap(async () => {
  try {
    await navigator.share(shared);
    return true;
  } catch (error) {
    const { name } = error as Error;
    return name === 'AbortError' ? undefined : name === 'NotAllowedError' && 'late';
  }
}, ready, '分享');

export const copy = (text: string, ready: string) => afterTap(async () => await copyText(text) || 'late', ready, '复制');

/** Opens a page of others beside the app, or the app that it belongs to. WeChat's browser has room for one page only. */
export const openBeside = (address: string, ready: string) => afterTap(async () => {
  if (inWeChat) {
    location.href = address;
    return true;
  }
  const opened = window.open(address);
  if (!opened) return 'late';
  opened.opener = null;
  return true;
}, ready, '打开');
