import type { WxPayOrderInfo } from '@/widget/script/pay';
import type { YesNo } from '@/widget/script/url';

interface BargainOrderCheck {
  pro_info: { list: { specs_path: string; pro_name: string; specs_name: string; specs_price: string; num: number }[] };
  data: {
    pay_price: string;
    total_price: string;
    post_price: string;
    vip_dec: string;
    /** Maximum number of red packets that can be used. */
    may_myin: number;
    /** YES: imported goods, which need the buyer's identity. */
    is_trial: YesNo;
  };
  buy: { is_buy: YesNo };
}
interface BargainOrderRequest {
  userGuid: string;
  person: string;
  tel: string;
  addr: string;
  state: string;
  city: string;
  district: string;
  zip: string;
  paymentType: string;
  message: string;
  idcard: string;
  name: string;
  /** Red packets, 100 to a yuan. */ orderMyin: number;
  payPrice: string;
  istrial: YesNo;
}

declare module '@/widget/script/server-types' {
  interface UserService {
    /** Starts a bargain, or returns the running one. */
    'Shop/createKan'(sent: { user_guid: string }): { kan_guid: string; fq_guid: string };
    'Shop/checkOrdercp'(sent: { user_guid: string }): BargainOrderCheck;
    'Shop/createOrdercp'(sent: BargainOrderRequest): {
      data: {
        order_num: string;
        pay_money: string;
        goods_name: string;
        order_time: string;
        grow?: string;
        bam?: string;
        share_bam?: string;
        share_grown?: string;
        order_info?: string | WxPayOrderInfo;
      };
    };
  }
}
