import { isOldValue, rememberOldValue } from '@/widget/script/recent-payments';

/** After a payment: remembers the end date from before it. */
export const rememberExpiry = (eye_device_id: string, day?: string) =>
  rememberOldValue(['dashcam service', eye_device_id], day);
/** Whether the server still returns the end date from before a recent payment. */
export const isExpiryOutdated = (eye_device_id: string, day?: string) =>
  isOldValue(['dashcam service', eye_device_id], day);
