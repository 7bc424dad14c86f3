import type { OrderReply, WxPayOrderInfo } from '@/widget/script/pay';
import type { YesNo } from '@/widget/script/url';

/** The vehicle to recharge. Its first recharge is how it joins, and needs the city too. */
export interface PlanCarData {
  car_num: string;
  car_guid: string;
  /** The vehicle's balance before the recharge, in yuan. */
  car_menoy: number | string;
  province?: string;
  city?: string;
  /** Whether the wallet tops a low balance up. */
  is_kou: YesNo;
  is_first: YesNo;
}
export interface SrbPayPageData {
  car_data: PlanCarData;
  is_join: 'NO' | 'alredayYES';
  issign?: YesNo;
}

/** With `car_num` the vehicle can't be changed. */
export interface SrbJoinPageData {
  userguid: string;
  car_num?: string;
  car_guid?: string;
  car_menoy?: number | string;
}

/** The plan's codes for payment ways. */
export type PlanPayType = 'WX' | 'ALI' | 'ZOVA';
export const payTypes = { WXPAY: 'WX', ALIPAY: 'ALI', BAGEPAY: 'ZOVA' } as const;

interface RechargeRow {
  car_num: string;
  ct_time_str: string;
  money: number | string;
  pay_type: PlanPayType;
}

type PlanOrder = Pick<OrderReply, 'goodsName' | 'orderTime' | 'grow' | 'bam' | 'shareBam' | 'shareGrown'> & {
  orderNum: string;
  payMoney: number | string;
  order_info?: string | WxPayOrderInfo;
};

declare module '@/widget/script/server-types' {
  interface UserService {
    /** Wallet balance, and the minimum recharge of each vehicle. */
    'REPAIR/car_numlist'(sent: { user_guid: string }): {
      zova_money: number | string;
      car_list: { car_guid: string; low_money: number | string }[];
    };
    'REPAIR/create_order'(
      sent: Omit<PlanCarData, 'car_menoy'> & {
        user_guid: string;
        money: string;
        pay_type: PlanPayType;
      },
    ): PlanOrder;
    /** Pays an order of the plan from the wallet. */
    'REPAIR/zova_pay'(sent: {
      user_guid: string;
      car_guid: string;
      money: number | string;
      order_num: string;
      pwd: string;
    }): object;
    'REPAIR/cz_log'(sent: { user_guid: string }): { list: RechargeRow[] };
    /** Whether the wallet tops up low balances; `kouupd` toggles it. */
    'REPAIR/kousel'(sent: { user_guid: string }): { is_kou: YesNo };
    'REPAIR/kouupd'(sent: { user_guid: string }): object;
  }
}
