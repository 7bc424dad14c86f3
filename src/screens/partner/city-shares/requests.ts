import type { WxPayOrderInfo } from '@/widget/script/pay';
import type { YesNo } from '@/widget/script/url';

/** A city has one initiator and any number of holders. */
export type CityRole = 'initiator' | 'holder';

export interface CityShareCity {
  id: string;
  city_name: string;
  city_code: string;
  is_have_initiator: YesNo;
  /** Shares still for sale, holders so far, and all shares. */
  fen_num: number;
  sell_num: number;
  zong_num: number;
  /** The city's level: 一, 二, 三. */
  type: string;
}
interface AreaGroup {
  name: string;
  sub: { name: string }[];
}

/** The chosen city and number of shares, for the payment page. */
export interface CityShareChoice {
  type: CityRole;
  num: number;
  city_code: string;
  city: string;
  fen_num: number;
  zong_num: number;
  /** The price of one share in yuan. */
  meony: number;
  /** The city's level. */
  citytype: string;
}
/** Data for the contract on city shares. Fields that the user hasn't filled in yet are empty or missing. */
export interface CityContractParam {
  islook: false;
  isautograph: boolean;
  /** File name of an earlier signature. */
  autographimg?: string;
  name?: string;
  tel?: string;
  addr?: string;
  idcard?: string;
  num: number;
  city: string;
  citytype: string;
  zong_num: number;
  /** Total price of the shares in yuan. */
  total: string;
}

interface CityShareOrder {
  user_guid: string;
  name: string;
  tel: string;
  addr: string;
  type: CityRole;
  num: number;
  city_code: string;
  city: string;
  idcard: string;
  pay_type: string;
  area: string;
  /** File name of the signature. */
  img: string;
}

declare module '@/widget/script/server-types' {
  interface UserService {
    /** Cities by first letter, beside `status` and `msg`. */
    'Declaration/get_city'(): RawReply<Record<string, CityShareCity[] | string | number>>;
    'Declaration/intro'(): Record<CityRole, string> & { num_money: number | string };
    'Declaration/get_area'(sent: { city_code: string }): RawReply<AreaGroup[]>;
    'Declaration/create_order'(sent: CityShareOrder): {
      order_num: string;
      money: string;
      time: string;
      order_info?: string | WxPayOrderInfo;
    };
  }
}
