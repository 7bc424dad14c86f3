import type { PayOrderInfo } from '@/widget/script/pay';
import type { Thing } from '@/widget/script/things';

/** A violation from the data provider. */
export interface ViolationRecord {
  SecondaryUniqueCode: string;
  Reason: string;
  Time: string;
  Location: string;
  LocationName: string;
  Locationid: string;
  /** The fine in yuan. `Degree` holds the points. */
  count: number;
  Degree: number;
  DataSourceID: string;
  RecordType: string;
  /** 1: can be handled; 0: not, `CanprocessMsg` says why. */
  CanProcess: 0 | 1;
  CanprocessMsg: string;
}

/** Data that the authority may require. The last two are the vehicle licence's photos, which are on file. */
export type FieldType =
  | 'Name'
  | 'Phone'
  | 'CardNo'
  | 'CardId'
  | 'CarCode'
  | 'CarDrive'
  | 'FileNumber'
  | 'CheliangZhengShu'
  | 'QRCode'
  | 'XingShiZhengHao'
  | 'DriverUrl'
  | 'DriverSecondUrl'
  | 'DrivingUrl'
  | 'DrivingSecondUrl';

/** Time to pay an order. */
export const PAYMENT_PERIOD_MS = 15 * 60_000;
interface OrderedViolation {
  wz_sroce: number;
  wz_price: number;
  wz_reason: string;
  wz_cityname: string;
  wz_addr: string;
  wz_cooperpoundge: string;
}
export interface ViolationOrder {
  order_num: string;
  cr_time: string;
  degree: number;
  /** The full price. `preOrderTotal` is what the user pays without a coupon. */
  OrderTotal: string;
  preOrderTotal: string;
  wz_details: Record<string, OrderedViolation>;
}

/** Param of the payment page. */
export interface ViolationPaymentData {
  wzdata: ViolationOrder;
  carNum: string;
  /** The violations, as `checkout` knows them. */
  things: Thing[];
  /** When the time to pay ends. */
  deadline: number;
  /** The coupon chosen before. */
  coupon?: string;
  /** The page that made the order; it remembers the coupon. */
  formPage: { winName: string; frameName: string };
}

interface ViolationOrderFields {
  userguid: string;
  carguid: string;
  carnumber: string;
  carengine: string;
  carcode: string;
  order_wzinfo: Record<number, ViolationRecord>;
}

declare module '@/widget/script/server-types' {
  interface UserService {
    /** `HasData` is missing when the query failed. `type` 1 asks the authority anew. */
    'Cxy/getInfo'(sent: {
      carguid: string;
      type?: 1;
    }): RawReply<{ HasData?: boolean; Records?: ViolationRecord[]; LastSearchTime?: string; msg?: string }>;
    'Cxy/condition'(sent: { tempid: string[]; car_guid: string }): RawReply<{
      data?: { type: FieldType; len: number }[];
      car_info?: { car_num: string; engine_num: string; frame_num: string };
      xsz?: { authimg: string; authimg2: string };
      msg?: string;
    }>;
    'Cxy/saveOrder'(
      sent: ViolationOrderFields & Partial<Record<FieldType, string>>,
    ): RawReply<{ code: number; data?: ViolationOrder; errormsg?: string }>;
    'Cxy/userPay'(sent: {
      pay_type: string;
      user_guid: string;
      pay_ment: number | string;
      coupon: string;
      order_num: string;
    }): PayOrderInfo;
  }
}
