/** Pay passwords, and the payment apps' own servers. The bills are in `money.ts`. */
import { Hono } from 'hono';
import { html } from 'hono/html';
import type { UserService } from '@/widget/script/url';
import { getServerFailure } from './failure';
import { type Handlers, refuse } from './handlers';
import { createHtmlPage } from './html-pages';
import { findBill, prepareBill, payFromWallet, settleBill } from './money';
import { createResettableRows, runLater, type User } from './world';

/** When users entered the right pay password. */
const passwordEntries = createResettableRows<{ user: string; time: number }>(() => []);
const PASSWORD_VALID_MS = 60_000;
/** Whether the user has just entered the right pay password. True only once. */
export function consumePayPasswordCheck({ guid }: User) {
  const isRecent = passwordEntries.some(({ user, time }) => user === guid && Date.now() - time < PASSWORD_VALID_MS);
  passwordEntries.splice(0, Infinity, ...passwordEntries.filter(({ user }) => user !== guid));
  return isRecent;
}

const signPrepayment = (prepay: string, time: string) => `signed-${prepay}-${time}`;

export const paymentHandlers = {
  'My/issetpwd': (_, { user }) => (user?.payPassword ? {} : refuse('未设置支付密码')),
  'My/checkpaypwd': ({ pwd }, { user }) => {
    if (!user?.payPassword || user.payPassword !== pwd) return refuse('支付密码不正确');
    passwordEntries.push({ user: user.guid, time: Date.now() });
    return {};
  },
  'Pay/getSign': ({ prepay_id }) => {
    const time = Math.floor(Date.now() / 1000);
    return { time, sign: signPrepayment(prepay_id, String(time)) };
  },
  'Money/orderZovaPay': ({ orderNum, pwd }, { user }) => {
    if (!user) return refuse('请先登录');
    if (user.payPassword !== pwd) return refuse('支付密码不正确');
    const reason = payFromWallet(user, orderNum);
    return reason ? refuse(reason) : {};
  },
  'Standin/order': ({ goods, way, amount, orderNum }, { user }) =>
    user
      ? prepareBill(user, { number: orderNum, amount, name: `演示订单 ${goods}`, goodsCode: goods }, way)
      : refuse('请先登录'),
} satisfies Partial<Handlers<UserService>>;

/** The web page that opens a payment app. */
const createCashierPage = (appName: string, nextUrl = '') =>
  createHtmlPage(
    appName,
    html`${nextUrl && html`<meta http-equiv="refresh" content="0; url=${nextUrl}" />`}
      <p style="padding: 120px 20px; text-align: center; font: 15px system-ui">正在打开${appName}…</p>`,
  );

/** Delay of payment messages with the failure `late`. */
const PAYMENT_DELAY_MS = 10_000;
/** Tells the user service that an order is paid. */
function reportPayment(number: string, way: string) {
  if (getServerFailure()?.kind !== 'late' || !findBill(number)) return settleBill(number, way);
  runLater(PAYMENT_DELAY_MS, () => settleBill(number, way));
  return true;
}

/** Alipay's gateway: takes payments and tells the user service. */
export const alipayServer = new Hono()
  .get('/gateway', c => c.html(createCashierPage('支付宝', '/alipay/cashier')))
  .get('/cashier', c => c.html(createCashierPage('支付宝')))
  .post('/pay', async c => {
    const { order_info } = await c.req.parseBody<{ order_info: string }>();
    const isAccepted = reportPayment(new URLSearchParams(order_info).get('out_trade_no') ?? '', 'ALIPAY');
    return c.json({ paid: isAccepted }, isAccepted ? 200 : 404);
  });
export const wxpayServer = new Hono()
  .get('/cashier', c => c.html(createCashierPage('微信支付')))
  .post('/pay', async c => {
    const { prepayId = '', timeStamp = '', sign } = await c.req.parseBody<Record<string, string>>();
    return c.json({ paid: sign === signPrepayment(prepayId, timeStamp) && reportPayment(prepayId, 'WXPAY') });
  });
