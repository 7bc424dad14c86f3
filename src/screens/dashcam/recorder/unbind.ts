import { chooseButton, showAlert } from '@/engine/dialogs';
import { sendEvent } from '@/engine/events';
import { usePage } from '@/engine/page';
import { goBackToDashcamHome } from '@/widget/script/dashcam';
import { _vtlj_Api, isReplyLost, showDeviceRefusal } from '@/widget/script/dashcam/hotspot';
import { useSubmit } from '@/widget/script/submit';
import { _hideLoader, _showLoader } from '@/widget/script/tk';
import { _getVtlApi } from '@/widget/script/url';
import { useCloudConfirmation } from './cloud-confirmation';

/** Seconds after which the cloud's list is checked. */
const CHECK_SECONDS = [15, 30, 45, 60];
const QUESTION = '是否解除绑定？解除后将无法查看它的消息、停车监控视频和行驶轨迹。如要转让，请先格式化存储卡。';
/** Required, but ignored by the dashcam. */
const ACCOUNT = '138 xxxxxxxx';

/** Unbinds the dashcam from the car. The dashcam then informs the cloud. */
export function useDashcamUnbinding(token: string, car_id: string) {
  const { reset, waitForCloud } = useCloudConfirmation('device_unbind_success');
  async function checkUnbound() {
    const reply = await _getVtlApi('user/device', {}, { loader: false, isSilent: true });
    return reply?.code === 200 ? !(reply.data || []).some(({ bind_token }) => bind_token === token) : undefined;
  }
  function succeed() {
    sendEvent('loadvtl');
    // First, as an alert waits while another window covers its page.
    goBackToDashcamHome();
    void showAlert('解绑成功', '提示');
  }

  const { isSubmitting, submit: unbind } = useSubmit(async () => {
    if ((await chooseButton(QUESTION, { title: '提示' })) !== 0) return;
    reset();
    _showLoader('解绑中');
    const reply = await _vtlj_Api(
      { act: 'unbind', account: ACCOUNT, token, car_id },
      { loader: false, withoutReply: 'silent', changes: ['user/device'] },
    );
    // The unbinding may have worked, with only the answer lost.
    const isConfirmed = isReplyLost(reply) && (await checkUnbound());
    if (reply.error_code !== 0 && !isConfirmed) {
      _hideLoader();
      return showDeviceRefusal(reply);
    }
    const outcome = isConfirmed ? 'listed' : await waitForCloud('解绑中', CHECK_SECONDS, checkUnbound);
    if (outcome === 'unchanged') return showAlert('解绑失败请检查网络重试', '提示');
    if (outcome === 'unknown') return showAlert('解绑失败请重试', '提示');
    _hideLoader();
    succeed();
  });
  // A late confirmation: the answer was lost, or the wait has timed out.
  usePage().listen('device_unbind_success', () => {
    if (!isSubmitting.value) succeed();
  });
  return unbind;
}
