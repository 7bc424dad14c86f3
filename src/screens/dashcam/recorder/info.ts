import { sendEvent } from '@/engine/events';
import { usePage } from '@/engine/page';
import { useAnswer } from '@/widget/script/answer';
import { dashcams } from '@/widget/script/dashcam';
import { _vtlj_Api, type Act, type DeviceActRequest, type DeviceInfoReply, type DeviceRefusal, tellDeviceRefusal } from '@/widget/script/dashcam/device';
import { isSame } from '@/widget/script/reading';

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
  /** Has the dashcam take what the command changes. When its answer is missing, what it then tells of itself decides. */
  async function set<Name extends Act>(command: DeviceActRequest<Name>, changed: Partial<DeviceInfoReply>, loader = 'NO'): Promise<DeviceRefusal | { error_code: 0 }> {
    const { error_code, error_msg } = await _vtlj_Api('', command, loader, { offline: 'YES', changes: ['info'] });
    if (error_code === undefined) await load();
    else if (error_code === 0) info.value = { ...info.value!, ...changed };
    const isDone = error_code === 0 || error_code === undefined && isSame({ ...info.value, ...changed }, info.value);
    return isDone ? { error_code: 0 } : { error_code, error_msg };
  }
  return {
    info, failed, load, again, set,
    /** For what a tap changes. Asks again when it isn't known yet. */
    isKnown() {
      if (!info.value) void again();
      return Boolean(info.value);
    },
  };
}
