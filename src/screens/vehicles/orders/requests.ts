import type { CouponRecord } from '@/screens/account/coupons/requests';
import type { PayOrderInfo } from '@/widget/script/pay';

/** Annual inspection, violations, fuel card. */
export type OrderType = 'nianshen' | 'weizhang' | 'youka';
export interface CarServiceOrderRef { orderType: OrderType; orderNum: string }
export interface CarServiceOrderRow { type: string; order_num: string; name: string; status: string; ttime: string; car_num: string }

interface Common { order_num: string; car_num: string; end_time: string; pay_type: string; /** Seconds left to pay. */ cr_time_pay: number | string }
export interface HandledViolation {
  wz_sroce: string; wz_price: string; wz_reason: string; wz_time: string; wz_addr: string; wz_poundage: string; latefine: string; refund_reason?: string;
}
export interface ViolationOrderInfo extends Common {
  or_status: string; cr_time2: string; order_total: string; preorder_payment: string; order_id: string; total_score: string; detail: HandledViolation[];
}
export interface InspectionOrderInfo extends Common, Partial<Pick<PayOrderInfo, 'order_info'>> {
  order_status: string; cr_time: string; order_money: string; pay_ment: string; register_date: string; check_date: string;
  /** 7 is the on-line test. */
  transact_type: number | string; transact_type_name: string;
  /** The agency's number, once it has one. */
  cx_order_id: string;
  order_mark: string;
}
export interface FuelCardOrderInfo extends Common {
  or_status: string; ttime: string; cz_money: string; payment: string; flue_idcard: string; chargetype: string; flue_name: string; flue_tel: string;
}

type Lists = Record<'all' | OrderType | 'wash', CarServiceOrderRow[]>;

declare module '@/widget/script/url' {
  interface UserService {
    /** All lists with the first page, later the rows of the one that is asked for. */
    'My/myOrder'(sent: { userGuid: string; type: 'all' | OrderType; page: number }): { data: Lists | CarServiceOrderRow[] };
    /** With the way to pay it signs the waiting order. */
    'My/yearCheckInfo'(sent: { orderNum: string; pay_type?: string }): InspectionOrderInfo;
    'My/wzInfo'(sent: { orderNum: string }): ViolationOrderInfo;
    'My/youkaInfo'(sent: { orderNum: string }): FuelCardOrderInfo;
    'My/cancelOrder'(sent: { orderNum: string; type: OrderType }): object;
    /** How far the agency is, and where the papers go. */
    'Cartrial/getOrderInfo'(sent: { orderid: string; exorderid: string }): Bare<{ msg: string; data?: { mailAddress?: { name: string; phone: string; location: string }; tracks?: { description: string }[] } }>;
    'My/getTypeCouponCount'(sent: { userGuid: string; type: 'WZ' | 'NS' }): { coupon_num: number };
    'My/getTypeCouponList'(sent: { userGuid: string; type: 'WZ' | 'NS' }): { coupon: { count: number; list: CouponRecord[] } };
  }
}
