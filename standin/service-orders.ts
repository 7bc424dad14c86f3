import type { CarServiceOrderRow, FuelCardOrderInfo, HandledViolation, InspectionOrderInfo, OrderType, ViolationOrderInfo } from '@/screens/vehicles/orders/requests';
import type { UserService } from '@/widget/script/url';
import { type Answers, refuse } from './answers';
import { couponList, reserveCoupon, usableCoupons } from './coupons';
import { decidable } from './decisions';
import { grow } from './growth';
import { cancelBill, charge, move, refund, textOf, timeText } from './money';
import { accounts, table, type User } from './world';

type State = '待付款' | '办理中' | '已完成' | '办理失败' | '用户取消' | '已过期';

/** An order for a violation, an inspection or a fuel card. */
export interface ServiceOrder {
  number: string; user: string; type: OrderType; name: string; car_num: string; made: number; state: State; full: string; amount: string; way: string; ended: string;
  coupon?: string;
  violation?: Pick<ViolationOrderInfo, 'detail'> & { records: string[] };
  inspection?: Pick<InspectionOrderInfo, 'register_date' | 'check_date' | 'transact_type' | 'transact_type_name' | 'order_mark'>;
  card?: Pick<FuelCardOrderInfo, 'flue_idcard' | 'chargetype' | 'flue_name' | 'flue_tel'>;
}

const goods: Record<OrderType, [code: string, name: string]> = { weizhang: ['WZ', '违章代缴'], nianshen: ['NJ', '车辆年检'], youka: ['YK', '加油卡充值'] };
const MINUTE = 60_000, DAY = 24 * 60 * MINUTE;
const patience: Record<OrderType, number> = { weizhang: 15 * MINUTE, nianshen: DAY, youka: DAY };

export const violation = (wz_reason: string, points: number, fine: number, fee: number, wz_addr: string, wz_time: string): HandledViolation =>
  ({ wz_reason, wz_sroce: String(points), wz_price: String(fine), wz_poundage: String(fee), wz_addr, wz_time, latefine: '0' });

const states: State[] = ['待付款', '办理中', '已完成', '办理失败', '用户取消', '已过期'];
/** Orders of each kind in each state, and as many older ones as three pages take. */
function firstOrders(): ServiceOrder[] {
  const about = { user: accounts.owner, car_num: '川A8Z66K', way: 'WXPAY' };
  return Array.from({ length: 27 }, (_, i) => {
    const type = (['weizhang', 'nianshen', 'youka'] as const)[i % 3]!;
    const state = i < states.length * 3 ? states[Math.floor(i / 3)]! : '已完成';
    const fails = state === '办理失败';
    const made = Date.now() - (state === '待付款' ? 2 * MINUTE : (i + 1) * 9 * DAY);
    const base = { ...about, number: `CW2026${String(9000 - i)}`, type, name: goods[type][1], made, state, ended: ['已完成', '办理失败'].includes(state) ? timeText(Math.max(0, (i + 1) * 9 - 3)) : '' };
    if (type === 'weizhang') return {
      ...base, full: '235.00', amount: '225.00',
      violation: { records: [], detail: [{ ...violation('驾驶机动车违反禁止标线指示', 1, 200, 25, '成都市人民南路四段', textOf(made - 30 * DAY)), ...fails && { refund_reason: '该违章需要车主本人处理，费用已原路退回' } }] },
    };
    // A car that the owner has sold since; the present ones can still be handed in.
    if (type === 'nianshen') return {
      ...base, car_num: '川A31M08', full: '298.00', amount: '298.00',
      inspection: { register_date: '2022-05-18', check_date: '2026-05-18', transact_type: 1, transact_type_name: '六年免检', order_mark: fails ? '行驶证照片不清晰，未能办理，费用已原路退回' : '' },
    };
    return { ...base, full: '200', amount: '200.00', card: { flue_idcard: '9130010020268866', chargetype: '中国石油', flue_name: '林知夏', flue_tel: '13800000001' } };
  });
}
export const serviceOrders = table<ServiceOrder>(firstOrders);

const secondsLeft = ({ type, made }: ServiceOrder) => Math.floor((made + patience[type] - Date.now()) / 1000);
/** An order whose time is over can't be paid any more. */
function settleTime(order: ServiceOrder) {
  if (order.state === '待付款' && secondsLeft(order) <= 0) {
    order.state = '已过期';
    cancelBill(order.number);
  }
  return order;
}
export const ordersOf = (user?: User) => serviceOrders.filter(order => order.user === user?.guid).map(settleTime).sort((a, b) => b.made - a.made);
const own = (number: string, user?: User) => ordersOf(user).find(order => order.number === number);

/** Keeps a new order. The unpaid ones that it replaces are over. */
export function addOrder(order: Omit<ServiceOrder, 'number' | 'made' | 'state' | 'name' | 'way' | 'ended'>, replaces: (old: ServiceOrder) => boolean) {
  for (const old of serviceOrders) if (old.user === order.user && old.type === order.type && old.state === '待付款' && replaces(old)) {
    old.state = '用户取消';
    cancelBill(old.number);
  }
  const added: ServiceOrder = { ...order, number: `CW${Date.now()}${serviceOrders.length}`, name: goods[order.type][1], made: Date.now(), state: '待付款', way: '', ended: '' };
  serviceOrders.push(added);
  return added;
}

/** What each paid order brings, in bamboo and in growth. */
const REWARD = 50;
function reward(user: User, { name, state }: ServiceOrder) {
  // The money of this one is back already.
  if (state === '办理失败') return;
  move(user, 'bamboo', 'IN', REWARD, `${name}奖励`);
  grow(user, REWARD);
}

/** Signs a waiting order's bill for a way to pay. `paid` says what follows besides. */
export function bill(number: string, user: User | undefined, way: string, paid: (order: ServiceOrder) => void = () => {}) {
  const order = own(number, user);
  if (!user || !order) return refuse('订单不存在');
  if (order.state !== '待付款') return refuse(order.state === '已过期' || order.state === '用户取消' ? '订单已失效，请重新下单' : '订单已支付');
  order.way = way;
  const signed = charge(user, {
    number, made: order.made, amount: order.amount, name: order.name, goods: goods[order.type][0],
    settle() {
      order.state = '办理中';
      paid(order);
      reward(user, order);
    },
  }, way);
  return 'orderNum' in signed ? { ...signed, bam: String(REWARD), grow: String(REWARD) } : signed;
}

/** Gives an order the coupon of this guid, which takes `off` from its price. False when the user has no such coupon. */
export function useCoupon(order: ServiceOrder, user: User, type: 'WZ' | 'NS', guid: string) {
  const coupon = usableCoupons(user, type, order.number).find(one => one.guid === guid);
  if (!coupon) return false;
  reserveCoupon(order.number, coupon);
  order.coupon = guid;
  return true;
}

function end(order: ServiceOrder, state: State) {
  Object.assign(order, { state, ended: timeText() });
}
decidable('车务代办', () => serviceOrders.filter(({ state, type }) => state === '办理中' && type !== 'youka').map(order => ({
  id: order.number, title: order.name, details: [order.car_num, `¥${order.amount}`],
  buttons: [
    { label: '办理完成', act: () => end(order, '已完成') },
    {
      label: '办理失败', ask: '原因',
      act(reason) {
        end(order, '办理失败');
        refund(order.number);
        const told = `${reason}，费用已原路退回`;
        if (order.violation) for (const one of order.violation.detail) one.refund_reason = told;
        if (order.inspection) order.inspection.order_mark = told;
      },
    },
  ],
})));

const ROWS = 10;
const rowOf = (order: ServiceOrder): CarServiceOrderRow => ({ type: order.type, order_num: order.number, name: order.name, status: order.state, ttime: textOf(order.made), car_num: order.car_num });
const common = (order: ServiceOrder) => ({ order_num: order.number, car_num: order.car_num, end_time: order.ended, pay_type: order.way, cr_time_pay: Math.max(0, secondsLeft(order)) });
const unknown = () => refuse('订单不存在');

export const serviceOrderAnswers = {
  'My/myOrder': ({ type, page }, { user }) => {
    const rows = ordersOf(user);
    const part = (wanted: string) => rows.filter(order => wanted === 'all' || order.type === wanted).slice((Number(page) - 1) * ROWS, Number(page) * ROWS).map(rowOf);
    return { data: page === '1' ? { all: part('all'), nianshen: part('nianshen'), weizhang: part('weizhang'), youka: part('youka'), wash: [] } : part(type) };
  },
  'My/wzInfo': ({ orderNum }, { user }) => {
    const order = own(orderNum, user);
    if (!order?.violation) return unknown();
    const { detail } = order.violation;
    return {
      ...common(order), or_status: order.state, cr_time2: textOf(order.made), order_total: order.full, preorder_payment: order.amount, order_id: `CXY${order.number}`,
      total_score: String(detail.reduce((sum, { wz_sroce }) => sum + Number(wz_sroce), 0)), detail,
    };
  },
  'My/yearCheckInfo': ({ orderNum, pay_type }, { user }) => {
    const order = own(orderNum, user);
    if (!order?.inspection) return unknown();
    const signed = pay_type ? bill(orderNum, user, pay_type) : undefined;
    if (signed && !('orderNum' in signed)) return signed;
    return {
      ...signed, ...common(order), ...order.inspection, order_status: order.state, cr_time: textOf(order.made), order_money: order.full, pay_ment: order.amount,
      cx_order_id: order.way ? `CT${order.number}` : '',
    };
  },
  'My/youkaInfo': ({ orderNum }, { user }) => {
    const order = own(orderNum, user);
    return order?.card ? { ...common(order), ...order.card, or_status: order.state, ttime: textOf(order.made), cz_money: order.full, payment: order.amount } : unknown();
  },
  'My/cancelOrder': ({ orderNum }, { user }) => {
    const order = own(orderNum, user);
    if (!order) return unknown();
    if (order.state !== '待付款') return refuse('该订单不能取消');
    order.state = '用户取消';
    cancelBill(orderNum);
    return { msg: '订单已取消' };
  },
  'My/getTypeCouponCount': ({ type }, { user }) => ({ coupon_num: usableCoupons(user, type as 'WZ').length }),
  'My/getTypeCouponList': ({ type }, { user }) => couponList(user, type as 'WZ'),
} satisfies Partial<Answers<UserService>>;
