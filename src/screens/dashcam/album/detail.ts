/*
 * Asks the user, then puts one photo or video in the phone's album or has it deleted. A save opens
 * the album before the transfer and closes it only after a successful one, with the loader hidden
 * before any alert. A delete sends its events once deleteMedia has succeeded, and closes the page
 * after the user has seen the result.
 */
import { askConfirm, showAlert } from '@/engine/dialogs';
import { sendEvent } from '@/engine/events';
import { openAlbum, takesVideos } from '@/engine/files';
import { usePage } from '@/engine/page';
import type { MediaItem, MediaType } from '@/widget/script/dashcam/device';
import { useSending } from '@/widget/script/sending';
import { _hideLoader, _showLoader } from '@/widget/script/tk';
import { deleteMedia, PHOTO, saveToPhone, words } from './media';

export interface MediaAsked { id: MediaItem['id']; token: string }

/** What the page of one photo or video does with it. */
export function useMediaItem(type: MediaType, { id, token }: MediaAsked) {
  const page = usePage();
  const showLoader = page.whileOpen(_showLoader);
  // Button 0 confirms; any other result counts as a no.
  const ask = async (question: string) => await askConfirm(question, { title: '提示' }) === 0;

  const { send: save } = useSending(async () => {
    if (type !== PHOTO && !await takesVideos() || !await ask('确认下载')) return;
    showLoader('下载中');
    // 99 shows 已下载99%, while 100 switches to the text about saving in the album. Photos report no
    // percentage.
    const tell = type === PHOTO ? undefined : (percent: number) => showLoader(percent < 100 ? `已下载${percent}%` : '保存到相册中');
    const album = openAlbum();
    const hasCome = await page.wait(signal => saveToPhone(album, type, id, { tell, signal }));
    _hideLoader();
    if (!hasCome) await showAlert('下载失败', '提示');
    else if (await album.close()) await showAlert(words[type].saved);
  });
  const { send: remove } = useSending(async () => {
    if (!await ask('是否删除')) return;
    if (!await deleteMedia(token, type, [id])) return showAlert('删除失败', '提示');
    sendEvent(type === PHOTO ? 'loadagephoto' : 'loadagevideo');
    sendEvent('albumlist');
    await showAlert(words[type].deleted, '提示');
    page.closeWin();
  });
  return { save, remove };
}
