import type { WxPayOrderInfo } from '@/widget/script/pay';

declare module '@/widget/script/server-types' {
  interface UserService {
    /** Orders years of service for a dashcam, signed for the chosen payment method. */
    'Custom/vt_order'(sent: {
      user_guid: string;
      eye_device_id: string;
      money: string;
      pay_type: 'ALI' | 'WX' | 'ZOVA';
    }): { order_num: string; body: string; order_info?: string | WxPayOrderInfo };
    'Custom/zova_pay'(sent: { user_guid: string; money: string; order_num: string }): object;
  }
}
