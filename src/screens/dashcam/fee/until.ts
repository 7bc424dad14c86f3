import { store } from '@/engine/store';
import { wasPaidLately } from '@/widget/script/paid-lately';

const keyOf = (eye_device_id: string) => `feeUntil/${eye_device_id}`;

/** Until when a dashcam's service is paid for, before more of it is bought. */
export const keepUntil = (eye_device_id: string, day?: string) => store.set(keyOf(eye_device_id), day);
/** More has just been paid for by a partner, and the user service, which still tells the day from before, may only be late. */
export const isStillOld = (eye_device_id: string, day?: string) => wasPaidLately('VT-XF', eye_device_id) && store.get(keyOf(eye_device_id)) === day;
