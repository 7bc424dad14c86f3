import { ref, shallowRef } from 'vue';
import { sendEvent } from '@/engine/events';
import { dashcams } from '@/widget/script/dashcam';
import { _vtlj_Api, type DeviceInfoReply, NOT_CONNECTED } from '@/widget/script/dashcam/device';
import { _showToast } from '@/widget/script/tk';

/** What the dashcam has told of itself. Nothing may be changed before, since commands carry its other values too. */
export function useDeviceInfo(token: string) {
  const info = shallowRef<DeviceInfoReply>();
  /** It hasn't told anything yet, and won't unless it is asked again. */
  const failed = ref(false);
  let isAsking = false;
  async function load() {
    isAsking = true;
    const reply = await _vtlj_Api('', { act: 'info' }, 'NO');
    isAsking = false;
    // On the hotspot of another dashcam that one answers.
    const own = dashcams.list?.find(({ bind_token }) => bind_token === token);
    if (reply.error_code === 0 && reply.imei && (!own || own.device_info.imei === reply.imei)) info.value = reply;
    failed.value = !info.value;
    return reply;
  }
  return {
    info, failed, load,
    /** Tells the user when it isn't known yet, and asks again. */
    isKnown() {
      if (info.value) return true;
      _showToast(NOT_CONNECTED);
      if (!isAsking) void load();
      // The app may not know yet whose hotspot it is.
      sendEvent('actinfo');
      return false;
    },
  };
}
