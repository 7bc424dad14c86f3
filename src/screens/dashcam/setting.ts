import { computed, shallowRef } from 'vue';
import { usePage } from '@/engine/page';
import { lookFirst, useAnswer } from '@/widget/script/answer';
import type { DeviceCloudSetting } from '@/widget/script/dashcam/requests';
import { isSame } from '@/widget/script/reading';
import { _getVtlApi, type LoaderMode } from '@/widget/script/url';

type Setting = Partial<DeviceCloudSetting>;
/** They may come as texts. */
const inNumbers = (setting: Setting) => Object.fromEntries(Object.entries(setting).map(([name, value]) => [name, name === 'wifi_password' ? value : Number(value)])) as Setting;

/** What the cloud keeps of a dashcam's settings. With the `uuid` a page follows what is set elsewhere. */
export function useCloudSetting(eye_device_id: string, { uuid, loader = 'NO' }: { uuid?: string; loader?: LoaderMode } = {}) {
  let text = loader;
  const { reply: kept, failed, load, need } = useAnswer<Setting>(async () => {
    const answer = await _getVtlApi('', 'Device/setting', { eye_device_id }, text);
    return answer?.code === 200 && answer.data ? inNumbers(answer.data) : undefined;
  }, { begin: () => { text = 'NO'; } });
  usePage().listen('sync_setting', message => {
    if (message.uuid !== uuid || !message.data) return;
    if (!kept.value) return void load();
    // A switch that it leaves out is off, but the fence keeps its place.
    const data = inNumbers(message.data), { electric_fence_long, electric_fence_lat, electric_fence_radius } = kept.value;
    kept.value = {
      ...data,
      electric_fence_long: data.electric_fence_long ?? electric_fence_long,
      electric_fence_lat: data.electric_fence_lat ?? electric_fence_lat,
      electric_fence_radius: data.electric_fence_radius ?? electric_fence_radius,
    };
  });

  const wanted = shallowRef<Setting>();
  /** With what is being changed, which goes back unless it is granted. */
  const setting = computed(() => kept.value && { ...kept.value, ...wanted.value });
  /** Settles with nothing when the user has been told that no answer came. */
  async function change(changed: Setting) {
    wanted.value = changed;
    const sent = await _getVtlApi('', 'PATCH Device/setting', { eye_device_id, ...changed }, '设置中', { offline: 'YES', changes: ['Device/setting'] });
    const answer = await lookFirst(sent, 'ok', async () => {
      await load();
      return isSame({ ...kept.value, ...changed }, kept.value);
    });
    if (answer?.code === 200) kept.value = { ...kept.value, ...changed };
    wanted.value = undefined;
    return answer;
  }
  return { kept, setting, failed, load, need, change };
}
