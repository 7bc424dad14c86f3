import { isValueBeforePayment, rememberValueBeforePayment } from '@/widget/script/recent-payments';

/** After a payment: remembers the end date from before it. */
export const rememberExpiryBeforePayment = (eye_device_id: string, day?: string) =>
  rememberValueBeforePayment(['dashcam service', eye_device_id], day);
/** Whether the server still returns the end date from before a recent payment. */
export const isExpiryBeforePayment = (eye_device_id: string, day?: string) =>
  isValueBeforePayment(['dashcam service', eye_device_id], day);
