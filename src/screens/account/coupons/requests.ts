/** What using a coupon does. */
export type CouponUseType = 'WASH' | 'SHOP' | 'BX' | 'JIYOU' | 'YUWASH' | 'SRBWASH' | 'BUSQUAN' | 'NEWJIYOU' | 'JIYOUWB' | 'GUFEN_RENGOU';
/** These open the page that the coupon names: for an inspection, violations, a paint job, a wash that comes to the car, or any other. */
export type PageCouponType = 'NS' | 'WZ' | 'CQ' | 'PAGE';
/** Not yet used, used, expired. */
export type CouponState = 'NO' | 'YES' | 'GUOQI';

export interface CouponRecord {
  guid: string;
  coupon_name: string;
  desc: string;
  /** What it is worth. */
  free: string;
  valid_time: string;
  ev_status: CouponState;
  ev_type: CouponUseType | PageCouponType;
  /** What a partner's shop scans. */
  quan_code: string;
  /** Whether a car wash has been rated. */
  is_comment: 'YES' | 'NO';
  win_page?: { win_name: string; win_url: string; win_page: string; fun_name: string };
}

declare module '@/widget/script/url' {
  interface UserService {
    'My/getCouponCount'(sent: { userGuid: string }): { no: number; yes: number; guoqi: number };
    'My/getCouponList'(sent: { userGuid: string; status: CouponState }): { coupon: { list: CouponRecord[] } };
    /** Gets a code ready to be scanned. */
    'YUwash/before_write_off'(sent: { quan_code: string }): { car_num: string };
  }
}
