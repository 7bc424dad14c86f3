import type { YesNo } from '@/widget/script/url';

/** Purpose of a coupon. */
type CouponUseType =
  | 'WASH'
  | 'SHOP'
  | 'BX'
  | 'JIYOU'
  | 'YUWASH'
  | 'SRBWASH'
  | 'BUSQUAN'
  | 'NEWJIYOU'
  | 'JIYOUWB'
  | 'GUFEN_RENGOU';
/** Coupons that open the page in `win_page`. NS: inspection, WZ: violations, CQ: paint job, PAGE: any other. */
type PageCouponType = 'NS' | 'WZ' | 'CQ' | 'PAGE';
/** Not yet used, used, expired. */
export type CouponState = 'NO' | 'YES' | 'GUOQI';

export interface CouponRecord {
  guid: string;
  coupon_name: string;
  desc: string;
  /** Value, e.g. ¥50. */
  free: string;
  valid_time: string;
  ev_status: CouponState;
  ev_type: CouponUseType | PageCouponType;
  /** Text of the QR code. */
  quan_code: string;
  /** Whether a car wash has been rated. */
  is_comment: YesNo;
  win_page?: { win_name: string; win_url: string; win_page: string; fun_name: string };
}

declare module '@/widget/script/server-types' {
  interface UserService {
    'My/getCouponCount'(sent: { userGuid: string }): { no: number; yes: number; guoqi: number };
    'My/getCouponList'(sent: { userGuid: string; status: CouponState }): { coupon: { list: CouponRecord[] } };
    /** Gets a code ready to be scanned. */
    'YUwash/before_write_off'(sent: { quan_code: string }): { car_num: string };
  }
}
