import { ref, type ShallowRef, watch } from 'vue';
import { _vtlj_Api, type DeviceInfoReply, tellDeviceRefusal } from '@/widget/script/dashcam/device';

/** The loudspeaker: every tap goes to the dashcam, one after the other, and what it doesn't take goes back. */
export function useVolume(token: string, info: ShallowRef<DeviceInfoReply | undefined>) {
  const volume = ref(0);
  let isSending = false;
  const showTold = () => { volume.value = info.value?.volume ?? 0; };
  watch(info, () => { if (!isSending) showTold(); });

  async function setVolume(wanted: number) {
    volume.value = wanted;
    if (isSending || !info.value) return;
    isSending = true;
    while (info.value.volume !== volume.value) {
      const sent: number = volume.value;
      const reply = await _vtlj_Api('', { act: 'opvolume', volume: sent, token }, 'NO', { changes: ['info'] });
      if (reply.error_code === 0) info.value = { ...info.value, volume: sent };
      else {
        showTold();
        tellDeviceRefusal(reply);
      }
    }
    isSending = false;
  }
  return { volume, setVolume };
}
