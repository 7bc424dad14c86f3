/** Insurance card for a person: bought first, then bound to its holder. */
export interface ProtectionCard {
  /** YFH: bought; YBD: bound. */
  status: 'YFH' | 'YBD';
  order_num: string;
  name: string;
  cardnum: string;
}

declare module '@/widget/script/server-types' {
  interface UserService {
    'Card/cardCenter'(sent: { userGuid: string }): {
      banner: string;
      pro_guid: string;
      card_info: { count: number; list: ProtectionCard[] };
    };
    'Card/rvnDetails'(sent: { cardnum: string }): {
      name: string;
      idcard: string;
      cardnum: string;
      end_time: string;
      carnum: string;
      vin_code: string;
      engine_num: string;
    };
    'Card/orderInfo'(sent: { orderNum: string }): {
      order_num: string;
      paytime: string;
      name: string;
      sendname: string;
      send_no: string;
    };
    /** 201 with `url`: the card must first be activated on that page. */
    'Card/bindRvn'(sent: { cardNum: string; userGuid: string; cardCode: string; return: string }): { url?: string };
  }
}
