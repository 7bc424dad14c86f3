/*
 * Types what the car wash screens exchange with the server: the rows and details that come back,
 * the booking that is sent, and each call's path with its fields and reply. The types feed the
 * declaration at the end, which merges the paths into WashService. An order appears there in three
 * shapes, for the list, for payment and for the detail page. At runtime just isCancelled and
 * washPaths remain.
 */
import type { PayOrderInfo } from '@/widget/script/pay';
import type { YesNo } from '@/widget/script/url';

/**
 * service_detail takes both ws_id and price_id, so a row holds the pair that its detail page
 * needs.
 */
interface WashServiceRow {
  ws_id: number;
  price_id: number;
  img: string;
  ws_name: string;
  c_user_price: string;
  ws_intro: string;
}
interface WashServiceDetail {
  banner: string[];
  ws_name: string;
  car_price: string;
  suv_price: string;
  ws_detail: string;
  present_detail: string;
  img: string;
  c_user_price: string;
  s_user_price: string;
  c_member_price: string;
  s_member_price: string;
}
/**
 * The amounts are strings; convert them before calculating.
 */
interface WashCostBreakdown {
  pay: string;
  yuanjia: string;
  quanjian: string;
  leveljian: string;
}
/**
 * save_order returns just an orderNum, with which waitPayInfo then gets the amount to pay.
 */
export interface WashBookingRequest {
  userGuid: string;
  carGuid: string;
  ws_id: number;
  /**
   * Can only be empty here: the way of paying is sent later, with checkOrder.
   */
  payType: '';
  /** 2026-12-08 9:00:00 */ bookTime: string;
  addr: string;
  tel: string;
  color: string;
  notes: string;
  couponGuid: string;
  myLat: number;
  myLng: number;
  city_code: string;
}

/** `chosenAddr`: address plus typed detail. */
export interface WashPlaceChoice {
  chosenAddr: string;
  lon: number;
  lat: number;
}
/** The day's name and its date. */
type WashBookingDay = [label: string, date: string];
/** YES can be booked, NO is full, OUT is over. */
export interface WashSlot {
  time: string;
  status: 'YES' | 'NO' | 'OUT';
}

/** UQX was cancelled by the user, AQX by the company. */
export type WashOrderStatus = 'WAIT' | 'RECEIVE' | 'WASHING' | 'FINISH' | 'CLOSED' | 'UQX' | 'AQX';
/**
 * An undefined status, as before an order has loaded, counts as not cancelled, and so does CLOSED.
 */
export const isCancelled = (status?: WashOrderStatus) => status === 'UQX' || status === 'AQX';
/** Time of each step; missing: not done yet. */
export interface WashTimes {
  payTime?: string;
  reciveTime?: string;
  washingTime?: string;
  finishTime?: string;
  closedTime?: string;
}
/**
 * The step times have no fixed format: the tests feed 2026-05-20 10:30:12, 05-20 10:41 and
 * 11:02:09.
 */
export interface WashOrderRow extends WashTimes {
  orderNum: string;
  ws_name: string;
  bookTime: string;
  carNum: string;
  isPay: YesNo;
  status: WashOrderStatus;
  /** Seconds left to pay. */ resTime: number;
}
interface WashOrderBase {
  orderNum: string;
  orderTime: string;
  serverName: string;
  carNum: string;
  carPro: string;
  carColor: string;
  carType: string;
  addr: string;
  bookTime: string;
  price: string;
  couponDec: string;
  leveljian: string;
  money: string;
}
/**
 * Has no status or step times; the seconds left are what tells whether it can still be paid.
 */
export interface WashUnpaidOrder extends WashOrderBase {
  resTime: number;
}
export interface WashOrderDetail extends WashOrderBase, WashTimes {
  status: WashOrderStatus;
  id: string;
  payType: string;
  endTime?: string;
  /**
   * This list, the next one and stopCause may be missing, so readers must cope with undefined.
   */
  before?: string[];
  later?: string[];
  stopCause?: string;
}

/** Server paths to reload when wash orders change. */
export const washPaths = [
  'Order/OrderList',
  'Order/orderInfo',
  'Order/waitPayInfo',
  'My/getCouponList',
  'My/getCouponCount',
  'My/myIndex',
] as const;

/**
 * Declaration merging: the key is the path, the parameter the fields sent and the return type the
 * reply. The lists of order_time match the days of order_day by position, so dropping an entry
 * from one shifts the hours to another day.
 */
declare module '@/widget/script/server-types' {
  interface WashService {
    'Service/service_list'(sent: { city_code: string }): { banner: string[]; list: WashServiceRow[] };
    'Service/service_detail'(sent: { ws_id: number; price_id: number }): WashServiceDetail;
    'Service/colorList'(sent: { userGuid: string }): { color: string[] };
    'Service/money_detail'(sent: {
      couponGuid: string;
      userGuid: string;
      ws_id: number;
      carGuid: string;
      city_code: string;
    }): WashCostBreakdown;
    'Service/save_order'(sent: WashBookingRequest): { orderNum: string };
    'Service/is_support'(sent: { myLat: number; myLng: number; userGuid: string }): {
      is_support: YesNo;
      addr_id: string;
    };
    /** Asks for an SMS once the place is served. */
    'Service/isNotice'(sent: { addr_id: string }): object;
    'Service/order_day'(): RawReply<WashBookingDay[]>;
    'Service/order_time'(sent: { myLng: number; myLat: number }): RawReply<WashSlot[][]>;
    'Order/waitPayInfo'(sent: { orderNum: string }): { orderInfo: WashUnpaidOrder };
    'Order/checkOrder'(sent: { money: string; orderNum: string; payType: string }): PayOrderInfo;
    'Order/OrderList'(sent: { userGuid: string; page: number }): {
      totalPage: number;
      order: { count: number; list: WashOrderRow[] };
    };
    'Order/orderInfo'(sent: { orderNum: string }): { orderInfo: WashOrderDetail };
    'Order/cancelOrder'(sent: { orderNum: string }): object;
    'Order/delOrder'(sent: { orderNum: string }): object;
    'Order/getServerInfo'(sent: { orderNum: string }): { server?: { img: string; ws_name: string; ws_intro: string } };
    'Order/addComment'(sent: { orderNum: string; sorce: number; content: string }): object;
  }
}
