import type { PayOrderInfo, PayWay } from '@/widget/script/pay';

type YesNo = 'YES' | 'NO';

export interface MemberPackage {
  meal_guid: string;
  meal_name: string;
  /** In yuan for a year. */
  meal_price: string;
  meal_imgpaths: string;
  vip_meal_info: string;
  /** Wants the legal name and the number of the identity card. */
  is_trial?: YesNo;
  /** Something is sent home. Without a word on it the address is optional. */
  is_addr?: YesNo;
  /** The package for car washes, which has a page of its own. */
  is_car?: YesNo;
  /** The pictures that explain the package. */
  vip_meal?: string[];
}

/** What the checkout opens with. `giftIndex` is the package's place in the list, if it was chosen there. */
export interface MemberCheckout { cityName: string; cityCode: string; info: MemberPackage; giftIndex?: number }

export interface MemberOrderRequest {
  userGuid: string; mealGuid: string; payMoney: string; person: string; provice: string; city: string; county?: string; addr: string; tel: string; payType: PayWay;
  cityCode: string; /** The server knows this name with its blank only. */ 'vipCity ': string; idCard: string; name: string; message: string;
  /** The digest of user and price. */
  encryptData: string;
  /** An order that still waits for its money. */
  orderNum?: string;
}
interface MemberOrder extends Pick<PayOrderInfo, 'order_info' | 'goods' | 'grow' | 'bam' | 'pro_type'> {
  order_num: string; pay_money: string; goods_name: string; order_time: string; share_bam?: string; share_grown?: string;
}

export interface MemberBenefit { img: string; name: string; desc: string; /** WAIT can be claimed, NO can be used, YES was used; all else is over. */ ev_status: string; guid: string; type: string }
export interface MemberItem { pic_path: string; name: string; desc: string; /** YES: it needs no track any more. */ status: string; shipping_name: string; shipping_code: string }
export interface MemberRight { icon: string; name: string; desc: string }
interface MemberCentre {
  name: string; header: string; mem_endtime: string; meal_name: string;
  mem_repeat: { show: number; pic_path: string; name: string; re_meal: number; meal_guid: string };
  mem_item: { list: MemberItem[] };
  mem_coupon: { list: MemberBenefit[] };
  mem_equity: { list: MemberRight[] };
  other_ser: { list: MemberBenefit[] };
}

declare module '@/widget/script/url' {
  interface UserService {
    /** The pictures that show what members get. */
    'Member/getEquityPic'(): Bare<string[]>;
    'Member/mealList'(sent: { index: 0 | 1; mealGuid: string; cityCode: string }): { banner: { count: number; list: MemberPackage[] } };
    'member/mealInfo'(sent: { meal_guid: string }): { data: { meal_info: MemberPackage; share: { title: string; desc: string; icon: string } } };
    /** How many members the car wash has in a city, and how many it needs to open there. */
    'member/washService'(sent: { city_code: string }): { data: { count: number; member_num: number } };
    'Member/createOrder'(sent: MemberOrderRequest): MemberOrder;
    'Member/memCenter'(sent: { userGuid: string }): MemberCentre;
    'Member/getCoupon'(sent: { userGuid: string; guid: string }): object;
  }
}
