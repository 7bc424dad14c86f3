import { computed, ref, shallowRef } from 'vue';
import { showAlert } from '@/engine/dialogs';
import type { Capture } from '@/engine/modules/pictures';
import { lookFirst, useAnswer } from '@/widget/script/answer';
import { useUploads } from '@/widget/script/module';
import { openPlanCentre } from '@/widget/script/plan';
import { useSending } from '@/widget/script/sending';
import { photonums, photonumstr, type Slots } from '@/widget/script/slots';
import { _getApi } from '@/widget/script/url';
import { openInWin } from '@/widget/script/win';
import { resized } from '../pictures';
import type { SrbPhotoSet } from './requests';

const PLACES = 12;

interface Rules {
  /** How few photos will do. */
  least: number;
  /** The number in the name of the first place's photo. */
  first: 0 | 1;
  /** The size in which the page shows them. */
  size: string;
  /** Photos stay out of the phone's album. */
  unsaved?: boolean;
}

/** What was sent has arrived, even when no answer said so. */
export const hasArrived = (known: SrbPhotoSet | string | undefined, img: string) => typeof known === 'object' && known.img_status === 'WAIT' && known.img === img;

/** The first photos of a vehicle on their way to the plan. */
export function usePhotoSet(car_guid: string, { least, first, size, unsaved }: Rules) {
  const { albumorcamera } = useUploads();
  const names = ref<Slots>(Array.from({ length: PLACES }));
  const shown = ref<(string | undefined)[]>(Array.from({ length: PLACES }));
  const { reply: tip } = useAnswer(() => _getApi('', 'REPAIR/is_tip', { car_guid }, 'NO'));

  function put(place: number, name: string) {
    names.value[place] = name;
    shown.value[place] = resized(`${car_guid}/${name}`, size, true);
  }
  const { send: take } = useSending(async (place: number, from: Capture['from']) => {
    const taken = await albumorcamera({ from, folder: `REPAIR/${car_guid}`, slot: place + first, unsaved });
    if (taken) put(place, taken.name);
  });

  const list = computed(() => photonumstr(names.value, car_guid));
  /** What the plan has taken; it isn't sent twice. */
  const accepted = shallowRef<string>();
  const isEnough = () => {
    if (photonums(names.value) >= least) return true;
    void showAlert(`至少上传${least}张照片`, '温馨提示');
    return false;
  };

  const { sending, send } = useSending(async () => {
    const img = list.value;
    if (img !== accepted.value) {
      const reply = await lookFirst(await _getApi('', 'REPAIR/addimg', { car_guid, img }, 'NO', { offline: 'YES', changes: ['REPAIR/reloadImg', 'REPAIR/my'] }), '', async () => {
        const known = await _getApi('', 'REPAIR/reloadImg', { car_guid }, 'NO', { offline: 'YES' });
        return hasArrived(known?.msg, img);
      });
      if (reply?.status !== 200) return reply && showAlert(reply.msg, '温馨提示');
      accepted.value = img;
      await showAlert('已成功上传照片，24小时内审核完成，请耐心等待。', '温馨提示');
    }
    if (tip.value?.car_auth === 'NO' && tip.value.car) openInWin({ name: 'carAuth', page: 'car-auth', title: '车辆认证', car_auth: true, data: tip.value.car });
    else openPlanCentre('publicity-center');
  });

  return { shown, put, take, list, accepted, isEnough, sending, send, asksWindscreens: computed(() => tip.value?.is_tip === 'YES') };
}
