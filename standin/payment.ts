import { Hono } from 'hono';
import { html } from 'hono/html';
import type { UserService } from '@/widget/script/url';
import { type Answers, refuse } from './answers';
import { failureNow } from './failure';
import { billOf, charge, payFromWallet, settleBill } from './money';
import type { User } from './world';

/** Whose pay password was right, and when. */
const proofs = new Map<string, number>();
const PROOF_MS = 60_000;
/** True once after the right pay password, for the paths that carry none themselves. */
export function passwordWasRight({ guid }: User) {
  const proven = Date.now() - (proofs.get(guid) ?? -Infinity) < PROOF_MS;
  proofs.delete(guid);
  return proven;
}

const signOf = (prepay: string, time: string) => `signed-${prepay}-${time}`;

export const payment = {
  'My/issetpwd': (_, { user }) => user?.payPassword ? {} : refuse('未设置支付密码'),
  'My/checkpaypwd': ({ pwd }, { user }) => {
    if (!user?.payPassword || user.payPassword !== pwd) return refuse('支付密码不正确');
    proofs.set(user.guid, Date.now());
    return {};
  },
  'Pay/getSign': ({ prepay_id }) => {
    const time = Math.floor(Date.now() / 1000);
    return { time, sign: signOf(prepay_id, String(time)) };
  },
  'Money/orderZovaPay': ({ orderNum, pwd }, { user }) => {
    if (!user) return refuse('请先登录');
    if (user.payPassword !== pwd) return refuse('支付密码不正确');
    const reason = payFromWallet(user, orderNum);
    return reason ? refuse(reason) : {};
  },
  'Cartrial/settle': () => ({ code: 0, msg: '' }),
  'Standin/order': ({ goods, way, amount, orderNum }, { user }) => user ? charge(user, { number: orderNum, amount, name: `演示订单 ${goods}`, goods }, way) : refuse('请先登录'),
} satisfies Partial<Answers<UserService>>;

/** The page by which a web shop opens a payment app. */
const cashier = (app: string, next = '') => html`<!doctype html><html lang="zh-CN"><meta charset="utf-8"><meta name="viewport" content="width=device-width, initial-scale=1">
${next && html`<meta http-equiv="refresh" content="0; url=${next}">`}<title>${app}</title><p style="padding: 120px 20px; text-align: center; font: 15px system-ui">正在打开${app}…</p></html>`;

/** How long the shop hears nothing of a payment while it is told to be late. */
const LATE_MS = 10_000;
/** The money has come, and the shop hears of it. */
function tellShop(number: string, way: string) {
  if (failureNow()?.kind !== 'late' || !billOf(number)) return settleBill(number, way);
  setTimeout(() => settleBill(number, way), LATE_MS);
  return true;
}

/** Alipay and WeChat Pay: they take the money and tell the shop. */
export const alipay = new Hono().get('/gateway', c => c.html(cashier('支付宝', '/alipay/cashier'))).get('/cashier', c => c.html(cashier('支付宝'))).post('/pay', async c => {
  const { order_info } = await c.req.parseBody<{ order_info: string }>();
  const known = tellShop(new URLSearchParams(order_info).get('out_trade_no') ?? '', 'ALIPAY');
  return c.json({ paid: known }, known ? 200 : 404);
});
export const wxpay = new Hono().get('/cashier', c => c.html(cashier('微信支付'))).post('/pay', async c => {
  const { prepayId = '', timeStamp = '', sign } = await c.req.parseBody<Record<string, string>>();
  return c.json({ paid: sign === signOf(prepayId, timeStamp) && tellShop(prepayId, 'WXPAY') });
});
