import { growthPaths } from './script/growth';

/** A vehicle of the user, as pages pass it to each other. */
export interface VehicleRecord {
  id: string;
  car_guid: string;
  /** The plate: one province character and 6 or 7 letters and digits. */
  car_num: string;
  car_pro: string;
  car_pro_sub: string;
  /** The brand's logo, by its name at the picture host. */
  pro_logo: string;
  /** From the driving licence; until that is known, pages show `car_pro`. */
  car_model: string;
  car_auth: 'YES' | 'WAIT' | 'NO';
  /** NO: no device, YES: one that is not bound yet, else the number of the bound device. */
  obd: string;
  route: string;
  wz: string;
  danger: string;
  owner?: string;
  owner_idcard?: string;
  engine_num: string;
  frame_num: string;
  reg_time: string;
  fz_time: string;
  authimg: string;
  authimg2: string;
}

export const hasBoundDevice = ({ obd }: Pick<VehicleRecord, 'obd'>) => obd !== 'NO' && obd !== 'YES';

/**
 * Server paths whose replies depend on the user's vehicles. Requests that change a vehicle name them in the option
 * `changes`.
 */
export const vehiclePaths = [
  'Car/carList',
  'Car/allCarList',
  'Car/authInfo',
  'App/index',
  ...growthPaths,
  'REPAIR/my',
  'user/device',
] as const;

/** Purpose of the vehicle picker; it decides what a tap does and which cars are allowed. */
export type VehiclePickerType =
  | 'myCar'
  | 'OBDCAR'
  | 'SRB-Joinwe'
  | 'User_info'
  | 'CQ-change'
  | 'BXCAR'
  | 'yearCheck'
  | 'illegal'
  | 'WZCAR'
  | 'WASHCAR'
  | 'srb-mutual-aid';

/** Parameter of the page that shows a success or failure. */
export interface StatusPageData {
  title: string;
  status: 'SUCCESS' | 'FAIL';
  /** Why it failed. */
  reason?: string;
  /** What the user can do about it. */
  advice?: string;
  winName: string;
  frameName?: string;
}
