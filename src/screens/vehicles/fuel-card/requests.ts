/*
 * Types the requests for topping up a fuel card; it holds no runtime code. `Juhe/getOrderSn`
 * returns the order in the optional `order_info`, and `Juhe/userPay` takes an `order_num` to pay
 * for it.
 */
import type { PayOrderInfo } from '@/widget/script/pay';

/** zsh: 中国石化, zsy: 中国石油. */
export type Issuer = 'zsh' | 'zsy';
export interface SavedFuelCard {
  bank_num: string;
  user_name: string;
  bank_tel: string;
  bank_type_name: Issuer;
}
/** `cardnum` units of `cardmoney` yuan; offered only with `status` 1. */
export interface FuelCardAmount {
  status: number;
  cardmoney: string;
  cardnum: string;
  carname: string;
  proid: string;
}
export interface FuelCardOrder {
  order_num: string;
  payment: string;
  flue_idcard: string;
  flue_name: string;
}

/**
 * Merges these requests into the existing `UserService`. This works as an addition only while the
 * file is a module, that is, has a top-level import or export.
 */
declare module '@/widget/script/server-types' {
  interface UserService {
    'Juhe/getUserCard'(sent: { userguid: string }): RawReply<SavedFuelCard[]>;
    'Juhe/getCardInfo'(): RawReply<Partial<Record<Issuer, FuelCardAmount[]>>>;
    'Juhe/getOrderSn'(sent: {
      userguid: string;
      payment: string;
      cz_money: string;
      proid: string;
      cardnum: string;
      carname: string;
      game_userid: string;
      gasCardTel: string;
      gasCardName: string;
      chargeType: 1 | 2;
    }): RawReply<{ error_code: number; reason?: string; order_info?: FuelCardOrder }>;
    'Juhe/userPay'(sent: { pay_type: string; user_guid: string; pay_ment: string; order_num: string }): PayOrderInfo;
  }
}
