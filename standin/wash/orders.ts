/** Orders for car washes, and what the washer does with them. */
import type { WashOrderStatus, WashTimes } from '@/screens/car-care/wash/requests';
import { registerPendingDecisions } from '../decisions';
import { addExampleBill, refundAndNotify } from '../money';
import { DAY_MS, getDateText, getTimeText, MINUTE_MS } from '../times';
import { createResettableRows, demoGuids, update, type User } from '../world';
import { formatYuan, MEMBER_DISCOUNT_YUAN, findService, services } from './services';

/**
 * Amounts are text with two decimals. isPaid is kept apart from status because WAIT applies before
 * and after payment.
 */
export interface Order extends WashTimes {
  number: string;
  user: string;
  service: number;
  car: string;
  colour: string;
  addr: string;
  bookTime: string;
  createdAt: number;
  isPaid: boolean;
  status: WashOrderStatus;
  isDeleted?: true;
  price: string;
  couponDiscount: string;
  memberDiscount: string;
  money: string;
  payWay: string;
  reason?: string;
  endTime?: string;
}
const PAYMENT_TIME_MS = 15 * MINUTE_MS;
/**
 * Listed in the sequence of a wash, on which timesUntil depends. A status added in the wrong place
 * would give example orders times they haven't reached.
 */
const steps: [WashOrderStatus, keyof WashTimes][] = [
  ['WAIT', 'payTime'],
  ['RECEIVE', 'reciveTime'],
  ['WASHING', 'washingTime'],
  ['FINISH', 'finishTime'],
  ['CLOSED', 'closedTime'],
];
/**
 * Builds the past of an example order in steps of 24 minutes, a sixtieth of a day. RECEIVE with
 * daysAgo 2 gets payTime two days ago and reciveTime 24 minutes later. Cancelled states aren't in
 * steps and get only payTime.
 */
const timesUntil = (status: WashOrderStatus, daysAgo: number): WashTimes => {
  const reached = steps.findIndex(([step]) => step === status);
  return Object.fromEntries(
    steps.slice(0, reached < 0 ? 1 : reached + 1).map(([, time], i) => [time, getTimeText(daysAgo - i / 60)]),
  );
};

/** One order in each state, and one that has two minutes left to pay. */
export const orders = createResettableRows<Order>(() => {
  // The number i sets the age, the order number and the service in turn: 4 gives XC20268796,
  // service 2 and a creation four days ago. Fields in more override the rest.
  const createExampleOrder = (status: WashOrderStatus, i: number, more: Partial<Order> = {}): Order => {
    const { id: service, suvPrice } = services[i % services.length]!;
    return {
      number: `XC2026${8800 - i}`,
      user: demoGuids.owner,
      service,
      car: 'car-1',
      colour: '绿色',
      addr: '四川省成都市武侯区天府大道北段1700号地下二层B区036',
      bookTime: `${getDateText(i - 1)} 15:00:00`,
      createdAt: Date.now() - i * DAY_MS,
      isPaid: true,
      status,
      price: formatYuan(suvPrice),
      couponDiscount: '0.00',
      memberDiscount: formatYuan(MEMBER_DISCOUNT_YUAN),
      money: formatYuan(suvPrice - MEMBER_DISCOUNT_YUAN),
      payWay: '微信支付',
      ...timesUntil(status, i),
      ...more,
    };
  };
  const states: WashOrderStatus[] = ['WAIT', 'RECEIVE', 'WASHING', 'FINISH', 'CLOSED', 'UQX', 'AQX'];
  const list = states.map((status, i) =>
    createExampleOrder(status, i + 1, {
      ...(['FINISH', 'CLOSED'].includes(status) && { endTime: getTimeText(i) }),
      ...(status === 'AQX' && { reason: '连续暴雨，无法施工，费用已原路退回' }),
    }),
  );
  // Cancelled orders get no bill; the others get one under their own number and amount.
  for (const { number, user, money, status } of list)
    if (!['UQX', 'AQX'].includes(status))
      addExampleBill(user, number, { amount: money, name: '上门洗车', goodsCode: 'XICHE' }, 'WXPAY', 3);
  return [
    createExampleOrder('WAIT', 0, {
      isPaid: false,
      payWay: '',
      createdAt: Date.now() - PAYMENT_TIME_MS + 2 * MINUTE_MS,
      payTime: undefined,
    }),
    ...list,
  ];
});

/**
 * Counts down from 900 for a new order and turns negative after the deadline, so callers have to
 * clamp it for display.
 */
export const countSecondsLeft = ({ createdAt }: Order) => Math.ceil((createdAt + PAYMENT_TIME_MS - Date.now()) / 1000);
export const isExpired = (order: Order) => !order.isPaid && countSecondsLeft(order) <= 0;
/**
 * Gives undefined for a deleted order and for one that belongs to someone else.
 */
export const findOwnOrder = (number: string, user?: User) =>
  orders.find(order => order.number === number && order.user === user?.guid && !order.isDeleted);
/**
 * Records the time together with the status, so forward steps should go through here. FINISH sets
 * endTime as well as finishTime.
 */
export function setStatus(order: Order, status: WashOrderStatus) {
  order.status = status;
  const time = steps.find(([step]) => step === status)?.[1];
  if (time) order[time] = getTimeText();
  if (status === 'FINISH') order.endTime = getTimeText();
}

const nextSteps: Partial<Record<WashOrderStatus, [label: string, WashOrderStatus]>> = {
  WAIT: ['接单', 'RECEIVE'],
  RECEIVE: ['开始洗车', 'WASHING'],
  WASHING: ['完成并上传照片', 'FINISH'],
};
registerPendingDecisions('上门洗车', () =>
  orders
    .filter(({ isPaid, status, isDeleted }) => isPaid && !isDeleted && nextSteps[status])
    .map(order => {
      // Safe to assert, since the filter keeps only statuses with an entry in nextSteps.
      const [label, status] = nextSteps[order.status]!;
      return {
        id: order.number,
        title: findService(order.service)!.name,
        user: order.user,
        details: [order.addr, order.bookTime],
        buttons: [
          { label, act: () => setStatus(order, status) },
          {
            label: '终止订单',
            ask: '原因',
            // AQX has no entry in steps, so status and reason are written directly. The new status
            // also takes the order off this list.
            act(reason) {
              update(order, { status: 'AQX', reason });
              refundAndNotify(order.number);
            },
          },
        ],
      };
    }),
);
