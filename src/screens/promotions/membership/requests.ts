import type { PayOrderInfo, PayWay } from '@/widget/script/pay';
import type { YesNo } from '@/widget/script/url';

export interface MemberPackage {
  meal_guid: string;
  meal_name: string;
  /** Yuan per year. */
  meal_price: string;
  meal_imgpaths: string;
  vip_meal_info: string;
  /** YES: needs the buyer's real name and ID card number. */
  is_trial?: YesNo;
  /** Delivery address: YES: required, NO: none, `undefined`: optional. */
  is_addr?: YesNo;
  /** YES: the car-wash package, which has its own page. */
  is_car?: YesNo;
  /** The pictures that explain the package. */
  vip_meal?: string[];
}

/** Parameter of the checkout page. `giftIndex`: position in the package list, if chosen there. */
export interface MemberCheckout {
  cityName: string;
  cityCode: string;
  info: MemberPackage;
  giftIndex?: number;
}

interface MemberOrderRequest {
  userGuid: string;
  mealGuid: string;
  payMoney: string;
  person: string;
  provice: string;
  city: string;
  county?: string;
  addr: string;
  tel: string;
  payType: PayWay;
  cityCode: string;
  /** The server's field ends with a blank. */ 'vipCity ': string;
  idCard: string;
  name: string;
  message: string;
  /** MD5 of user id and price. */
  encryptData: string;
}
interface MemberOrder extends Pick<PayOrderInfo, 'order_info' | 'goods' | 'grow' | 'bam' | 'pro_type'> {
  order_num: string;
  pay_money: string;
  goods_name: string;
  order_time: string;
  share_bam?: string;
  share_grown?: string;
}

export interface MemberBenefit {
  img: string;
  name: string;
  desc: string;
  /** WAIT: to claim, NO: to use, YES: used, others: expired. */ ev_status: string;
  guid: string;
  type: string;
}
export interface MemberItem {
  pic_path: string;
  name: string;
  desc: string;
  /** YES: no tracking link. */ status: string;
  shipping_name: string;
  shipping_code: string;
}
export interface MemberPrivilege {
  icon: string;
  name: string;
  desc: string;
}
interface MemberCentre {
  name: string;
  header: string;
  mem_endtime: string;
  /** The package bought, if any. */
  meal_name?: string;
  mem_repeat: { show: number; pic_path: string; name: string; re_meal: number; meal_guid: string };
  mem_item: { list: MemberItem[] };
  mem_coupon: { list: MemberBenefit[] };
  mem_equity: { list: MemberPrivilege[] };
  other_ser: { list: MemberBenefit[] };
}

declare module '@/widget/script/server-types' {
  interface UserService {
    /** Pictures of the members' benefits. */
    'Member/getEquityPic'(): RawReply<string[]>;
    /** `index` is 0 for the whole list and for its first package, and 1 for any other package. */
    'Member/mealList'(sent: { index: 0 | 1; mealGuid: string; cityCode: string }): {
      banner: { count: number; list: MemberPackage[] };
    };
    'member/mealInfo'(sent: { meal_guid: string }): {
      data: { meal_info: MemberPackage; share: { title: string; desc: string; icon: string } };
    };
    /** Members of the car wash in a city, and the number needed to open it. */
    'member/washService'(sent: { city_code: string }): { data: { count: number; member_num: number } };
    'Member/createOrder'(sent: MemberOrderRequest): MemberOrder;
    'Member/memCenter'(sent: { userGuid: string }): MemberCentre;
    'Member/getCoupon'(sent: { userGuid: string; guid: string }): object;
  }
}
