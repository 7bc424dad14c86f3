import { settings } from '@/widget/script/settings';
import type { ThingKind } from '@/widget/script/things';
import type { InsuredCar } from './requests';

/** Tells why the car can't get one of these kinds of insurance: it has that already. */
export function getInsuredNotice(car: InsuredCar | undefined, kinds: ThingKind[]) {
  if (car?.car_bx === 'YES' && kinds.includes('commercial insurance'))
    return `该车已承保商业险,如有疑问请致电客服${settings.servicePhone}`;
  if (car?.car_jqx === 'YES' && kinds.includes('compulsory insurance'))
    return `该车已承保交强险,如有疑问请致电客服${settings.servicePhone}`;
}
