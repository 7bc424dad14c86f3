import { askConfirm, showAlert } from '@/engine/dialogs';
import { sendEvent } from '@/engine/events';
import { usePage } from '@/engine/page';
import { backToDashcams } from '@/widget/script/dashcam';
import { _vtlj_Api, tellDeviceRefusal } from '@/widget/script/dashcam/device';
import { useSending } from '@/widget/script/sending';
import { _hideLoader, _showLoader } from '@/widget/script/tk';
import { _getVtlApi } from '@/widget/script/url';
import { useConfirmation } from './confirmation';

/** Seconds after which the cloud's list is looked into. */
const LOOKS = [15, 30, 45, 60];
/** The dashcam wants an account, but not whose. */
const ACCOUNT = '138 xxxxxxxx';

/** Gives the dashcam back: it is told first, and the cloud hears of it from the dashcam. */
export function useUnbinding(token: string, car_id: string) {
  const { begin, wait } = useConfirmation('device_unbind_success');
  async function isGone() {
    const reply = await _getVtlApi('', 'user/device', '', 'NO', { unseen: true });
    return reply?.code === 200 ? !(reply.data ?? []).some(({ bind_token }) => bind_token === token) : undefined;
  }
  function succeed() {
    sendEvent('loadvtl');
    void showAlert('解绑成功', '提示');
    backToDashcams();
  }

  const { sending, send } = useSending(async () => {
    if (await askConfirm('是否解除绑定', { title: '提示' }) !== 0) return;
    begin();
    _showLoader('解绑中');
    const reply = await _vtlj_Api('', { act: 'unbind', account: ACCOUNT, token, car_id }, 'NO', { offline: 'YES', changes: ['user/device'] });
    // The cloud may have heard of it while the dashcam's answer was lost.
    const isHeard = reply.error_code === undefined && await isGone();
    if (reply.error_code !== 0 && !isHeard) {
      _hideLoader();
      return tellDeviceRefusal(reply);
    }
    const outcome = isHeard || await wait('解绑中', LOOKS, isGone);
    if (outcome === 'unchanged') return showAlert('解绑失败请检查网络重试', '提示');
    if (outcome === 'unknown') return showAlert('解绑失败请重试', '提示');
    _hideLoader();
    succeed();
  });
  // The dashcam has done it, though its answer was lost or the wait was over.
  usePage().listen('device_unbind_success', () => { if (!sending.value) succeed(); });
  return send;
}
