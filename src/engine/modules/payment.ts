import { showToast } from '../dialogs';
import { REFUSED, request } from '../http';
import { phone, usersAreReal } from '../phone';
import { visitPartner } from './partner';

export const isAlipayInstalled = () => phone.alipay;

/** What the person sees of an order before paying it: the goods and the sum, as far as the server names them. */
export interface Named { goodsName?: string; payMoney?: string | number }
const describe = ({ goodsName, payMoney }: Named) => [goodsName, payMoney !== undefined && payMoney !== '' && `¥${payMoney}`].filter(Boolean).join('\n');

/** What Alipay was told of the order. It stands among the signed fields, as a rule as JSON in one of them. */
function readSigned(order: URLSearchParams): Named {
  let { subject, total_amount }: { subject?: string; total_amount?: string } = Object.fromEntries(order);
  try { ({ subject = subject, total_amount = total_amount } = JSON.parse(order.get('biz_content') ?? '{}')); } catch { /* Then the reply of our own server has to do. */ }
  return { ...subject && { goodsName: subject }, ...total_amount && { payMoney: total_amount } };
}

/** Has the order settled. Only a plain yes is paid, and without a plain no the money may have gone all the same. */
async function settle(app: string, fields: object): Promise<boolean | undefined> {
  const { reply, failure } = await request<{ paid?: unknown }>({ url: `/${app}/pay`, fields });
  if (failure?.code === REFUSED && failure.statusCode! < 500) return false;
  return typeof reply?.paid === 'boolean' ? reply.paid : undefined;
}

/** At a desk the person plays how it ends. Real users confirm or cancel, and the server tells the rest. */
const askToPay = <Result>(app: string, order: string, paid: Result, failed: Result, unknown: Result, cancelled: Result) =>
  visitPartner(app, order, { 确认付款: paid, ...!usersAreReal && { 付款失败: failed, 没有返回结果: unknown }, 取消: cancelled });

/** Pays a signed order with Alipay. Settles with its result code: 9000 is paid. `begins` runs before money may move. */
export async function payWithAlipay(orderInfo: string, named?: Named, begins?: () => void) {
  const code = await askToPay('支付宝', describe({ ...named, ...readSigned(new URLSearchParams(orderInfo)) }), '9000', '4000', '6004', '6001');
  if (code !== '9000') return code;
  begins?.();
  const paid = await settle('alipay', { order_info: orderInfo });
  if (paid === false) showToast('支付失败', 'middle');
  return paid ? code : paid === false ? '4000' : '6004';
}

export interface WeChatOrder { appId: string; partnerId: string; prepayId: string; nonceStr: string; timeStamp: string; package: string; sign: string }

/** Pays a signed order with WeChat Pay. Settles with whether it was paid; nothing means that nobody knows. */
export async function payWithWeChat(order: WeChatOrder, named: Named = {}, begins?: () => void): Promise<boolean | undefined> {
  const paid = await askToPay<boolean | undefined>('微信支付', describe(named) || `订单 ${order.prepayId}`, true, false, undefined, false);
  if (!paid) return paid;
  begins?.();
  return settle('wxpay', order);
}
