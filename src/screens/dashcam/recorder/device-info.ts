import { watch } from 'vue';
import { sendEvent } from '@/engine/events';
import { usePage } from '@/engine/page';
import { isSameJson } from '@/widget/script/auto-refresh';
import { dashcams } from '@/widget/script/dashcam';
import {
  _vtlj_Api,
  type DeviceCommand,
  type DeviceActRequest,
  type DeviceInfoReply,
  type DeviceRefusal,
  isReplyLost,
  showDeviceRefusal,
} from '@/widget/script/dashcam/hotspot';
import { useReply } from '@/widget/script/reply';

interface InfoOptions {
  onLoaded?: (info: DeviceInfoReply) => unknown;
  /** Shows why loading has failed, also when the page opens. */
  explainsFailure?: true;
}

/** The dashcam's own settings. Load them before changing one: each command contains related ones. */
export function useDeviceSettings(token: string, { onLoaded, explainsFailure }: InfoOptions = {}) {
  const page = usePage();
  let reason: string | undefined;
  const {
    reply: info,
    failed,
    load,
  } = useReply<DeviceInfoReply>(
    async () => {
      const reply = await _vtlj_Api({ act: 'info' }, { loader: false });
      reason = reply.error_msg;
      // Ignores the answer of another dashcam.
      const dashcam = dashcams.list?.find(({ bind_token }) => bind_token === token);
      if (reply.error_code === 0 && reply.imei && (!dashcam || dashcam.device_info.imei === reply.imei)) return reply;
      return undefined;
    },
    { onFirstReply: onLoaded },
  );
  const showReason = () => showDeviceRefusal({ error_msg: reason });
  if (explainsFailure)
    watch(failed, hasFailed => {
      if (hasFailed) showReason();
    });
  /** Loads again. If the dashcam still doesn't answer, shows why. */
  async function retry() {
    // Checks whose hotspot the phone is on.
    sendEvent('actinfo');
    await page.runTask(load);
    if (!info.value) showReason();
  }
  /** Sends a command that changes settings. If its answer is lost, the settings are loaded to check. */
  async function changeInfo<Name extends DeviceCommand>(
    command: DeviceActRequest<Name>,
    newValues: Partial<DeviceInfoReply>,
    loader: string | false = false,
  ): Promise<DeviceRefusal | { error_code: 0 }> {
    const reply = await _vtlj_Api(command, { loader, withoutReply: 'silent', changes: ['info'] });
    if (isReplyLost(reply)) {
      await load();
      return isSameJson({ ...info.value, ...newValues }, info.value) ? { error_code: 0 } : reply;
    }
    if (reply.error_code === 0) info.value = { ...info.value!, ...newValues };
    return reply;
  }
  return {
    info,
    failed,
    load,
    retry,
    changeInfo,
    /** Whether the settings are loaded. If not, loads them again. */
    requireInfo() {
      if (!info.value) void retry();
      return Boolean(info.value);
    },
  };
}
