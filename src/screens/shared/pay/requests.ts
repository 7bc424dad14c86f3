declare module '@/widget/script/url' {
  interface UserService {
    /** Opens a bought rescue right, which is then activated for a car. */
    'Nsas/orderPay'(sent: { user_guid: string; order_num: string }): { data: { rights_guid: string } };
    /** These tell a partner that an order is paid. Should the partner refuse, the money has gone back to the wallet. */
    'Juhe/recharge'(sent: { order_num: string }): Bare<{ error_code: number; reason: string }>;
    'Cxy/orderPay'(sent: { order_num: string; orderid: string; order_amount: number | string; user_guid: string }): Bare<{ code: number; errormsg: string }>;
    'Cartrial/settle'(sent: { order_num: string }): Bare<{ code: number; msg: string }>;
  }
}
export {};
