import { sendEvent } from '@/engine/events';
import { usePage } from '@/engine/page';
import { useAnswer } from '@/widget/script/answer';
import { dashcams } from '@/widget/script/dashcam';
import { _vtlj_Api, type DeviceInfoReply, type DeviceRefusal, tellDeviceRefusal } from '@/widget/script/dashcam/device';

interface More {
  begin?: (info: DeviceInfoReply) => unknown;
  /** Hears why the dashcam hasn't told. */
  refused?: (reply: DeviceRefusal) => unknown;
}

/** What the dashcam has told of itself. Nothing may be changed before, since commands carry its other values too. */
export function useDeviceInfo(token: string, { begin, refused }: More = {}) {
  const page = usePage();
  let reason: string | undefined;
  const { reply: info, failed, load } = useAnswer<DeviceInfoReply>(async () => {
    const reply = await _vtlj_Api('', { act: 'info' }, 'NO');
    reason = reply.error_msg;
    // On the hotspot of another dashcam that one answers.
    const own = dashcams.list?.find(({ bind_token }) => bind_token === token);
    if (reply.error_code === 0 && reply.imei && (!own || own.device_info.imei === reply.imei)) return reply;
    refused?.({ error_msg: reason });
    return undefined;
  }, { begin });
  /** Tells the user what is missing if the dashcam still doesn't answer. */
  async function again() {
    // The app may not know yet whose hotspot it is.
    sendEvent('actinfo');
    await page.wait(load);
    if (!info.value) tellDeviceRefusal({ error_msg: reason });
  }
  return {
    info, failed, load, again,
    /** For what a tap changes. Asks again when it isn't known yet. */
    isKnown() {
      if (!info.value) void again();
      return Boolean(info.value);
    },
  };
}
