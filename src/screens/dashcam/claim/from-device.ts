import { askConfirm, showAlert } from '@/engine/dialogs';
import { sendEvent } from '@/engine/events';
import { download, keepFile } from '@/engine/files';
import { usePage } from '@/engine/page';
import { closeToWin, windows } from '@/engine/windows';
import type { MediaItem } from '@/widget/script/dashcam/device';
import { useUploads } from '@/widget/script/module';
import { needPermission } from '@/widget/script/permissions';
import { _hideLoader, _showLoader, _showToast } from '@/widget/script/tk';
import { _getApi, type UserApiReply } from '@/widget/script/url';
import { userGuid } from '@/widget/script/user';
import { openInWin } from '@/widget/script/win';
import { type MediaListParam, videoAddress, words } from '../album/media';

/** Before and after the accident. */
const CLIPS = 2;
const CLAIM = 'srb-mutual-aid-application';

/** Uploads clips straight from the dashcam and hands them over to a claim. */
export function useClaimClips({ token, car_id = '', carNum = '', car_guid = '', car_pro = '' }: MediaListParam) {
  const page = usePage();
  const { upload } = useUploads();
  const showLoader = page.whileOpen(_showLoader);
  let permit: UserApiReply<'Repair/is_careye'> | undefined;
  const ask = async () => { permit = await _getApi('', 'Repair/is_careye', { car_id }, 'NO'); };
  void ask();

  async function isAllowed() {
    if (!permit) await page.wait(ask);
    if (permit?.status === 200 && permit.have_dev === 'YES') return true;
    const reason = permit ? permit.msg || '该车辆没有绑定Vantrel设备' : '网络故障,请稍后再试。';
    const mustAuthenticate = Number(permit?.status2) === 300;
    // By the next tap there may be another answer.
    permit = undefined;
    if (!mustAuthenticate) await showAlert(reason, '提示');
    else if (await askConfirm(reason, { title: '提示', buttons: ['前去认证', '取消'] }) === 0) {
      openInWin({ name: 'carAuth', page: 'car-auth', title: '车辆认证', data: { car_num: carNum, car_pro, car_guid } });
    }
    return false;
  }

  /** One after the other. Nothing when one of them did not arrive; the user knows why then. */
  async function uploadAll(ids: MediaItem['id'][]) {
    const names: string[] = [];
    showLoader('上传中');
    try {
      for (const id of ids) {
        const file = await page.wait(signal => download(videoAddress(id), { signal }));
        if (!file) return void showAlert('上传失败请重新上传');
        const name = `${userGuid()}/${Date.now() + names.length}.mp4`;
        if (!await upload(keepFile(new Blob([file], { type: 'video/mp4' })), `REPAIR/${name}`)) return void _showToast('视频上传失败。');
        names.push(name);
        if (names.length < ids.length) showLoader(`已上传完成${names.length}`);
      }
      return names;
    } finally { _hideLoader(); }
  }

  /** `ids`: what is ticked, in that order; nothing while nothing can be ticked. */
  return async (ids?: MediaItem['id'][]) => {
    if (!ids) return showAlert(words[0].choose, '提示');
    if (!await isAllowed()) return;
    if (ids.length !== CLIPS) return showAlert('请上传碰撞前后30s，共2个视频', '温馨提示');
    if (await askConfirm('是否确定将视频上传，用于互助申请', { title: '提示' }) !== 0) return;
    // A claim says where the car is.
    if (!windows.some(({ name }) => name === CLAIM) && !await needPermission('location')) return;
    const uplodearry = (await uploadAll(ids))?.join();
    if (!uplodearry) return;
    await showAlert('上传完成', '提示');
    sendEvent('video_stutas', { uplodearry, ...carNum && { car_nums: carNum } });
    // The claim that has led here keeps what was typed.
    if (!closeToWin(CLAIM)) openInWin({ name: CLAIM, page: CLAIM, title: '申请互助', data: { uplodearry, bind_token: token, ...car_id ? { car_id, carNum, car_guid } : { car_id: '', carNum: '', car_guid: '' } } });
  };
}
