import type { YesNo } from '@/widget/script/url';

export interface CartRow {
  id: string;
  /** Anything but YES: the goods can't be bought any more. */
  is_buy: YesNo;
  buy_msg: string;
  pic_path: string;
  pro_name: string;
  specs_name: string;
  vip_price: string;
  num: number;
  /** The most that can be bought; -1 means any number. Without it, the quantity can't be raised. */
  max_num?: number;
}

declare module '@/widget/script/server-types' {
  interface UserService {
    /** How many pieces are in the cart. */
    'Shop/getShopNum'(sent: { userGuid: string }): { data: number };
    'Shop/shopCart'(sent: { userGuid: string }): { shop_info: CartRow[] };
    'Shop/saveShop'(sent: { id: string; num: number }): object;
    /** Removes rows from the cart; ids are separated by commas. */
    'Shop/shopCartDel'(sent: { id: string }): object;
  }
}
