import type { YesNo } from '@/widget/script/url';

/**
 * WAIT: not yet decided. FAIL: refused. QUEUE, YES: to be sent back. UFH, SQUS: on the way back. CLOSE: refunded or
 * exchanged. ERR: the refund or exchange failed.
 */
export type ReturnState = 'WAIT' | 'QUEUE' | 'YES' | 'UFH' | 'SQUS' | 'FAIL' | 'CLOSE' | 'ERR';

/** Summary of a return or exchange. */
export interface ReturnSummary {
  orderNum: string;
  orderTime: string;
  cause: string;
  type: string;
  price: string;
}

export interface ReturnInfo {
  apply_status: ReturnState;
  order_info: ReturnSummary;
  /** Seconds left for sending the goods back. */
  res_time?: number;
  /** Return address, or the reason of a refusal. */
  ref_addr?: string;
  /** The couriers to choose from. */
  send_name?: string[];
  shipping_name?: string;
  shipping_code?: string;
  success_msg?: string;
  fail_msg?: string;
  content?: string;
  ref_price?: string;
  ref_time?: string;
  back_reason?: string;
  /** YES: the goods may be sent back once more. */
  is_shipping?: YesNo;
}

declare module '@/widget/script/server-types' {
  interface UserService {
    'My/applyInfo'(sent: { itemGuid: string }): ReturnInfo;
    /** Options for a return. */
    'My/saleAfter'(sent: { itemGuid: string }): {
      order_info: {
        pic_path: string;
        pro_name: string;
        specs_name: string;
        sell_price: string;
        num: number;
        order_ctnum: string;
        total_price: string;
        pay_price: string;
      };
      quit_info: { quit_price: string; quit_post: string };
      cause: string[];
    };
    /** TUI returns the goods, CHA exchanges them. `img` is a list of names as JSON text. */
    'My/createApply'(sent: {
      itemGuid: string;
      userGuid: string;
      type: 'TUI' | 'CHA';
      cause: string;
      tel: string;
      message: string;
      img: string;
      num: number;
    }): ReturnSummary & { content: string };
    'My/repealApply'(sent: { itemGuid: string }): object;
    'My/addApplyInfo'(sent: {
      orderNum: string;
      shipping_name: string;
      shipping_code: string;
      tel: string;
      message: string;
      img: string;
    }): object;
  }
}
