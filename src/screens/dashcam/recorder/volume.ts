/*
 * Keeps the volume shown to the user apart from the one stored in `info`, and sends changes one at
 * a time. While a request runs, `setVolume` only records the newer value, and the running loop
 * picks it up.
 */
import { ref, type ShallowRef, watch } from 'vue';
import { type DeviceInfoReply, showDeviceRefusal } from '@/widget/script/dashcam/hotspot';
import type { useDeviceSettings } from './device-info';

/** Sends the newest value until the dashcam has it; a refusal restores the old one. */
export function useVolume(
  token: string,
  info: ShallowRef<DeviceInfoReply | undefined>,
  changeInfo: ReturnType<typeof useDeviceSettings>['changeInfo'],
) {
  const volume = ref(0);
  let isSending = false;
  const showSavedVolume = () => {
    volume.value = info.value?.volume ?? 0;
  };
  // During sending, an update of `info` must not overwrite a newer choice that still waits to be
  // sent.
  watch(info, () => {
    if (!isSending) showSavedVolume();
  });

  async function setVolume(newVolume: number) {
    volume.value = newVolume;
    if (isSending || !info.value) return;
    isSending = true;
    // If 3 is being sent when the user picks 5, the next round sends 5. The loop ends only because
    // an accepted volume reaches `info` through `changeInfo`.
    while (info.value.volume !== volume.value) {
      const reply = await changeInfo({ act: 'opvolume', volume: volume.value, token }, { volume: volume.value });
      if (reply.error_code === 0) continue;
      // Makes both values equal again, which also ends the loop; a volume chosen meanwhile is
      // dropped.
      showSavedVolume();
      showDeviceRefusal(reply);
    }
    isSending = false;
  }
  return { volume, setVolume };
}
