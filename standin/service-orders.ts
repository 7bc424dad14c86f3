/** Orders for services around the car, such as violations, inspections and fuel cards. */
import type {
  CarServiceOrderRow,
  FuelCardOrderInfo,
  HandledViolation,
  InspectionOrderInfo,
  OrderType,
  ViolationOrderInfo,
} from '@/screens/vehicles/orders/requests';
import type { UserService } from '@/widget/script/url';
import { getUsableCouponsReply, setCouponOfOrder, getUsableCoupons } from './coupons';
import { registerPendingDecisions } from './decisions';
import { getServerFailure } from './failure';
import { addGrowth } from './growth';
import { type Handlers, refuse, slicePage } from './handlers';
import { addExampleBill, cancelBill, findBill, prepareBill, addMovement, refundAndNotify } from './money';
import { MINUTE_MS, DAY_MS, formatTime, getTimeText } from './times';
import { demoGuids, createResettableRows, update, type User } from './world';

/**
 * An order starts as 待付款 and leaves that state by payment, by 用户取消 or by 已过期. A paid one goes
 * through 已支付 and 办理中 to 已完成 or 办理失败. 已支付 lasts only for wallet payments, until the app reports
 * them; for other ways `onPaid` moves on at once.
 */
type State = '待付款' | '已支付' | '办理中' | '已完成' | '办理失败' | '用户取消' | '已过期';

/** An order for a violation, an inspection or a fuel card. */
export interface ServiceOrder {
  number: string;
  user: string;
  type: OrderType;
  name: string;
  car_num: string;
  createdAt: number;
  state: State;
  /**
   * Only shown in replies. The bill is made out for `amount`, so a coupon has to lower that one.
   */
  fullPrice: string;
  amount: string;
  /**
   * Empty in a new order. Preparing a payment sets the chosen way, and a completed payment
   * replaces it with the way on the bill.
   */
  payWay: string;
  /**
   * Filled by `endOrder`, so it stays empty for orders that were cancelled or expired.
   */
  endedAt: string;
  /**
   * The detail requests go by which of `violation`, `inspection` and `card` is present, not by
   * `type`, so an order needs the part that fits its type or it can't be opened.
   */
  violation?: Pick<ViolationOrderInfo, 'detail'> & { violationIds: string[] };
  inspection?: Pick<
    InspectionOrderInfo,
    'register_date' | 'check_date' | 'transact_type' | 'transact_type_name' | 'order_mark'
  >;
  card?: Pick<FuelCardOrderInfo, 'flue_idcard' | 'chargetype' | 'flue_name' | 'flue_tel'>;
}

/**
 * The code goes into the bill as `goodsCode`; the name becomes the order's name and the start of
 * the reward's text, as in 车辆年检奖励.
 */
const goodsByType: Record<OrderType, [code: string, name: string]> = {
  weizhang: ['WZ', '违章代缴'],
  nianshen: ['NJ', '车辆年检'],
  youka: ['YK', '加油卡充值'],
};
/**
 * Counted from `createdAt`, not from when a payment is prepared: a violation order made at 10:00
 * expires at 10:15, even if a bill was prepared at 10:14.
 */
const paymentTimeMs: Record<OrderType, number> = { weizhang: 15 * MINUTE_MS, nianshen: DAY_MS, youka: DAY_MS };

export const createViolationDetail = (
  wz_reason: string,
  points: number,
  fine: number,
  fee: number,
  wz_addr: string,
  wz_time: string,
): HandledViolation => ({
  wz_reason,
  wz_sroce: String(points),
  wz_price: String(fine),
  wz_poundage: String(fee),
  wz_addr,
  wz_time,
  latefine: '0',
});

/**
 * 待付款 must stay first: its position gives these examples the indexes 0 to 2 and so ages of 2 to 4
 * minutes. 已支付 is left out.
 */
const states: State[] = ['待付款', '办理中', '已完成', '办理失败', '用户取消', '已过期'];
/** Example orders: each kind in each state, and older ones for three pages. */
function createExampleOrders(): ServiceOrder[] {
  const commonFields = { user: demoGuids.owner, car_num: '川A8Z66K', payWay: 'WXPAY' };
  // The type changes with each index and the state after every three. Index 4 is an inspection (4
  // % 3 = 1) in 办理中 (4 / 3 rounded down is 1), numbered CW20268996 and 45 days old. Indexes 18 to
  // 26 are past the six states and become 已完成.
  return Array.from({ length: 27 }, (_, i) => {
    const type = (['weizhang', 'nianshen', 'youka'] as const)[i % 3]!;
    const state = i < states.length * 3 ? states[Math.floor(i / 3)]! : '已完成';
    const hasFailed = state === '办理失败';
    // Unpaid examples are only minutes old, or they would expire on the first listing: the
    // violation at index 0 is 2 minutes old and has 13 of its 15 left. The rest are 9 days apart,
    // which keeps the newest-first order the same as the index order.
    const createdAt = Date.now() - (state === '待付款' ? (i + 2) * MINUTE_MS : (i + 1) * 9 * DAY_MS);
    const base = {
      ...commonFields,
      number: `CW2026${String(9000 - i)}`,
      type,
      name: goodsByType[type][1],
      createdAt,
      state,
      endedAt: ['已完成', '办理失败'].includes(state) ? getTimeText(Math.max(0, (i + 1) * 9 - 3)) : '',
    };
    if (type === 'weizhang')
      return {
        ...base,
        fullPrice: '235.00',
        amount: '225.00',
        violation: {
          violationIds: [],
          detail: [
            {
              ...createViolationDetail(
                '驾驶机动车违反禁止标线指示',
                1,
                200,
                25,
                '成都市人民南路四段',
                formatTime(createdAt - 30 * DAY_MS),
              ),
              ...(hasFailed && { refund_reason: '该违章需要车主本人处理，费用已原路退回' }),
            },
          ],
        },
      };
    // For a sold car, so that the owner's cars can still be inspected.
    if (type === 'nianshen')
      return {
        ...base,
        car_num: '川A31M08',
        fullPrice: '298.00',
        amount: '298.00',
        inspection: {
          register_date: '2022-05-18',
          check_date: '2026-05-18',
          transact_type: 1,
          transact_type_name: '六年免检',
          order_mark: hasFailed ? '行驶证照片不清晰，未能办理，费用已原路退回' : '',
        },
      };
    return {
      ...base,
      fullPrice: '200',
      amount: '200.00',
      card: { flue_idcard: '9130010020268866', chargetype: '中国石油', flue_name: '林知夏', flue_tel: '13800000001' },
    };
  });
}
export const serviceOrders = createResettableRows<ServiceOrder>(() => {
  const examples = createExampleOrders();
  // Orders in progress can still be declared 办理失败, which refunds by order number, so they need a
  // bill. Its age in days matches the order's, such as 36 for the example at index 3.
  for (const { state, user, number, amount, name, type, payWay, createdAt } of examples)
    if (state === '办理中')
      addExampleBill(
        user,
        number,
        { amount, name, goodsCode: goodsByType[type][0] },
        payWay,
        (Date.now() - createdAt) / DAY_MS,
      );
  return examples;
});

/**
 * Negative once the time is over. Rounding down means that an order with half a second left
 * already counts as 0 and expires.
 */
const countSecondsLeft = ({ type, createdAt }: ServiceOrder) =>
  Math.floor((createdAt + paymentTimeMs[type] - Date.now()) / 1000);
/**
 * No timer is involved: an order expires when somebody next lists or looks it up. The state test
 * makes repeated calls harmless and keeps paid orders from expiring, however old they are.
 */
function expireIfOverdue(order: ServiceOrder) {
  if (order.state !== '待付款' || countSecondsLeft(order) > 0) return;
  order.state = '已过期';
  cancelBill(order.number);
}
/**
 * The user's orders for violations, inspections and fuel cards, the newest first. Unpaid ones whose time is over expire
 * here.
 */
export function expireAndListServiceOrders(user?: User) {
  // The filter makes a new array, so the sort below doesn't reorder `serviceOrders`. Without a
  // user nothing matches and the list is empty.
  const ownOrders = serviceOrders.filter(order => order.user === user?.guid);
  ownOrders.forEach(expireIfOverdue);
  return ownOrders.sort((a, b) => b.createdAt - a.createdAt);
}
/**
 * Goes through the listing so that an overdue order is already 已过期 when the caller tests its
 * state. Another user's number gives `undefined`, just like an unknown one.
 */
const findOwnOrder = (number: string, user?: User) =>
  expireAndListServiceOrders(user).find(order => order.number === number);

/** Adds an order, and cancels the user's unpaid ones of the same type for which `replaces` returns true. */
export function addServiceOrder(
  order: Omit<ServiceOrder, 'number' | 'createdAt' | 'state' | 'name' | 'payWay' | 'endedAt'>,
  replaces: (old: ServiceOrder) => boolean,
) {
  for (const old of serviceOrders)
    if (old.user === order.user && old.type === order.type && old.state === '待付款' && replaces(old)) {
      old.state = '用户取消';
      cancelBill(old.number);
    }
  // The number ends with the count of rows, so two orders added in the same millisecond still
  // differ: the first might end in 27, the next in 28.
  const added: ServiceOrder = {
    ...order,
    number: `CW${Date.now()}${serviceOrders.length}`,
    name: goodsByType[order.type][1],
    createdAt: Date.now(),
    state: '待付款',
    payWay: '',
    endedAt: '',
  };
  serviceOrders.push(added);
  return added;
}

/** Bamboo and growth points for a paid order. */
const REWARD = 50;
/**
 * Reads the state, so it must run after `rechargeCard`. Violations and inspections are still 办理中
 * at that point and get their reward when the work starts, not when it ends.
 */
function rewardOrder({ user: guid, name, state }: ServiceOrder) {
  // No reward for a refunded order.
  if (state === '办理失败') return;
  addMovement({ guid }, 'bamboo', 'IN', REWARD, `${name}奖励`);
  addGrowth({ guid }, REWARD);
}

/** Ending of the numbers of fuel cards that are blocked. */
const BLOCKED_SUFFIX = '9999';
/** Completes the recharge of a fuel card, or refunds it if the card is blocked. */
function rechargeCard(order: ServiceOrder, { flue_idcard }: NonNullable<ServiceOrder['card']>) {
  const isBlocked = flue_idcard.endsWith(BLOCKED_SUFFIX);
  endOrder(order, isBlocked ? '办理失败' : '已完成');
  if (isBlocked) refundAndNotify(order.number, { toWallet: true });
}

/** Hands a paid order on to the agency. Fuel cards are recharged at once. */
function startWork(order: ServiceOrder) {
  // Each call gives a reward, so it may run only once per payment. A fuel card passes through 办理中
  // within this call and comes out as 已完成 or 办理失败, before `rewardOrder` looks at it.
  order.state = '办理中';
  if (order.card) rechargeCard(order, order.card);
  rewardOrder(order);
}

/**
 * Prepares the payment of an unpaid order. The agency gets the order at once after a payment by Alipay or WeChat, and
 * after one from the wallet when the app reports it.
 */
export function prepareServiceOrderBill(number: string, user: User | undefined, way: string) {
  const order = findOwnOrder(number, user);
  if (!user || !order) return refuse('订单不存在');
  if (order.state !== '待付款')
    return refuse(order.state === '已过期' || order.state === '用户取消' ? '订单已失效，请重新下单' : '订单已支付');
  order.payWay = way;
  const paymentData = prepareBill(
    user,
    {
      number,
      createdAt: order.createdAt,
      amount: order.amount,
      name: order.name,
      goodsCode: goodsByType[order.type][0],
      // Runs when the bill is paid, maybe long after this method has returned. The way is read
      // from the bill, and `update` has to come before the test, which depends on the new
      // `payWay`. A wallet order stops at 已支付 here and waits for `reportServiceOrder`.
      onPaid() {
        update(order, { state: '已支付', payWay: findBill(number)!.payWay });
        if (order.payWay !== 'BAGEPAY') startWork(order);
      },
    },
    way,
  );
  // Only payment data with an `orderNum` gets the reward amounts; whatever else `prepareBill`
  // returns is passed on unchanged.
  return 'orderNum' in paymentData ? { ...paymentData, bam: String(REWARD), grow: String(REWARD) } : paymentData;
}

/** The app reports that an order is paid. Returns the order's state, which is 待付款 if it isn't. */
export function reportServiceOrder(number: string, user?: User) {
  const order = findOwnOrder(number, user);
  // A second report finds a later state and does nothing, so the reward isn't given twice. The
  // state is read again below, so a fuel card is reported as 已完成 or 办理失败 straight away.
  if (order?.state === '已支付') startWork(order);
  return order?.state;
}

/**
 * Makes this the order's only coupon; an empty guid means none. The caller sets the price. False if the user has no such
 * coupon.
 */
export function chooseCoupon(order: ServiceOrder, user: User, type: 'WZ' | 'NS', couponGuid: string) {
  const coupon = getUsableCoupons(user, type, order.number).find(one => one.guid === couponGuid);
  // An unknown guid returns before anything changes, so the order keeps the coupon it had. An
  // empty guid passes with `coupon` undefined, which clears the choice.
  if (couponGuid && !coupon) return false;
  setCouponOfOrder(order.number, coupon);
  return true;
}

/**
 * Sets only the state and the time. Refunds are up to the caller.
 */
function endOrder(order: ServiceOrder, state: State) {
  update(order, { state, endedAt: getTimeText() });
}
// The list is worked out anew on each call, so an order disappears from it once a button has ended
// it. Fuel cards are left out because `rechargeCard` decides about them without anyone's help.
registerPendingDecisions('车务代办', () =>
  serviceOrders
    .filter(({ state, type }) => state === '办理中' && type !== 'youka')
    .map(order => ({
      id: order.number,
      title: order.name,
      user: order.user,
      details: [order.car_num, `¥${order.amount}`],
      buttons: [
        { label: '办理完成', act: () => endOrder(order, '已完成') },
        {
          label: '办理失败',
          ask: '原因',
          act(reason) {
            endOrder(order, '办理失败');
            refundAndNotify(order.number);
            // The reason typed in for 原因 is shown to the user: 照片模糊 becomes 照片模糊，费用已原路退回. An order
            // with several violations gets the same text on each of them, while an inspection has
            // one remark for the whole order.
            const refundReason = `${reason}，费用已原路退回`;
            if (order.violation) for (const one of order.violation.detail) one.refund_reason = refundReason;
            if (order.inspection) order.inspection.order_mark = refundReason;
          },
        },
      ],
    })),
);

/** Other words that a service may have for some states. */
const otherWords: Partial<Record<State, string>> = {
  已支付: '已受理',
  办理中: '受理中',
  已完成: '已办结',
  已过期: '已关闭',
};
/**
 * Changes only the word in the reply. `order.state` keeps its value, so the comparisons in this
 * module go on working. States without another word, such as 待付款, are sent as they are.
 */
const getStateText = ({ state }: ServiceOrder) =>
  (getServerFailure()?.kind === 'reworded' && otherWords[state]) || state;

const PAGE_SIZE = 10;
const toOrderRow = (order: ServiceOrder): CarServiceOrderRow => ({
  type: order.type,
  order_num: order.number,
  name: order.name,
  status: getStateText(order),
  ttime: formatTime(order.createdAt),
  car_num: order.car_num,
});
const getCommonFields = (order: ServiceOrder) => ({
  order_num: order.number,
  car_num: order.car_num,
  end_time: order.endedAt,
  pay_type: order.payWay,
  cr_time_pay: Math.max(0, countSecondsLeft(order)),
});
const refuseUnknownOrder = () => refuse('订单不存在');

export const serviceOrderHandlers = {
  'My/myOrder': ({ type, page }, { user }) => {
    const rows = expireAndListServiceOrders(user);
    const getPageOfType = (wanted: string) =>
      slicePage(
        rows.filter(order => wanted === 'all' || order.type === wanted),
        page,
        PAGE_SIZE,
      ).map(toOrderRow);
    // The first page fills all tabs at once, whatever `type` says, so the reply is an object of
    // lists. Later pages are a plain list for the requested tab only.
    return {
      data:
        page === '1'
          ? {
              all: getPageOfType('all'),
              nianshen: getPageOfType('nianshen'),
              weizhang: getPageOfType('weizhang'),
              youka: getPageOfType('youka'),
              wash: [],
            }
          : getPageOfType(type),
    };
  },
  'My/wzInfo': ({ orderNum }, { user }) => {
    const order = findOwnOrder(orderNum, user);
    if (!order?.violation) return refuseUnknownOrder();
    const { detail } = order.violation;
    // Points are strings in the detail, so they are converted before adding: violations with 1 and
    // 3 points give a `total_score` of "4".
    return {
      ...getCommonFields(order),
      or_status: getStateText(order),
      cr_time2: formatTime(order.createdAt),
      order_total: order.fullPrice,
      preorder_payment: order.amount,
      order_id: `CXY${order.number}`,
      total_score: String(detail.reduce((sum, { wz_sroce }) => sum + Number(wz_sroce), 0)),
      detail,
    };
  },
  'My/yearCheckInfo': ({ orderNum }, { user }) => {
    const order = findOwnOrder(orderNum, user);
    if (!user || !order?.inspection) return refuseUnknownOrder();
    // Example orders have no bill yet.
    if (order.state === '待付款' && !findBill(orderNum)) prepareServiceOrderBill(orderNum, user, 'BAGEPAY');
    // Built after the bill is prepared, because that sets `payWay`, which `pay_type` and
    // `cx_order_id` depend on. While no way was chosen, `cx_order_id` is empty.
    return {
      ...getCommonFields(order),
      ...order.inspection,
      order_status: getStateText(order),
      cr_time: formatTime(order.createdAt),
      order_money: order.fullPrice,
      pay_ment: order.amount,
      cx_order_id: order.payWay ? `CT${order.number}` : '',
    };
  },
  'My/youkaInfo': ({ orderNum }, { user }) => {
    const order = findOwnOrder(orderNum, user);
    if (!order?.card) return refuseUnknownOrder();
    return {
      ...getCommonFields(order),
      ...order.card,
      or_status: getStateText(order),
      ttime: formatTime(order.createdAt),
      cz_money: order.fullPrice,
      payment: order.amount,
    };
  },
  'My/cancelOrder': ({ orderNum }, { user }) => {
    const order = findOwnOrder(orderNum, user);
    if (!order) return refuseUnknownOrder();
    // An order whose time is over is refused too, as `findOwnOrder` has just made it 已过期.
    if (order.state !== '待付款') return refuse('该订单不能取消');
    order.state = '用户取消';
    cancelBill(orderNum);
    return { msg: '订单已取消' };
  },
  'My/getTypeCouponCount': ({ type }, { user }) => ({ coupon_num: getUsableCoupons(user, type as 'WZ').length }),
  'My/getTypeCouponList': ({ type }, { user }) => getUsableCouponsReply(user, type as 'WZ'),
} satisfies Partial<Handlers<UserService>>;
