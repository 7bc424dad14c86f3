import { ref, type ShallowRef, watch } from 'vue';
import { type DeviceInfoReply, tellDeviceRefusal } from '@/widget/script/dashcam/device';
import type { useDeviceInfo } from './info';

/** The loudspeaker: every tap goes to the dashcam, one after the other, and what it doesn't take goes back. */
export function useVolume(token: string, info: ShallowRef<DeviceInfoReply | undefined>, set: ReturnType<typeof useDeviceInfo>['set']) {
  const volume = ref(0);
  let isSending = false;
  const showTold = () => { volume.value = info.value?.volume ?? 0; };
  watch(info, () => { if (!isSending) showTold(); });

  async function setVolume(wanted: number) {
    volume.value = wanted;
    if (isSending || !info.value) return;
    isSending = true;
    while (info.value.volume !== volume.value) {
      const reply = await set({ act: 'opvolume', volume: volume.value, token }, { volume: volume.value });
      if (reply.error_code === 0) continue;
      showTold();
      tellDeviceRefusal(reply);
    }
    isSending = false;
  }
  return { volume, setVolume };
}
