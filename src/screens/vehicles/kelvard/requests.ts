/*
 * Describes the data that the device pages exchange with the server. The exported types are shared
 * with the pages, and the block at the end adds each request path, with what is sent and what
 * comes back, to the common `UserService` interface. All of it exists only for the compiler, so a
 * reply that differs isn't noticed at run time.
 */
import type { PayOrderInfo } from '@/widget/script/pay';
import type { YesNo } from '@/widget/script/url';
import type { VehicleRecord } from '@/widget/vehicle';

/** A vehicle with its position and device state. */
export interface TravelCar extends VehicleRecord {
  car_logo: string;
  /** YES: the device's service period has run out. */
  isRenew: YesNo;
  /**
   * Can be text or a number, so convert it before calculating. `getMapUrl` takes the position as
   * unknown if neither coordinate converts to a number other than 0.
   */
  lon: number | string;
  lat: number | string;
}
export interface ObdPosition {
  lon: number;
  lat: number;
}
/** YFH: shipped, not bound. YBD: bound. */
interface ObdDevice {
  status: 'YFH' | 'YBD';
  order_num: string;
  carnum: string;
  car_guid: string;
}
type LightState = YesNo;
interface ObdInfo {
  msg: string;
  carNum: string;
  obd: string;
  getDate: string;
  bindDate: string;
  serverDate: number;
  restDate: number;
  allDate: number;
  obdStatus: LightState;
  netStatus: LightState;
  gpsStatus: LightState;
  alertStatus: LightState;
}
export interface ObdTripRecord {
  route_id: string;
  fir_t: string;
  die_t: string;
  fir_time: string;
  die_time: string;
  miles: number;
  /**
   * A list of positions here, whereas `acc` in the reply of Obd/location is a `YesNo`.
   */
  acc: ObdPosition[];
}
/**
 * A point may lack its speed; `getSpeedColour` then draws it black instead of putting it in a
 * band.
 */
type ObdTrackPoint = ObdPosition & { speed?: number };
/**
 * These keys also form the field names in `DriveBehaviourReport`, so a renamed key changes which
 * fields are expected from the server.
 */
export type SpeedBandKey = 'disu' | 'zhongsu' | 'gaosu' | 'chaosu';
export type HarshDriving = 'jiasu' | 'jiansu' | 'zhuanwan' | 'biandao' | 'youmen' | 'chaosu';
export interface DriveBehaviourReport {
  /**
   * Four bands with three endings make 12 fields, such as `disu_km` and `gaosu_oil`. The two for
   * `daisu` make it 14; that one is no speed band and has no `_km`.
   */
  su: Record<
    `${SpeedBandKey}_km` | `${SpeedBandKey}_time` | `${SpeedBandKey}_oil` | 'daisu_time' | 'daisu_oil',
    number
  >;
  ji: Record<HarshDriving, number>;
}
export interface DrivingScore {
  miles: number;
  total: number;
  standardScore: number;
  standardLevel: number;
  info: Record<HarshDriving, number>;
}
export type AlarmSwitch = 'jar' | 'btn' | 'tow' | 'gps' | 'shake' | 'alert';

/** Param for paying a data plan. */
export interface DataPlanPayment {
  obd: string;
  /**
   * For a renewal this is the `price` from Obd/payMoney, and `walletMoney` is its `mJin`.
   */
  flowMoney: number | string;
  walletMoney: number | string;
  type: string;
  /** Window to return to after the payment. */ winName: string;
}

/**
 * Interfaces of the same name merge, so these paths join those that other request modules declare.
 * The path in quotes is the key and must match the one passed to `_getApi`.
 */
declare module '@/widget/script/server-types' {
  interface UserService {
    'Car/allCarList'(sent: { userGuid: string }): { list: TravelCar[] };
    'Obd/obdCenter'(sent: { userGuid: string }): {
      banner: string;
      pro_guid: string;
      obd_list: { count: number; list: ObdDevice[] };
    };
    'Obd/Info'(sent: { carGuid: string }): ObdInfo;
    /** Plan price. LLCZ: renewal, BXCD: new device. */
    'Obd/payMoney'(sent: { userGuid: string; obd: string; type: 'LLCZ' | 'BXCD' }): {
      price: number | string;
      mJin: number | string;
      type: string;
      isPay?: YesNo;
      content?: string;
    };
    'Obd/otherMoney'(sent: {
      userGuid: string;
      money: number | string;
      obd: string;
      type: string;
      encryptData: string;
    }): PayOrderInfo;
    'Obd/obdBind'(sent: { carGuid: string; obd: string; code: string }): object;
    'Obd/location'(sent: { carGuid: string }): {
      info: ObdPosition & { gps_time: string; speed: number; acc: YesNo; car_num: string };
    };
    'Obd/shakeAlert'(sent: { obd: string }): { list: (ObdPosition & { car_num: string; alertTime: string })[] };
    'Obd/obdMiles'(sent: { obd: string }): { cha_day: number; miles: number; jy_miles: number };
    'Obd/driveList'(sent: { obd: string; date: string; isreadcache?: 1 }): {
      total_miles: number;
      list: ObdTripRecord[];
    };
    'Obd/delroute'(sent: { obd: string; route_id: string }): object;
    'Obd/getDriveLog'(sent: { obd: string; st: string; et: string }): { poi: ObdTrackPoint[]; count: number };
    'Obd/getDriveInfo'(sent: { obd: string; route: string }): DriveBehaviourReport;
    'Obd/obdBtn'(sent: { carGuid: string }): { info: Record<AlarmSwitch, 'ON' | 'OFF'> };
    'Obd/btnConfig'(sent: { carGuid: string; type: string; btn: 'ON' | 'OFF' }): object;
    'Obd/gpsConfig'(sent: { carGuid: string; gps: 'ON' | 'OFF' }): object;
    'Obd/badDrive'(sent: { obd: string; date: string }): DrivingScore;
    'Obd/badDrive_oneDay'(sent: { obd: string; date: string }): DrivingScore;
    'Obd/btnTelList'(sent: { carGuid: string }): { list: { name: string; tel: string }[] };
    'Obd/delBtnTel'(sent: { car_guid: string; tel: string }): object;
    'Obd/addBtnTel'(sent: { carGuid: string; tel: string; name: string; code: string }): object;
  }
}
