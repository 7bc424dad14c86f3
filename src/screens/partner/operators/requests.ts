/*
 * Adds the order for an operator's fee to the typed user service; `type` takes the numbers used in
 * operatorTypes.
 */
import type { WxPayOrderInfo } from '@/widget/script/pay';

declare module '@/widget/script/server-types' {
  interface UserService {
    'Yangc/createOperatorApplyOrder'(sent: {
      user_guid: string;
      type: 1 | 2 | 3;
      pay_type: string;
      province: string;
      city: string;
      district: string;
      street: string;
    }): { data: { order_info?: string | WxPayOrderInfo; goods: string } };
  }
}
