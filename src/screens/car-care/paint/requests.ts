import type { PayWay, WxPayOrderInfo } from '@/widget/script/pay';
/** Standard or high-end paint. */
export type PaintGrade = 'NORMAL' | 'HIGH';
type Amount = number | string;

export interface PaintPrice {
  face: Amount;
  pay_price: Amount;
  or_price: Amount;
  youhui: Amount;
}
export interface PaintPriceQuote {
  normal: PaintPrice;
  high: PaintPrice;
}

/** A paint job with its price, as passed from page to page. `postions`: the panels, joined by commas. */
export interface PaintJob extends PaintPrice {
  car_guid: string;
  postions: string;
  price_leave: PaintGrade;
}
/** A new job, or an unpaid order. */
export type PaintCheckoutParam = PaintJob & { user_guid: string } & Partial<
    Pick<PaintOrderRecord, 'order_num' | 'free' | 'coupon_guid' | 'coupon_name'>
  > & { orderTime?: string; goodsName?: string; name?: string; tel?: string; addr?: string };

export type PaintOrderState = 'NO' | 'YES' | 'USED' | 'CANCEL' | 'TUIED';
export interface PaintOrderRecord extends PaintJob {
  order_num: string;
  user_guid: string;
  car_num: string;
  /** The coupon's discount in yuan; 0 without one. */
  free: Amount;
  coupon_guid: string;
  coupon_name: string;
  is_pay: PaintOrderState;
  pay_type: PayWay | '';
  name: string;
  tel: string;
  addr: string;
  c_time: string;
  /** For the QR code. */
  code: string;
}
export type PaintOrderRow = Pick<PaintOrderRecord, 'order_num' | 'is_pay' | 'price_leave' | 'postions' | 'pay_price'>;

export interface PaintCoupon {
  coupon_guid: string;
  coupon_name: string;
  free: string;
  valid_time: string;
}

/** Server paths to reload when paint orders change. */
export const paintPaths = [
  'paint/all_order',
  'paint/order_info',
  'paint/get_coupon',
  'My/getCouponList',
  'My/getCouponCount',
  'My/myIndex',
] as const;

declare module '@/widget/script/server-types' {
  interface UserService {
    'Paint/getCar'(sent: { user_guid: string }): {
      pro_logo: string;
      car_pro: string;
      car_pro_sub: string;
      car_guid: string;
    };
    /** NO: only high-end paint. Missing if the car's price isn't known. */
    'Paint/is_select_normal'(sent: { car_guid: string }): { is_select_normal?: YesNo };
    'Paint/calcula'(sent: { postions: string }): PaintPriceQuote;
    'paint/get_coupon'(sent: { user_guid: string }): { list: PaintCoupon[] };
    /** `pay_price` and `free` go in Base64. */
    'paint/create_order'(sent: {
      user_guid: string;
      name: string;
      tel: string;
      addr: string;
      car_guid: string;
      postions: string;
      price_leave: PaintGrade;
      face: Amount;
      or_price: Amount;
      youhui: Amount;
      pay_price: string;
      free: string;
      pay_type: PayWay;
      coupon_guid: string;
    }): {
      orderNum: string;
      payMoney: string;
      goodsName: string;
      orderTime: string;
      grow: string;
      bam: string;
      shareBam: string;
      shareGrown: string;
      order_info?: string | WxPayOrderInfo;
    };
    /** `pay_type`: an unpaid order also comes with its price and signed payment data. */
    'paint/order_info'(sent: { order_num: string; pay_type?: PayWay }): {
      info: PaintOrderRecord;
      order_info?: string | WxPayOrderInfo;
      payMoney?: string;
    };
    'paint/zova_pay'(sent: { user_guid: string; car_guid: string; money: Amount; order_num: string }): object;
    'paint/all_order'(sent: { user_guid: string; page: number; status: PaintOrderState | '' }): {
      list: PaintOrderRow[];
      count: number;
    };
    'paint/cancel'(sent: { order_num: string }): object;
    'paint/tui'(sent: { order_num: string }): object;
  }
}
