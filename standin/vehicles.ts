import type { VehicleRecord } from '@/screens/vehicles/requests';
import { accounts, table } from './world';

/** A vehicle, whose it is, and the picture that the home shows of it. */
export interface Vehicle extends VehicleRecord { user: string; picture: string }

const licence = { car_model: '', engine_num: '', frame_num: '', reg_time: '', fz_time: '', authimg: '', authimg2: '' };
const photographed = { authimg: 'card/licence-front.png', authimg2: 'card/licence-back.png' };

export const vehicles = table<Vehicle>(() => [
  {
    id: '1', car_guid: 'car-1', user: accounts.owner, car_num: '川A8Z66K', car_pro: '远途', car_pro_sub: '远途 M7', pro_logo: 'brand/远途.png', picture: 'car/suv-m7.png',
    car_auth: 'YES', obd: 'KV2026110823', route: '36', wz: '2', danger: '1', owner: '林知夏', owner_idcard: '510104199203151220',
    car_model: '远途牌YT6470', engine_num: 'E4T15B20883', frame_num: 'LYT64708XN1006621', reg_time: '2022-05-18', fz_time: '2022-05-20', ...photographed,
  },
  {
    id: '2', car_guid: 'car-2', user: accounts.owner, car_num: '川AD39201', car_pro: '星驰', car_pro_sub: '星驰 e3', pro_logo: 'brand/星驰.png', picture: 'car/hatch-e3.png',
    car_auth: 'WAIT', obd: 'YES', route: '0', wz: '0', danger: '0', ...licence, engine_num: 'TZ200XS', frame_num: 'LXC7001E5P0031187', reg_time: '2024-09-02', fz_time: '2024-09-03', ...photographed,
  },
  {
    id: '3', car_guid: 'car-3', user: accounts.owner, car_num: '川B5K718', car_pro: '安行', car_pro_sub: '安行 320', pro_logo: 'brand/安行.png', picture: 'car/sedan-320.png',
    car_auth: 'NO', obd: 'NO', route: '0', wz: '0', danger: '0', ...licence,
  },
  {
    id: '4', car_guid: 'car-4', user: accounts.merchant, car_num: '川A71C09', car_pro: '远途', car_pro_sub: '远途 V9', pro_logo: 'brand/远途.png', picture: 'car/mpv-v9.png',
    car_auth: 'YES', obd: 'NO', route: '0', wz: '0', danger: '0', ...licence, ...photographed, car_model: '远途牌YT6520', engine_num: 'E4T20C11021', frame_num: 'LYT65209XN1000345', reg_time: '2021-03-11', fz_time: '2021-03-12',
  },
]);

export const vehiclesOf = (user: string | undefined) => vehicles.filter(vehicle => vehicle.user === user);
