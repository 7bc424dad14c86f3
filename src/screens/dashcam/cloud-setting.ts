import { computed, shallowRef } from 'vue';
import { usePage } from '@/engine/page';
import { isSameJson } from '@/widget/script/auto-refresh';
import type { DeviceCloudSetting } from '@/widget/script/dashcam/requests';
import { recoverLostReply, useReply } from '@/widget/script/reply';
import { _getVtlApi, type RequestOptions } from '@/widget/script/url';

type Setting = Partial<DeviceCloudSetting>;
/** Numbers may be strings. */
const toNumbers = (setting: Setting) =>
  Object.fromEntries(
    Object.entries(setting).map(([name, value]) => [name, name === 'wifi_password' ? value : Number(value)]),
  ) as Setting;

/** The cloud's value for a switch. */
export const toCloudSwitch = (isOn: boolean) => (isOn ? 1 : 2);

/** A dashcam's settings in the cloud. With `uuid`, the page follows changes made elsewhere. */
export function useCloudSetting(
  eye_device_id: string,
  { uuid, loader = false }: { uuid?: string; loader?: boolean } = {},
) {
  const {
    reply: savedSetting,
    failed,
    load,
    requireReply,
  } = useReply(async (options: RequestOptions = { loader }): Promise<Setting | undefined> => {
    const response = await _getVtlApi('Device/setting', { eye_device_id }, options);
    return response?.code === 200 && response.data ? toNumbers(response.data) : undefined;
  });
  usePage().listen('sync_setting', message => {
    if (message.uuid !== uuid || !message.data) return;
    if (!savedSetting.value) return void load();
    // Missing switches are off, but a missing fence stays in place.
    const data = toNumbers(message.data);
    const { electric_fence_long, electric_fence_lat, electric_fence_radius } = savedSetting.value;
    savedSetting.value = {
      ...data,
      electric_fence_long: data.electric_fence_long ?? electric_fence_long,
      electric_fence_lat: data.electric_fence_lat ?? electric_fence_lat,
      electric_fence_radius: data.electric_fence_radius ?? electric_fence_radius,
    };
  });

  const pendingChange = shallowRef<Setting>();
  /** The settings with a pending change, which a refusal undoes. */
  const setting = computed(() => savedSetting.value && { ...savedSetting.value, ...pendingChange.value });
  /** Saves a change. Gives `undefined` without an answer, after a message. */
  async function change(newValues: Setting) {
    pendingChange.value = newValues;
    const response = await _getVtlApi(
      'PATCH Device/setting',
      { eye_device_id, ...newValues },
      { loader: '设置中', withoutReply: 'silent', changes: ['Device/setting'] },
    );
    const result = await recoverLostReply(response, 'ok', async () => {
      await load({ loader: false });
      return isSameJson({ ...savedSetting.value, ...newValues }, savedSetting.value);
    });
    if (result?.code === 200) savedSetting.value = { ...savedSetting.value, ...newValues };
    pendingChange.value = undefined;
    return result;
  }
  return { savedSetting, setting, failed, load, requireSetting: requireReply, change };
}
