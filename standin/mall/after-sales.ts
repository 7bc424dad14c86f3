import Big from 'big.js';
import type { AfterSaleStatus } from '@/screens/mall/after-sale/requests';
import type { UserService } from '@/widget/script/url';
import { type Answers, refuse } from '../answers';
import { type Case, decidable, type Decision } from '../decisions';
import { tell } from '../inbox';
import { takeBackDevices } from '../kelvard';
import { balance, move, refund, timeText } from '../money';
import { table } from '../world';
import { goodsOf } from './catalogue';
import { linesOf, type MallOrder, type OrderLine, orderOfLine, orders, sum } from './orders';

interface AfterSale {
  number: string;
  /** The goods line that it is about. */
  line: string;
  way: 'TUI' | 'CHA';
  cause: string;
  message: string;
  pictures: string[];
  time: string;
  state: AfterSaleStatus;
  /** When the time for sending the goods back ends. */
  until: number;
  /** Why it was refused, or why the refund failed. */
  reason: string;
  canSendAgain: boolean;
  courier: string;
  code: string;
  refunded: string;
}

const DAY_MS = 86_400_000;
const DAYS_TO_SEND = 7, DAYS_TO_APPLY = 15;
const FINAL_RETURNS = 3;
const ADDRESS = '四川省成都市双流区物流大道66号 Mirelo售后仓 028-85001234';
const COURIERS = ['顺丰速运', '圆通速递', '中通快递', '邮政EMS'];
const CAUSES = ['不想要了', '商品有破损', '与描述不符', '发错商品', '质量问题'];

let count = 0;
const newCase = (line: string, cause: string, more: Partial<AfterSale> = {}): AfterSale => ({
  number: `SH${Date.now()}${++count}`, line, way: 'TUI', cause, message: '', pictures: [], time: timeText(), state: 'WAIT', until: 0, reason: '', canSendAgain: false, courier: '', code: '', refunded: '', ...more,
});

const lineOf = (id: string) => {
  const order = orderOfLine(id);
  const line = order && linesOf(order).find(one => one.id === id);
  return order && line ? { order, line } : undefined;
};

/** What the user has paid for these goods: their share of the money, postage included, and of the red packets. No cent is lost between the shares. */
function shareOf(order: MallOrder, line: OrderLine) {
  const lines = linesOf(order);
  const all = sum(lines);
  const place = lines.indexOf(line);
  const ofFirst = (count: number, amount: string) => all.eq(0) ? new Big(0) : sum(lines.slice(0, count)).times(amount).div(all).round(2, Big.roundDown);
  const of = (amount: string) => ofFirst(place + 1, amount).minus(ofFirst(place, amount));
  return { money: of(order.payment), post: of(order.post), red: of(order.red) };
}

function giveBack(order: MallOrder, line: OrderLine) {
  const { money, red } = shareOf(order, line);
  const isWhole = linesOf(order).length === 1;
  if (!refund(order.number, isWhole ? {} : { amount: money, part: line.id })) return false;
  const user = { guid: order.user };
  if (!isWhole && red.gt(0)) move(user, 'red', 'IN', red, `${line.name}退款`);
  const points = (goodsOf(line.goods)?.points ?? 0) * line.num;
  if (order.rows && balance(user, 'points').gte(points)) move(user, 'points', 'OUT', points, '退货扣回积分');
  line.state = 'TUI';
  return true;
}

export const cases = table<AfterSale>(() => {
  const of = (order: string, place: number) => linesOf(orders.find(({ number }) => number === order)!)[place]!;
  const rows: AfterSale[] = [
    newCase(of('SC20261089', 0).id, '发错商品', { time: timeText(2), state: 'YES', until: Date.now() + 5.3 * DAY_MS }),
    newCase(of('SC20261089', 1).id, '不想要了', { time: timeText(3), state: 'FAIL', reason: '商品包装已拆封，不支持无理由退货' }),
    newCase(of('SC20261089', 2).id, '质量问题', { time: timeText(5), state: 'UFH', courier: '圆通速递', code: 'YT8812003456' }),
    newCase(of('SC20261089', 3).id, '与描述不符', { time: timeText(6), state: 'ERR', reason: '没有收到退回的商品', canSendAgain: true }),
    newCase(of('SC20261100', 0).id, '商品有破损', { time: timeText(0.2) }),
    newCase(of('SC20261100', 1).id, '商品有破损', { time: timeText(4), state: 'ERR', reason: '退回的商品缺少配件，已寄还给您' }),
    newCase(of('SC20261100', 2).id, '发错商品', { time: timeText(4), state: 'CLOSE', refunded: timeText(1) }),
    newCase(of('SC20261077', 0).id, '不想要了', { time: timeText(15), state: 'CLOSE', refunded: timeText(9) }),
  ];
  for (const { line: id, state } of rows) {
    const found = state === 'CLOSE' && lineOf(id);
    if (found) giveBack(found.order, found.line);
  }
  return rows;
});
export const caseOf = (line: string) => cases.find(one => one.line === line);

export function canReturn(order: MallOrder, line: OrderLine) {
  if (caseOf(line.id)) return true;
  const ended = order.parcels.find(({ lines }) => lines.includes(line))?.ended;
  return Boolean(order.paid) && Number(order.payment) > 0 && goodsOf(line.goods)?.returns !== FINAL_RETURNS && !(ended && Date.now() - new Date(ended).getTime() > DAYS_TO_APPLY * DAY_MS);
}

const wayNames = { TUI: '退货', CHA: '换货' };
const priceOf = ({ way, line }: AfterSale) => {
  const found = lineOf(line);
  return way === 'TUI' && found ? shareOf(found.order, found.line).money.toFixed(2) : '0.00';
};
const summary = (one: AfterSale) => ({ orderNum: one.number, orderTime: one.time, cause: one.cause, type: wayNames[one.way], price: priceOf(one) });

/** What the merchant can do with a return, by its state. */
function decisions(one: AfterSale): Decision[] {
  const { order, line } = lineOf(one.line)!;
  const say = (words: string) => tell(order.user, `您的售后申请（${line.name}）${words}`);
  const fail = (canSendAgain: boolean) => (reason: string) => {
    Object.assign(one, { state: 'ERR', reason, canSendAgain });
    say(`退款失败：${reason}`);
  };
  if (one.state === 'WAIT') return [
    {
      label: '同意', act() {
        Object.assign(one, { state: 'YES', until: Date.now() + DAYS_TO_SEND * DAY_MS });
        say('已通过，请尽快寄回商品。');
      },
    },
    {
      label: '拒绝', ask: '原因', act(reason) {
        Object.assign(one, { state: 'FAIL', reason });
        say(`未通过：${reason}`);
      },
    },
  ];
  return one.state !== 'UFH' ? [] : [
    {
      label: one.way === 'TUI' ? '收货并退款' : '收货并换新', act() {
        if (one.way === 'TUI' && !giveBack(order, line)) return '没有可以退还的金额';
        if (line.goods === 'goods-obd') takeBackDevices(order.number, one.way === 'CHA');
        Object.assign(one, { state: 'CLOSE', refunded: timeText() });
        say(one.way === 'TUI' ? '已退款。' : '已寄出新商品。');
        return undefined;
      },
    },
    { label: '没有收到，请重寄', ask: '原因', act: fail(true) },
    { label: '拒绝退款', ask: '原因', act: fail(false) },
  ];
}
decidable('商城售后', () => cases.flatMap((one): Case[] => {
  const buttons = decisions(one);
  return buttons.length ? [{
    id: one.number, title: `${wayNames[one.way]} ${lineOf(one.line)!.line.name}`, details: [one.cause, one.message, one.code && `${one.courier} ${one.code}`].filter(Boolean),
    pictures: one.pictures.map(name => `card/${name}`), buttons,
  }] : [];
}));

const namesIn = (img: string) => { try { return JSON.parse(img) as string[]; } catch { return []; } };
const OVER: AfterSaleStatus[] = ['FAIL'];
const ownLine = (id: string, user?: { guid: string }) => {
  const found = lineOf(id);
  return found?.order.user === user?.guid ? found : undefined;
};

export const afterSaleAnswers = {
  'My/applyInfo': ({ itemGuid }, { user }) => {
    const one = ownLine(itemGuid, user) && caseOf(itemGuid);
    if (!one) return refuse('没有售后申请');
    const { way, state, reason, courier, code } = one;
    return {
      apply_status: state, order_info: summary(one), res_time: Math.max(0, Math.round((one.until - Date.now()) / 1000)), ref_addr: state === 'FAIL' ? reason : ADDRESS, send_name: COURIERS,
      shipping_name: courier, shipping_code: code, success_msg: way === 'TUI' ? '退款将按原支付方式退回' : '新商品将在48小时内寄出', fail_msg: '商品将寄还给您，运费由您承担',
      content: way === 'TUI' ? '退款成功' : '换货成功', ref_price: priceOf(one), ref_time: one.refunded, back_reason: reason, is_shipping: one.canSendAgain ? 'YES' : 'NO',
    };
  },
  'My/saleAfter': ({ itemGuid }, { user }) => {
    const found = ownLine(itemGuid, user);
    if (!found) return refuse('订单不存在');
    const { order, line } = found;
    const { money, post } = shareOf(order, line);
    return {
      order_info: {
        pic_path: line.picture, pro_name: line.name, specs_name: line.version, sell_price: line.price, num: line.num, order_ctnum: order.number, total_price: sum([line]).toFixed(2), pay_price: money.toFixed(2),
      },
      quit_info: { quit_price: money.toFixed(2), quit_post: post.toFixed(2) }, cause: CAUSES,
    };
  },
  'My/createApply': ({ itemGuid, type, cause, message, img }, { user }) => {
    const found = ownLine(itemGuid, user);
    const old = caseOf(itemGuid);
    if (!found || found.line.state === 'TUI' || !canReturn(found.order, found.line)) return refuse('该商品不能申请售后');
    if (old && !OVER.includes(old.state)) return refuse('该商品正在售后中');
    if (!CAUSES.includes(cause)) return refuse('请选择退换原因');
    if (old) cases.splice(cases.indexOf(old), 1);
    const one = newCase(itemGuid, cause, { way: type === 'CHA' ? 'CHA' : 'TUI', message, pictures: namesIn(img) });
    cases.unshift(one);
    return { ...summary(one), msg: '申请已提交', content: '商家会在24小时内处理，请留意消息' };
  },
  'My/repealApply': ({ itemGuid }, { user }) => {
    const one = ownLine(itemGuid, user) && caseOf(itemGuid);
    if (one?.state !== 'WAIT') return refuse('撤销申请失败!');
    cases.splice(cases.indexOf(one), 1);
    return { msg: '撤销申请成功!' };
  },
  'My/addApplyInfo': ({ orderNum, shipping_name, shipping_code }, { user }) => {
    const one = cases.find(({ number, line }) => number === orderNum && ownLine(line, user));
    if (!one || !(one.state === 'YES' || one.state === 'ERR' && one.canSendAgain)) return refuse('当前状态不能填写物流信息');
    if (one.state === 'YES' && one.until < Date.now()) return refuse('退货时间已过期');
    Object.assign(one, { state: 'UFH', courier: shipping_name, code: shipping_code });
    return { msg: '提交成功' };
  },
} satisfies Partial<Answers<UserService>>;
