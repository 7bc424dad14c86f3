/** States of the orders for a car, as the server sends them. It has many more words, mostly for those that are paid. */
export const AWAITING_PAYMENT = '待付款';
export const CANCELLED = '用户取消';
/** The order was paid, but couldn't be carried out and is refunded. */
export const FAILED = '办理失败';
/** Whether an order in this state will never be paid. */
export const isDead = (status: string) => /取消|过期|失效|关闭|超时/.test(status);
/** Whether an order in this state is paid and not refunded. */
export const isPaid = (status = '') =>
  status !== '' && !isDead(status) && !/[待未](付款|支付)|(付款|支付)失败|已退款/.test(status);
/** Whether an order in this state has ended. Some servers send no time then, and some send zeros or 1970 until then. */
export const hasEnded = (status = '', endTime?: string | number | null) =>
  /^(已|办理)完成$|失败/.test(status) || /^(?!1970).*[1-9]/.test(String(endTime ?? ''));
