/** A vehicle of the user, as pages of every part hand it on to each other. */
export interface VehicleRecord {
  id: string;
  car_guid: string;
  /** The plate: one province character and 6 or 7 letters and digits. */
  car_num: string;
  car_pro: string;
  car_pro_sub: string;
  /** The brand's logo, an object name of the picture host. */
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

/** Who shows the user's vehicles, or what belongs to them, or counts them as a task, asks for these. */
export const carPaths = ['Car/carList', 'Car/allCarList', 'Car/authInfo', 'App/index', 'My/taskCenter', 'user/device'] as const;

/** What the vehicle picker does with a tap; any other text answers for authenticated vehicles only. */
export type VehiclePickerType =
  | 'myCar' | 'OBDCAR' | 'SRB-Joinwe' | 'User_info' | 'CQ-change' | 'BXCAR' | 'yearCheck' | 'illegal' | 'WZCAR' | 'WASHCAR' | 'srb-mutual-aid';

/** What the page for a success or a failure is opened with. */
export interface StatusPageData { title: string; status: 'SUCCESS' | 'FAIL'; winName: string; frameName?: string }
