import { persistentStore } from '@/engine/store';
import { sub } from '@/widget/script/money';
import { wasPaidLately } from '@/widget/script/recent-payments';
import { userGuid } from '@/widget/script/user';
import type { SrbVehicle } from './requests';

/** Store key: the car's balance before an Alipay/WeChat payment. */
const getBalanceKey = (car_guid: string) => `planBalance/${userGuid()}/${car_guid}`;
export const storeOldBalance = (car_guid: string, money: number | string) => persistentStore.set(getBalanceKey(car_guid), money);

/** Whether the balance still lacks a recharge just paid. */
export const isBalanceOutdated = ({ car_guid, money }: Pick<SrbVehicle, 'car_guid' | 'money'>) =>
  wasPaidLately('SRB', car_guid) && sub(money, persistentStore.get(getBalanceKey(car_guid))) === 0;
/** Whether the car's joining is paid, but the server doesn't know it yet. */
export const isJoinPending = ({ car_guid, status }: Pick<SrbVehicle, 'car_guid' | 'status'>) => status === 'noensure' && wasPaidLately('SRB', car_guid);
