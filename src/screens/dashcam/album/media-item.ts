/*
 * Lets the user save one photo or video in the phone's album or delete it from the dashcam, each
 * after a confirmation. A save hands downloadToAlbum a fresh album saver, which is finished only
 * if the file was added to it. A delete relies on the result of deleteFromDashcam, sends events
 * and closes the page last.
 */
import { chooseButton, showAlert } from '@/engine/dialogs';
import { sendEvent } from '@/engine/events';
import { createAlbumSaver, DOWNLOADED_TEXT, requireVideoSaving } from '@/engine/files';
import { usePage } from '@/engine/page';
import type { MediaItem, MediaType } from '@/widget/script/dashcam/hotspot';
import { useSubmit } from '@/widget/script/submit';
import { _hideLoader, _showLoader } from '@/widget/script/tk';
import { downloadToAlbum } from './downloads';
import { deleteFromDashcam, getMediaUrl, PHOTO, mediaTexts } from './media';

export interface MediaItemParam {
  id: MediaItem['id'];
  token: string;
}

/** Saves and deletes one photo or video. */
export function useMediaActions(type: MediaType, { id, token }: MediaItemParam) {
  const page = usePage();
  const showLoader = page.bindCallback(_showLoader);
  const askUser = async (question: string) => (await chooseButton(question, { title: '提示' })) === 0;

  const { submit: save } = useSubmit(async () => {
    // A photo skips the video check. For a video it runs before the question, so a failed check
    // ends the save without asking.
    if ((type !== PHOTO && !(await requireVideoSaving())) || !(await askUser('确认下载'))) return;
    showLoader('下载中');
    const showPercent =
      type === PHOTO
        ? undefined
        : (percent: number) => showLoader(percent < 100 ? `已下载${percent}%` : '保存到相册中');
    const albumSaver = createAlbumSaver();
    const isDownloaded = await page.runTask(signal =>
      downloadToAlbum(albumSaver, type, getMediaUrl(type, id), { onProgress: showPercent, signal }),
    );
    _hideLoader();
    if (!isDownloaded) await showAlert('下载失败', '提示');
    else if (await albumSaver.finish()) await showAlert(DOWNLOADED_TEXT);
  });
  const { submit: remove } = useSubmit(async () => {
    if (!(await askUser('是否删除'))) return;
    if (!(await deleteFromDashcam(token, type, [id]))) return showAlert('删除失败', '提示');
    // Sent only after a successful deletion; a failed one has already returned, leaving the page
    // open.
    sendEvent(type === PHOTO ? 'loadagephoto' : 'loadagevideo');
    sendEvent('albumlist');
    await showAlert(mediaTexts[type].deleted, '提示');
    page.closeWin();
  });
  return { save, remove };
}
