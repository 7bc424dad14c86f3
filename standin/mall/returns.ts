/** Returned goods, from the request to the refund. */
import Big from 'big.js';
import type { ReturnState } from '@/screens/mall/returns/requests';
import type { UserService } from '@/widget/script/url';
import { type Case, registerPendingDecisions, type CaseButton } from '../decisions';
import { type Handlers, refuse } from '../handlers';
import { sendToInbox } from '../inbox';
import { giveKelvardDevice, takeBackKelvardDevices } from '../kelvard/devices';
import { calculateBalance, addMovement, refund } from '../money';
import { DAY_MS, getTimeText } from '../times';
import { createResettableRows, update } from '../world';
import { findGoods, NOT_RETURNABLE } from './catalogue';
import { getOrderLines, type MallOrder, type OrderLine, findOrderByLine, orders, sumLines } from './orders';

interface GoodsReturn {
  number: string;
  /** Id of the order line. */
  lineId: string;
  kind: 'TUI' | 'CHA';
  cause: string;
  message: string;
  pictures: string[];
  time: string;
  state: ReturnState;
  /** Deadline for sending the goods back. */
  returnDeadline: number;
  /** Why the case was refused, or its refund failed. */
  reason: string;
  canSendAgain: boolean;
  courier: string;
  trackingNumber: string;
  closedAt: string;
}

const DAYS_TO_SEND = 7;
const DAYS_TO_APPLY = 15;
const ADDRESS = '四川省成都市双流区物流大道66号 Mirelo售后仓 028-85001234';
const COURIERS = ['顺丰速运', '圆通速递', '中通快递', '邮政EMS'];
const CAUSES = ['不想要了', '商品有破损', '与描述不符', '发错商品', '质量问题'];

let count = 0;
const createReturn = (lineId: string, cause: string, more: Partial<GoodsReturn> = {}): GoodsReturn => ({
  number: `SH${Date.now()}${++count}`,
  lineId,
  kind: 'TUI',
  cause,
  message: '',
  pictures: [],
  time: getTimeText(),
  state: 'WAIT',
  returnDeadline: 0,
  reason: '',
  canSendAgain: false,
  courier: '',
  trackingNumber: '',
  closedAt: '',
  ...more,
});

const findLine = (id: string) => {
  const order = findOrderByLine(id);
  const line = order && getOrderLines(order).find(one => one.id === id);
  return order && line ? { order, line } : undefined;
};

/** The line's part of the payment, the postage and the red packets (红包). All parts add up exactly. */
function calculateRefundShare(order: MallOrder, line: OrderLine) {
  const lines = getOrderLines(order);
  const total = sumLines(lines);
  const lineIndex = lines.indexOf(line);
  const shareOfFirst = (count: number, amount: string) =>
    total.eq(0) ? new Big(0) : sumLines(lines.slice(0, count)).times(amount).div(total).round(2, Big.roundDown);
  const shareOfLine = (amount: string) => shareOfFirst(lineIndex + 1, amount).minus(shareOfFirst(lineIndex, amount));
  return { money: shareOfLine(order.payment), postage: shareOfLine(order.postage), red: shareOfLine(order.red) };
}

function refundLine(order: MallOrder, line: OrderLine) {
  const { money, red } = calculateRefundShare(order, line);
  const isWhole = getOrderLines(order).length === 1;
  if (!refund(order.number, isWhole ? {} : { amount: money, part: line.id })) return false;
  const user = { guid: order.user };
  if (!isWhole && red.gt(0)) addMovement(user, 'red', 'IN', red, `${line.name}退款`);
  const points = (findGoods(line.goods)?.points ?? 0) * line.num;
  if (order.cartRowIds && calculateBalance(user, 'points').gte(points))
    addMovement(user, 'points', 'OUT', points, '退货扣回积分');
  line.state = 'TUI';
  return true;
}

export const goodsReturns = createResettableRows<GoodsReturn>(() => {
  const lineAt = (order: string, place: number) =>
    getOrderLines(orders.find(({ number }) => number === order)!)[place]!;
  const rows: GoodsReturn[] = [
    createReturn(lineAt('SC20261089', 0).id, '发错商品', {
      time: getTimeText(2),
      state: 'YES',
      returnDeadline: Date.now() + 5.3 * DAY_MS,
    }),
    createReturn(lineAt('SC20261089', 1).id, '不想要了', {
      time: getTimeText(3),
      state: 'FAIL',
      reason: '商品包装已拆封，不支持无理由退货',
    }),
    createReturn(lineAt('SC20261089', 2).id, '质量问题', {
      time: getTimeText(5),
      state: 'UFH',
      courier: '圆通速递',
      trackingNumber: 'YT8812003456',
    }),
    createReturn(lineAt('SC20261089', 3).id, '与描述不符', {
      time: getTimeText(6),
      state: 'ERR',
      reason: '没有收到退回的商品',
      canSendAgain: true,
    }),
    createReturn(lineAt('SC20261100', 0).id, '商品有破损', { time: getTimeText(0.2) }),
    createReturn(lineAt('SC20261100', 1).id, '商品有破损', {
      time: getTimeText(4),
      state: 'ERR',
      reason: '退回的商品缺少配件，已寄还给您',
    }),
    createReturn(lineAt('SC20261100', 2).id, '发错商品', {
      time: getTimeText(4),
      state: 'CLOSE',
      closedAt: getTimeText(1),
    }),
    createReturn(lineAt('SC20261077', 0).id, '不想要了', {
      time: getTimeText(15),
      state: 'CLOSE',
      closedAt: getTimeText(9),
    }),
  ];
  for (const { lineId: id, state } of rows) {
    const found = state === 'CLOSE' && findLine(id);
    if (found) refundLine(found.order, found.line);
  }
  return rows;
});
export const findReturn = (lineId: string) => goodsReturns.find(one => one.lineId === lineId);

/** Whether the line can be returned. Also `true` if it has a return already, in any state. */
export function canReturn(order: MallOrder, line: OrderLine) {
  if (findReturn(line.id)) return true;
  const receivedAt = order.parcels.find(({ lines }) => lines.includes(line))?.receivedAt;
  return (
    Boolean(order.paidAt) &&
    Number(order.payment) > 0 &&
    findGoods(line.goods)?.returnPolicy !== NOT_RETURNABLE &&
    !(receivedAt && Date.now() - new Date(receivedAt).getTime() > DAYS_TO_APPLY * DAY_MS)
  );
}

const kindNames = { TUI: '退货', CHA: '换货' };
const formatRefundPrice = ({ kind, lineId }: GoodsReturn) => {
  const found = findLine(lineId);
  return kind === 'TUI' && found ? calculateRefundShare(found.order, found.line).money.toFixed(2) : '0.00';
};
const toSummary = (one: GoodsReturn) => ({
  orderNum: one.number,
  orderTime: one.time,
  cause: one.cause,
  type: kindNames[one.kind],
  price: formatRefundPrice(one),
});

/** The merchant's buttons for a return, by its state. */
function createButtons(one: GoodsReturn): CaseButton[] {
  const { order, line } = findLine(one.lineId)!;
  const notifyUser = (words: string) => sendToInbox(order.user, `您的售后申请（${line.name}）${words}`);
  const createFailAction = (canSendAgain: boolean) => (reason: string) => {
    update(one, { state: 'ERR', reason, canSendAgain });
    notifyUser(`退款失败：${reason}`);
  };
  /** Goods that were never shipped needn't be sent back. */
  const isUnshipped = ['NO', 'YES'].includes(line.state) && one.kind === 'TUI';
  const close = () => {
    if (one.kind === 'TUI' && !refundLine(order, line)) return '没有可以退还的金额';
    if (line.goods === 'goods-obd' && !isUnshipped) {
      const returned = takeBackKelvardDevices(order.number);
      if (one.kind === 'CHA') for (const { user } of returned) giveKelvardDevice(user, order.number);
    }
    update(one, { state: 'CLOSE', closedAt: getTimeText() });
    notifyUser(one.kind === 'TUI' ? '已退款。' : '已寄出新商品。');
    return undefined;
  };
  const accept = () => {
    update(one, { state: 'YES', returnDeadline: Date.now() + DAYS_TO_SEND * DAY_MS });
    notifyUser('已通过，请尽快寄回商品。');
  };
  if (one.state === 'WAIT')
    return [
      { label: '同意', act: isUnshipped ? close : accept },
      {
        label: '拒绝',
        ask: '原因',
        act(reason) {
          update(one, { state: 'FAIL', reason });
          notifyUser(`未通过：${reason}`);
        },
      },
    ];
  if (one.state !== 'UFH') return [];
  return [
    { label: one.kind === 'TUI' ? '收货并退款' : '收货并换新', act: close },
    { label: '没有收到，请重寄', ask: '原因', act: createFailAction(true) },
    { label: '拒绝退款', ask: '原因', act: createFailAction(false) },
  ];
}
registerPendingDecisions('商城售后', () =>
  goodsReturns.flatMap((one): Case[] => {
    const buttons = createButtons(one);
    if (!buttons.length) return [];
    const { order, line } = findLine(one.lineId)!;
    return [
      {
        id: one.number,
        title: `${kindNames[one.kind]} ${line.name}`,
        user: order.user,
        details: [one.cause, one.message, one.trackingNumber && `${one.courier} ${one.trackingNumber}`].filter(Boolean),
        pictures: one.pictures.map(name => `card/${name}`),
        buttons,
      },
    ];
  }),
);

const parseNames = (img: string) => {
  try {
    return JSON.parse(img) as string[];
  } catch {
    return [];
  }
};
const REAPPLY_STATES: ReturnState[] = ['FAIL'];
const findOwnLine = (id: string, user?: { guid: string }) => {
  const found = findLine(id);
  return found?.order.user === user?.guid ? found : undefined;
};

export const returnHandlers = {
  'My/applyInfo': ({ itemGuid }, { user }) => {
    const one = findOwnLine(itemGuid, user) && findReturn(itemGuid);
    if (!one) return refuse('没有售后申请');
    const { kind, state, reason, courier, trackingNumber } = one;
    return {
      apply_status: state,
      order_info: toSummary(one),
      res_time: Math.max(0, Math.round((one.returnDeadline - Date.now()) / 1000)),
      ref_addr: state === 'FAIL' ? reason : ADDRESS,
      send_name: COURIERS,
      shipping_name: courier,
      shipping_code: trackingNumber,
      success_msg: kind === 'TUI' ? '退款将按原支付方式退回' : '新商品将在48小时内寄出',
      fail_msg: '商品将寄还给您，运费由您承担',
      content: kind === 'TUI' ? '退款成功' : '换货成功',
      ref_price: formatRefundPrice(one),
      ref_time: one.closedAt,
      back_reason: reason,
      is_shipping: one.canSendAgain ? 'YES' : 'NO',
    };
  },
  'My/saleAfter': ({ itemGuid }, { user }) => {
    const found = findOwnLine(itemGuid, user);
    if (!found) return refuse('订单不存在');
    const { order, line } = found;
    const { money, postage } = calculateRefundShare(order, line);
    return {
      order_info: {
        pic_path: line.picture,
        pro_name: line.name,
        specs_name: line.version,
        sell_price: line.price,
        num: line.num,
        order_ctnum: order.number,
        total_price: sumLines([line]).toFixed(2),
        pay_price: money.toFixed(2),
      },
      quit_info: { quit_price: money.toFixed(2), quit_post: postage.toFixed(2) },
      cause: CAUSES,
    };
  },
  'My/createApply': ({ itemGuid, type, cause, message, img }, { user }) => {
    const found = findOwnLine(itemGuid, user);
    const old = findReturn(itemGuid);
    if (!found || found.line.state === 'TUI' || !canReturn(found.order, found.line))
      return refuse('该商品不能申请售后');
    if (old && !REAPPLY_STATES.includes(old.state)) return refuse('该商品正在售后中');
    if (!CAUSES.includes(cause)) return refuse('请选择退换原因');
    if (old) goodsReturns.splice(goodsReturns.indexOf(old), 1);
    const one = createReturn(itemGuid, cause, {
      kind: type === 'CHA' ? 'CHA' : 'TUI',
      message,
      pictures: parseNames(img),
    });
    goodsReturns.unshift(one);
    return { ...toSummary(one), msg: '申请已提交', content: '商家会在24小时内处理，请留意消息' };
  },
  'My/repealApply': ({ itemGuid }, { user }) => {
    const one = findOwnLine(itemGuid, user) && findReturn(itemGuid);
    if (one?.state !== 'WAIT') return refuse('撤销申请失败!');
    goodsReturns.splice(goodsReturns.indexOf(one), 1);
    return { msg: '撤销申请成功!' };
  },
  'My/addApplyInfo': ({ orderNum, shipping_name, shipping_code }, { user }) => {
    const one = goodsReturns.find(({ number, lineId }) => number === orderNum && findOwnLine(lineId, user));
    if (!one || !(one.state === 'YES' || (one.state === 'ERR' && one.canSendAgain)))
      return refuse('当前状态不能填写物流信息');
    if (one.state === 'YES' && one.returnDeadline < Date.now()) return refuse('已超过退货期限');
    update(one, { state: 'UFH', courier: shipping_name, trackingNumber: shipping_code });
    return { msg: '提交成功' };
  },
} satisfies Partial<Handlers<UserService>>;
