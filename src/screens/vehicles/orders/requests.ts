import type { CouponRecord } from '@/screens/account/coupons/requests';

/** WZ: for violations, NS: for inspections. */
export type CouponType = 'WZ' | 'NS';

/** Annual inspection, violations, fuel card. */
export type OrderType = 'nianshen' | 'weizhang' | 'youka';
export interface CarServiceOrderRef {
  orderType: OrderType;
  orderNum: string;
}
export interface CarServiceOrderRow {
  type: string;
  order_num: string;
  name: string;
  status: string;
  ttime: string;
  car_num: string;
}

export interface CommonOrderInfo {
  order_num: string;
  car_num: string;
  end_time: string;
  pay_type: string;
  /** Seconds left to pay, or the deadline in Unix time. */ cr_time_pay: number | string;
}
export interface HandledViolation {
  wz_sroce: string;
  wz_price: string;
  wz_reason: string;
  wz_time: string;
  wz_addr: string;
  wz_poundage: string;
  latefine: string;
  refund_reason?: string;
}
export interface ViolationOrderInfo extends CommonOrderInfo {
  or_status: string;
  cr_time2: string;
  order_total: string;
  preorder_payment: string;
  order_id: string;
  total_score: string;
  detail: HandledViolation[];
}
export interface InspectionOrderInfo extends CommonOrderInfo {
  order_status: string;
  cr_time: string;
  order_money: string;
  pay_ment: string;
  register_date: string;
  check_date: string;
  transact_type: number | string;
  transact_type_name: string;
  /** Order number at the agency, or ''. */
  cx_order_id: string;
  order_mark: string;
}
export interface FuelCardOrderInfo extends CommonOrderInfo {
  or_status: string;
  ttime: string;
  cz_money: string;
  payment: string;
  flue_idcard: string;
  chargetype: string;
  flue_name: string;
  flue_tel: string;
}

type OrderLists = Record<'all' | OrderType | 'wash', CarServiceOrderRow[]>;

declare module '@/widget/script/server-types' {
  interface UserService {
    /** Page 1 returns all lists, later pages only the rows of `type`. */
    'My/myOrder'(sent: { userGuid: string; type: 'all' | OrderType; page: number }): {
      data: OrderLists | CarServiceOrderRow[];
    };
    'My/yearCheckInfo'(sent: { orderNum: string }): InspectionOrderInfo;
    'My/wzInfo'(sent: { orderNum: string }): ViolationOrderInfo;
    'My/youkaInfo'(sent: { orderNum: string }): FuelCardOrderInfo;
    'My/cancelOrder'(sent: { orderNum: string; type: OrderType }): object;
    /** The agency's progress and postal address. */
    'Cartrial/getOrderInfo'(sent: { orderid: string; exorderid: string }): RawReply<{
      msg: string;
      data?: { mailAddress?: { name: string; phone: string; location: string }; tracks?: { description: string }[] };
    }>;
    'My/getTypeCouponCount'(sent: { userGuid: string; type: CouponType }): { coupon_num: number };
    'My/getTypeCouponList'(sent: { userGuid: string; type: CouponType }): {
      coupon: { count: number; list: CouponRecord[] };
    };
  }
}
