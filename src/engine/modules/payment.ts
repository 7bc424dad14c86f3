import { showAlert, showToast } from '../dialogs';
import { HTTP_ERROR, request } from '../http';
import { phone, usersAreReal } from '../phone';
import { simulateApp } from './simulated-app';

export const isAlipayInstalled = () => phone.alipay;

/** Order details shown before paying: goods and amount, if the server gives them. */
export interface OrderSummary {
  goodsName?: string;
  payMoney?: string | number;
}
const describeOrder = ({ goodsName, payMoney }: OrderSummary) =>
  [goodsName, payMoney !== undefined && payMoney !== '' && `¥${payMoney}`].filter(Boolean).join('\n');

/** Reads goods and amount from Alipay's signed fields, mostly from the JSON in `biz_content`. */
function readAlipayOrder(order: URLSearchParams): OrderSummary {
  let { subject, total_amount }: { subject?: string; total_amount?: string } = Object.fromEntries(order);
  try {
    ({ subject = subject, total_amount = total_amount } = JSON.parse(order.get('biz_content') ?? '{}'));
  } catch {
    /* Our server's reply is used instead. */
  }
  return { ...(subject && { goodsName: subject }), ...(total_amount && { payMoney: total_amount }) };
}

/** Asks the gateway to take the money. true: paid; false: refused; undefined: unknown, it may be paid. */
async function takePayment(app: string, fields: object): Promise<boolean | undefined> {
  const { reply, failure } = await request<{ paid?: unknown }>({ url: `/${app}/pay`, fields });
  if (failure?.code === HTTP_ERROR && failure.statusCode! < 500) return false;
  return typeof reply?.paid === 'boolean' ? reply.paid : undefined;
}

/**
 * Asks the user to confirm the payment. In a trial the user also picks the result. Without the app it counts as
 * cancelled, and an alert says why.
 */
async function askToPay<Result>(
  app: '支付宝' | '微信',
  order: string,
  results: Record<'paid' | 'failed' | 'unknown' | 'cancelled', Result>,
) {
  if (!(app === '微信' ? phone.wechat : phone.alipay)) {
    await showAlert(`当前设备未安装${app}客户端`, '提示');
    return results.cancelled;
  }
  return simulateApp(app === '微信' ? '微信支付' : app, order, {
    确认付款: results.paid,
    ...(!usersAreReal && { 付款失败: results.failed, 没有返回结果: results.unknown }),
    取消: results.cancelled,
  });
}

/** Alipay's result codes. */
const ALIPAY_CODES = { paid: '9000', failed: '4000', unknown: '6004', cancelled: '6001' };

/**
 * Pays a signed order with Alipay. Resolves with Alipay's result code as text, also after a failure: only '9000' means
 * paid. `onChargeStart` is called before money can move.
 */
export async function payWithAlipay(orderInfo: string, summary?: OrderSummary, onChargeStart?: () => void) {
  let code = await askToPay(
    '支付宝',
    describeOrder({ ...summary, ...readAlipayOrder(new URLSearchParams(orderInfo)) }),
    ALIPAY_CODES,
  );
  if (code === ALIPAY_CODES.paid) {
    onChargeStart?.();
    const paid = await takePayment('alipay', { order_info: orderInfo });
    if (!paid) code = paid === false ? ALIPAY_CODES.failed : ALIPAY_CODES.unknown;
  }
  // Alipay itself tells its users of a failure, so no page does.
  if (code === ALIPAY_CODES.failed) showToast('支付失败', 'middle');
  return code;
}

export interface WeChatOrder {
  appId: string;
  partnerId: string;
  prepayId: string;
  nonceStr: string;
  timeStamp: string;
  package: string;
  sign: string;
}

/** Pays a signed order with WeChat Pay. true: paid; false: refused or cancelled; undefined: unknown, it may be paid. */
export async function payWithWeChat(
  order: WeChatOrder,
  summary: OrderSummary = {},
  onChargeStart?: () => void,
): Promise<boolean | undefined> {
  const paid = await askToPay<boolean | undefined>('微信', describeOrder(summary) || `订单 ${order.prepayId}`, {
    paid: true,
    failed: false,
    unknown: undefined,
    cancelled: false,
  });
  if (!paid) return paid;
  onChargeStart?.();
  return takePayment('wxpay', order);
}
