import { sendEvent } from '@/engine/events';
import { useAnswer } from '@/widget/script/answer';
import { dashcams } from '@/widget/script/dashcam';
import { _vtlj_Api, type DeviceInfoReply, type DeviceRefusal, NOT_CONNECTED } from '@/widget/script/dashcam/device';
import { _showToast } from '@/widget/script/tk';

interface More {
  begin?: (info: DeviceInfoReply) => unknown;
  /** Hears why the dashcam hasn't told. */
  refused?: (reply: DeviceRefusal) => unknown;
}

/** What the dashcam has told of itself. Nothing may be changed before, since commands carry its other values too. */
export function useDeviceInfo(token: string, { begin, refused }: More = {}) {
  const { reply: info, failed, load } = useAnswer<DeviceInfoReply>(async () => {
    const reply = await _vtlj_Api('', { act: 'info' }, 'NO');
    // On the hotspot of another dashcam that one answers.
    const own = dashcams.list?.find(({ bind_token }) => bind_token === token);
    if (reply.error_code === 0 && reply.imei && (!own || own.device_info.imei === reply.imei)) return reply;
    refused?.({ error_msg: reply.error_msg });
    return undefined;
  }, { begin });
  return {
    info, failed, load,
    /** Tells the user when it isn't known yet, and asks again. */
    isKnown() {
      if (info.value) return true;
      _showToast(NOT_CONNECTED);
      void load();
      // The app may not know yet whose hotspot it is.
      sendEvent('actinfo');
      return false;
    },
  };
}
