import type { OrderReply, WxPayOrderInfo } from '@/widget/script/pay';
import type { YesNo } from '@/widget/script/url';
import type { PlanPayType } from '../joining/requests';

type Yuan = number | string;

/** Server paths to reload when claims change. */
export const claimPaths = ['REPAIR/help_list', 'REPAIR/help_info'] as const;

/** A member's claim for a repair, from the review to the car's return. */
export interface SrbClaim {
  guid: string;
  id: number;
  car_guid: string;
  car_num: string;
  name: string;
  tel: string;
  danger_time: string;
  danger_addr: string;
  status: 'WAIT' | 'FAIL' | 'NO' | 'YES' | 'LOSSWAIT' | 'LOSSFAIL' | 'LOSSED' | 'PAYED' | 'COMPLETE' | 'END' | 'CANCEL';
  fail_reason: string;
  /** The names of the photos, joined by commas. */
  user_image: string;
  /** The assessed damage; `undefined` before the assessment. */
  money?: Yuan;
  apply_money: Yuan;
  /** The member's costs. */
  pay: MemberCosts;
}
export interface MemberCosts {
  total_pay: Yuan;
  /** The member's part of the repair; `over`: the part above the plan's limit. */
  self: Yuan;
  over: Yuan;
  /** Added to the vehicle's balance with this payment, unless Alipay tops it up. */
  cz: Yuan;
  apply: Yuan;
  per: Yuan;
}

/** A repair that all members pay for, as published to everybody. */
export interface SrbPublicCase {
  id: number;
  name: string;
  header: string;
  car_num: string;
  join_day: number;
  status: SrbClaim['status'];
  /** Repair price, assessed price, each member's share, and the claimant's payment. */
  dingmoney: Yuan;
  money: Yuan;
  one_money: Yuan;
  pay_money: Yuan;
  danger_time: string;
  user_detail: string;
  user_image: string;
  loss_time?: string;
  receive_name: string;
  business_comname: string;
  /** The price list as HTML with escaped brackets. */
  price_detail?: string;
  business_cheqi: string;
  business_banjin: string;
  business_qian: YesNo;
  business_hou: YesNo;
  business_other_des: string;
  business_other_money: string;
  business_image: string;
  buniness_complete_time: string;
  buniness_complete: string;
  complete_img: string;
  buniness_end_time: string;
}

/** Another member's case that the user helped pay. */
export interface HelpedCase {
  id: number;
  danger_time: string;
  money: Yuan;
  car_num: string;
  ct_time: string;
}

declare module '@/widget/script/server-types' {
  interface UserService {
    'REPAIR/help_list'(sent: { user_guid: string }): { list: SrbClaim[] };
    'REPAIR/help_info'(sent: { guid: string }): { info: SrbClaim; price_detail?: string };
    /** Whether the vehicle can claim aid, and the token of its dashcam. */
    'REPAIR/car_auth'(sent: { car_guid: string }): { have_dev: YesNo; bind_token: string };
    'REPAIR/apply_help'(sent: {
      addr: string;
      car_num: string;
      car_guid: string;
      user_guid: string;
      name: string;
      tel: string;
      position: '';
      handle: '';
      desc: '';
      video: string;
      img: string;
    }): object;
    'Repair/sign_query'(sent: { car_guid: string }): { is_sign: YesNo };
    'REPAIR/create_REPAIR_order'(
      sent: MemberCosts & { cooper_guid: string; money: Yuan; pay_type: PlanPayType },
    ): OrderReply & {
      orderNum: string;
      order_info?: string | WxPayOrderInfo;
    };
    'REPAIR/helpother_lists'(sent: { user_guid: string; time: string }): {
      num: number;
      total_money: Yuan;
      list: HelpedCase[];
    };
    /** `money`: this user's part of the costs. */
    'REPAIR/helpother_info'(sent: { id: number }): { info: SrbPublicCase };
  }
}
