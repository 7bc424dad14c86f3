import type { MadeOrder, WxPayOrderInfo } from '@/widget/script/pay';
import type { PlanPayType } from '../joining/requests';

type Yuan = number | string;

/** Who shows the member's claims asks for these. */
export const claimPaths = ['REPAIR/help_list', 'REPAIR/help_info'] as const;

/** A claim for aid on its way: reviewed, assessed, paid for, repaired, handed over. */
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
  /** Of an own claim: what the damage was assessed at, or null before that. Other lists put other amounts here. */
  money?: Yuan;
  apply_money: Yuan;
  /** What the member pays. */
  pay: SelfShare;
}
export interface SelfShare {
  total_pay: Yuan;
  /** The member's own part of the repair, and what lies above the plan's limit. */
  self: Yuan;
  over: Yuan;
  /** What the vehicle's balance is topped up with, as long as Alipay doesn't do that. */
  cz: Yuan;
  apply: Yuan;
  per: Yuan;
}

/** A case that is or was paid for by all members, as everybody may read it. */
export interface SrbPublicCase {
  id: number;
  name: string;
  header: string;
  car_num: string;
  join_day: number;
  status: SrbClaim['status'];
  /** The price of the repair, the assessed price, each member's share, and what the member paid. */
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
  /** The items with markup whose angle brackets are escaped. */
  price_detail?: string;
  business_cheqi: string;
  business_banjin: string;
  business_qian: 'YES' | 'NO';
  business_hou: 'YES' | 'NO';
  business_other_des: string;
  business_other_money: string;
  business_image: string;
  buniness_complete_time: string;
  buniness_complete: string;
  complete_img: string;
  buniness_end_time: string;
}

/** A case of others to which the member has given. */
export interface HelpedCase { id: number; danger_time: string; money: Yuan; car_num: string; ct_time: string }

declare module '@/widget/script/url' {
  interface UserService {
    'REPAIR/help_list'(sent: { user_guid: string }): { list: SrbClaim[] };
    'REPAIR/help_info'(sent: { guid: string }): { info: SrbClaim; price_detail?: string };
    /** Whether aid can be asked for this vehicle, and the dashcam that is bound to it. */
    'REPAIR/car_auth'(sent: { car_guid: string }): { have_dev: 'YES' | 'NO'; bind_token: string };
    'REPAIR/apply_help'(sent: {
      addr: string; car_num: string; car_guid: string; user_guid: string; name: string; tel: string;
      position: ''; handle: ''; desc: ''; video: string; img: string;
    }): object;
    'Repair/sign_query'(sent: { car_guid: string }): { is_sign: 'YES' | 'NO' };
    'REPAIR/create_REPAIR_order'(sent: SelfShare & { cooper_guid: string; money: Yuan; pay_type: PlanPayType; orderNum?: string }): MadeOrder & {
      orderNum: string; order_info?: string | WxPayOrderInfo;
    };
    'REPAIR/helpother_lists'(sent: { user_guid: string; time: string }): { num: number; total_money: Yuan; list: HelpedCase[] };
    /** Here `money` is the member's own share. */
    'REPAIR/helpother_info'(sent: { id: number }): { info: SrbPublicCase };
  }
}
