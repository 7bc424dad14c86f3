import { isValueBeforePayment, rememberValueBeforePayment, wasPaidLately } from '@/widget/script/recent-payments';
import type { SrbVehicle } from './requests';

/** After an Alipay/WeChat payment: remembers the car's balance from before it. */
export const rememberBalanceBeforeRecharge = (car_guid: string, money: number | string) =>
  rememberValueBeforePayment(['car in plan', car_guid], money);

/** Whether the balance still lacks a recharge just paid. */
export const isBalanceOutdated = ({ car_guid, money }: Pick<SrbVehicle, 'car_guid' | 'money'>) =>
  isValueBeforePayment(['car in plan', car_guid], money);
/** Whether the car's joining is paid, but the server doesn't know it yet. */
export const isJoinPending = ({ car_guid, status }: Pick<SrbVehicle, 'car_guid' | 'status'>) =>
  status === 'noensure' && wasPaidLately('car in plan', car_guid);
