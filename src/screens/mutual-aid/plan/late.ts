import { owned } from '@/engine/store';
import { sub } from '@/widget/script/money';
import { wasPaidLately } from '@/widget/script/paid-lately';
import { userGuid } from '@/widget/script/user';
import type { SrbVehicle } from './requests';

/** What the plan held for a car before a partner took money for it. */
const place = (car_guid: string) => `planBalance/${userGuid()}/${car_guid}`;
export const noteBalance = (car_guid: string, money: number | string) => owned.set(place(car_guid), money);

/** A recharge is paid, but the plan still says what it said before. */
export const isBehind = ({ car_guid, money }: Pick<SrbVehicle, 'car_guid' | 'money'>) =>
  wasPaidLately('SRB', car_guid) && sub(money, owned.get(place(car_guid))) === 0;
/** The car's first recharge, which is its joining, is paid, but the plan doesn't know the car yet. */
export const isJoining = ({ car_guid, status }: Pick<SrbVehicle, 'car_guid' | 'status'>) => status === 'noensure' && wasPaidLately('SRB', car_guid);
