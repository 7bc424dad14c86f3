import { computed, ref, shallowRef } from 'vue';
import { showAlert } from '@/engine/dialogs';
import type { Capture } from '@/engine/modules/pictures';
import { useUploader } from '@/widget/script/uploads';
import { goBackToMutualAidCentre } from '@/widget/script/mutual-aid';
import { countPhotos, joinPhotoPaths, type PhotoSlots } from '@/widget/script/photo-slots';
import { recoverLostReply, useReply } from '@/widget/script/reply';
import { useSubmit } from '@/widget/script/submit';
import { _getApi } from '@/widget/script/url';
import { openInWin } from '@/widget/script/win';
import { useKeptPhotos } from '../kept-photos';
import { getResizedUrl } from '../pictures';
import type { SrbPhotoSet } from './requests';

const SLOT_COUNT = 12;

interface PhotoSetOptions {
  minPhotos: number;
  /** Number of the first photo in the file names. */
  firstNumber: 0 | 1;
  /** Display size, for the image server. */
  displaySize: string;
  /** Doesn't save photos in the album. */
  skipsAlbum?: boolean;
}

/** Whether the server has these photos under review. */
export const hasPhotosUnderReview = (photoSet: SrbPhotoSet | string | undefined, img: string) =>
  typeof photoSet === 'object' && photoSet.img_status === 'WAIT' && photoSet.img === img;

/** Takes and uploads the photos that a vehicle needs. */
export function usePhotoSet(car_guid: string, { minPhotos, firstNumber, displaySize, skipsAlbum }: PhotoSetOptions) {
  const { albumorcamera } = useUploader();
  const names = ref<PhotoSlots>(Array.from({ length: SLOT_COUNT }));
  const photoUrls = ref<(string | undefined)[]>(Array.from({ length: SLOT_COUNT }));
  const { reply: hints } = useReply(() => _getApi('REPAIR/is_tip', { car_guid }, { loader: false }));

  function setPhoto(slot: number, name: string) {
    names.value[slot] = name;
    photoUrls.value[slot] = getResizedUrl(`${car_guid}/${name}`, displaySize, { skipsCache: true });
  }
  useKeptPhotos(car_guid, names, setPhoto);
  const { submit: takePhoto } = useSubmit(async (slot: number, from: Capture['from']) => {
    const name = await albumorcamera({ from, folder: `REPAIR/${car_guid}`, slot: slot + firstNumber, skipsAlbum });
    if (name) setPhoto(slot, name);
  });

  const joinedNames = computed(() => joinPhotoPaths(names.value, car_guid));
  /** Photos that the server has; not sent again. */
  const savedNames = shallowRef<string>();
  const requireEnoughPhotos = () => {
    if (countPhotos(names.value) >= minPhotos) return true;
    void showAlert(`至少上传${minPhotos}张照片`, '温馨提示');
    return false;
  };

  const { isSubmitting, submit: sendPhotos } = useSubmit(async () => {
    const img = joinedNames.value;
    const unauthenticatedCar = hints.value?.car_auth === 'NO' ? hints.value.car : undefined;
    if (img !== savedNames.value) {
      const reply = await recoverLostReply(
        await _getApi(
          'REPAIR/addimg',
          { car_guid, img },
          { loader: false, withoutReply: 'silent', changes: ['REPAIR/reloadImg', 'REPAIR/my'] },
        ),
        '',
        async () => {
          const photosReply = await _getApi(
            'REPAIR/reloadImg',
            { car_guid },
            { loader: false, withoutReply: 'silent' },
          );
          return hasPhotosUnderReview(photosReply?.msg, img);
        },
      );
      if (reply?.status !== 200) return reply && showAlert(reply.msg, '温馨提示');
      savedNames.value = img;
      const nextStep = unauthenticatedCar ? '车辆通过认证后才能申请互助，请接着上传行驶证。' : '';
      await showAlert(`已成功上传照片，24小时内审核完成，请耐心等待。${nextStep}`, '温馨提示');
    }
    if (unauthenticatedCar)
      openInWin({ name: 'carAuth', page: 'car-auth', title: '车辆认证', car_auth: true, data: unauthenticatedCar });
    else goBackToMutualAidCentre('publicity-center');
  });

  return {
    photoUrls,
    setPhoto,
    takePhoto,
    joinedNames,
    savedNames,
    requireEnoughPhotos,
    isSubmitting,
    sendPhotos,
    needsWindscreens: computed(() => hints.value?.is_tip === 'YES'),
  };
}
