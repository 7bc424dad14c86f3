import { REFUSED, request } from '../http';
import { phone } from '../phone';
import { visitPartner } from './partner';

export const isAlipayInstalled = () => phone.alipay;

/** What the person sees of an order before paying it. */
const describe = (order: URLSearchParams) => [order.get('subject'), order.get('total_amount') && `¥${order.get('total_amount')}`].filter(Boolean).join('\n');

/** Pays a signed order with Alipay. Settles with its result code: 9000 is paid. */
export async function payWithAlipay(orderInfo: string) {
  const code = await visitPartner('支付宝', describe(new URLSearchParams(orderInfo)), { 确认付款: '9000', 付款失败: '4000', 没有返回结果: '6004', 取消: '6001' });
  if (code !== '9000') return code;
  const { failure } = await request({ url: '/alipay/pay', fields: { order_info: orderInfo } });
  // Without an answer the money may have gone all the same.
  return !failure ? code : failure.code === REFUSED ? '4000' : '6004';
}

export interface WeChatOrder { appId: string; partnerId: string; prepayId: string; nonceStr: string; timeStamp: string; package: string; sign: string }

/** Pays a signed order with WeChat Pay. Settles with whether it was paid; nothing means that nobody knows. */
export async function payWithWeChat(order: WeChatOrder): Promise<boolean | undefined> {
  const paid = await visitPartner<boolean | undefined>('微信支付', `订单 ${order.prepayId}`, { 确认付款: true, 付款失败: false, 没有返回结果: undefined, 取消: false });
  if (!paid) return paid;
  const { reply, failure } = await request<{ paid: boolean }>({ url: '/wxpay/pay', fields: order });
  return failure?.code === REFUSED ? false : reply?.paid;
}
