import { chooseButton, showAlert } from '@/engine/dialogs';
import { sendEvent } from '@/engine/events';
import { downloadBlob } from '@/engine/files';
import { usePage } from '@/engine/page';
import { closeWinsAbove, windows } from '@/engine/windows';
import type { MediaItem } from '@/widget/script/dashcam/hotspot';
import { createRandomDigits, useUploader } from '@/widget/script/uploads';
import { askPermissionOrAlert } from '@/widget/script/permission-alerts';
import { _hideLoader, _showLoader, _showToast } from '@/widget/script/tk';
import { _getApi, type UserApiReply } from '@/widget/script/url';
import { userGuid } from '@/widget/script/user';
import { openInWin } from '@/widget/script/win';
import { type MediaListParam, getVideoUrl } from '../album/media';

/** Before and after the accident. */
const CLIP_COUNT = 2;
const CLAIM_PAGE = 'srb-mutual-aid-application';

/** Returns a function that checks whether a claim is allowed, uploads the clips and opens the claim with them. */
export function useClaimClipUpload({ token, car_id = '', carNum = '', car_guid = '', car_pro = '' }: MediaListParam) {
  const page = usePage();
  const { upload } = useUploader();
  const showLoader = page.bindCallback(_showLoader);
  let claimCheck: UserApiReply<'Repair/is_careye'> | undefined;
  const loadClaimCheck = async () => {
    claimCheck = await _getApi('Repair/is_careye', { car_id }, { loader: false });
  };
  void loadClaimCheck();

  /** Whether the plan takes a claim for this car now. */
  async function checkCarProtected() {
    const reply = await _getApi('REPAIR/car_auth', { car_guid }, { withoutReply: 'alert' });
    if (reply && reply.status !== 200) await showAlert(reply.msg, '提示');
    return reply?.status === 200;
  }

  async function checkClaimAllowed() {
    if (!claimCheck) await page.runTask(loadClaimCheck);
    if (claimCheck?.status === 200 && claimCheck.have_dev === 'YES') return !car_guid || checkCarProtected();
    const reason = claimCheck ? claimCheck.msg || '该车辆没有绑定Vantrel设备' : '网络故障,请稍后再试。';
    const mustAuthenticate = Number(claimCheck?.status2) === 300;
    // Not cached: the next tap asks again.
    claimCheck = undefined;
    if (!mustAuthenticate) await showAlert(reason, '提示');
    else if ((await chooseButton(reason, { title: '提示', buttons: ['前去认证', '取消'] })) === 0) {
      openInWin({ name: 'carAuth', page: 'car-auth', title: '车辆认证', data: { car_num: carNum, car_pro, car_guid } });
    }
    return false;
  }

  /** Names of the clips that have arrived: after a failure only the others are sent again. */
  const sentNames = new Map<MediaItem['id'], string>();
  /** Uploads the clips in turn; `undefined` if one fails, after a message. */
  async function uploadAll(ids: MediaItem['id'][]) {
    showLoader('上传中，请勿锁屏');
    try {
      for (const [i, id] of ids.entries()) {
        if (sentNames.has(id)) continue;
        const file = await page.runTask(signal => downloadBlob(getVideoUrl(id), { signal }));
        if (!file) return void showAlert('上传失败请重新上传');
        const name = `${userGuid()}/${Date.now()}${createRandomDigits()}.mp4`;
        if (!(await upload(new Blob([file], { type: 'video/mp4' }), `REPAIR/${name}`)))
          return void _showToast('视频上传失败。');
        sentNames.set(id, name);
        if (i + 1 < ids.length) showLoader(`已上传完成${i + 1}，请勿锁屏`);
      }
      return ids.map(id => sentNames.get(id));
    } finally {
      _hideLoader();
    }
  }

  /** `ids`: selected clips in tapping order. */
  return async (ids: MediaItem['id'][]) => {
    if (!(await checkClaimAllowed())) return;
    if (ids.length !== CLIP_COUNT) return showAlert('请上传碰撞前后30s，共2个视频', '温馨提示');
    if ((await chooseButton('是否确定将视频上传，用于互助申请', { title: '提示' })) !== 0) return;
    // A claim needs the location.
    if (!windows.some(({ name }) => name === CLAIM_PAGE) && !(await askPermissionOrAlert('location'))) return;
    const uplodearry = (await uploadAll(ids))?.join();
    if (!uplodearry) return;
    await showAlert('上传完成', '提示');
    sendEvent('video_stutas', { uplodearry, ...(carNum && { car_nums: carNum }) });
    // Back to the open claim, which keeps its input.
    if (!closeWinsAbove(CLAIM_PAGE))
      openInWin({
        name: CLAIM_PAGE,
        page: CLAIM_PAGE,
        title: '申请互助',
        data: {
          uplodearry,
          bind_token: token,
          ...(car_id ? { car_id, carNum, car_guid } : { car_id: '', carNum: '', car_guid: '' }),
        },
      });
  };
}
