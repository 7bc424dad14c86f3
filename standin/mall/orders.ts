/** Orders of the mall with their parcels, which the company packs and sends. */
import Big from 'big.js';
import { registerPendingDecisions } from '../decisions';
import { sendToInbox } from '../inbox';
import { addProtectionCard } from '../insurance/protection-cards';
import { registerUnshippedDeviceCounter, giveKelvardDevice } from '../kelvard/devices';
import { addExampleBill } from '../money';
import { createTrackingNumber } from '../shipments';
import { getTimeText } from '../times';
import { demoGuids, createResettableRows, update } from '../world';
import { type Goods, findGoods, getPictureUrl, STORE_GOODS, findVersion } from './catalogue';

/** NO: to be packed, YES: to be shipped, SUCCESS: shipped, COUNT: to be reviewed, END: done, TUI: returned. */
export type LineState = 'NO' | 'YES' | 'SUCCESS' | 'COUNT' | 'END' | 'TUI';
/**
 * Keeps name, picture and prices as they were when the order was created, so later changes to the
 * goods don't alter it.
 */
export interface OrderLine {
  /**
   * The parcel's number followed by the line's index: `SC20261149-01` is the second line of the
   * first parcel.
   */
  id: string;
  goods: string;
  name: string;
  picture: string;
  version: string;
  /**
   * Price of one piece for this buyer, as decimal text.
   */
  price: string;
  /** Price for non-members. */
  fullPrice: string;
  num: number;
  /**
   * Kept for each line, because a single line can be returned while the rest of its parcel goes
   * on.
   */
  state: LineState;
}
/** Lines shipped together. */
export interface Parcel {
  number: string;
  lines: OrderLine[];
  /**
   * This and the next two times are empty until the step has happened.
   */
  packedAt: string;
  sentAt: string;
  receivedAt: string;
  courier: string;
  trackingNumber: string;
}
export interface Delivery {
  person: string;
  tel: string;
  addr: string;
}
/**
 * An empty `paidAt` marks an unpaid order. Such orders stay out of the order list, the device
 * count and the shipping decisions.
 */
export interface MallOrder {
  number: string;
  user: string;
  time: string;
  /** Time of payment, if paid. */
  paidAt: string;
  /**
   * Either a code such as `ALIPAY` or a text that is shown as it is.
   */
  payWay: string;
  delivery: Delivery;
  postage: string;
  /** Paid by red packets; `coupon` and `payment` are the other parts. */
  red: string;
  coupon: string;
  /**
   * What was left after red packets and coupon, postage included; never below zero for orders from
   * checkout.
   */
  payment: string;
  /** The guid of the shop that installs the goods, if they need one. */
  store?: string;
  parcels: Parcel[];
  /** Ids of the cart rows that were ordered. */
  cartRowIds?: string[];
}

export const getOrderLines = ({ parcels }: Pick<MallOrder, 'parcels'>) => parcels.flatMap(({ lines }) => lines);
/**
 * Unit price times quantity, added up in `Big`; no lines give 0. Pass `fullPrice` for the sum
 * without members' discount.
 */
export const sumLines = (lines: OrderLine[], price: 'price' | 'fullPrice' = 'price') =>
  lines.reduce((all, line) => all.plus(new Big(line[price]).times(line.num)), new Big(0));

/**
 * Without `undefined`, so callers must make sure that the version was found.
 */
type GoodsVersion = NonNullable<ReturnType<typeof findVersion>>;
/**
 * `price` takes the version's `userPrice`, and `fullPrice` takes its `price`.
 */
export const createLine = (id: string, product: Goods, chosen: GoodsVersion, num: number): OrderLine => ({
  id,
  goods: product.guid,
  name: product.name,
  picture: getPictureUrl(product),
  version: chosen.name,
  price: chosen.userPrice,
  fullPrice: chosen.price,
  num,
  state: 'NO',
});
/**
 * Empty texts mean that nothing has happened yet; `createSendingDecision` tests `packedAt` this
 * way.
 */
export const createParcel = (number: string, lines: OrderLine[]): Parcel => ({
  number,
  lines,
  packedAt: '',
  sentAt: '',
  receivedAt: '',
  courier: '',
  trackingNumber: '',
});

const HOME_DELIVERY: Delivery = {
  person: '林知夏',
  tel: '13800000001',
  addr: '四川省成都市武侯区天府三街218号3栋1单元1201',
};
/**
 * The order matters: `getEarliestState` takes the first match, and example orders get their times
 * by index. `TUI` is left out because it isn't a step on this way.
 */
const STEPS: LineState[] = ['NO', 'YES', 'SUCCESS', 'COUNT', 'END'];
const COURIER = '顺丰速运';

/** Adds shipped goods to the user's devices or cards. */
const deliveryActions: Record<string, (user: string, order: string) => unknown> = {
  'goods-obd': giveKelvardDevice,
  'goods-ravonne': addProtectionCard,
};

/** Creates an older order, from each parcel's state and goods. */
function createExampleOrder(
  number: number,
  daysAgo: number,
  parcels: [LineState, ...goods: string[]][],
  { trackingNumber, ...more }: Partial<MallOrder & Pick<Parcel, 'trackingNumber'>> = {},
): MallOrder {
  const id = `SC2026${number}`;
  // Never in the future: for an order of 2 days ago, a step 3 days later falls on now.
  const timeAfter = (days: number) => getTimeText(Math.max(0, daysAgo - days));
  const createdParcels = parcels.map(([state, ...goods], p): Parcel => {
    const lines = goods.map((guid, i) => {
      const product = findGoods(guid)!;
      // Picks the first option of each group: two groups give `0-0,1-0`, goods without options an
      // empty text.
      const choice = Object.keys(product.options ?? {})
        .map((_, group) => `${group}-0`)
        .join(',');
      // The quantity grows with the position: the first line has 1 piece, the second 2.
      return { ...createLine(`${id}-${p}${i}`, product, findVersion(product, choice)!, i + 1), state };
    });
    // A returned parcel counts as finished, so it has all times and a courier. `YES` has index 1
    // and gets only a packing time; `SUCCESS` has index 2 and also gets a sending time, courier
    // and tracking number.
    const stepIndex = STEPS.indexOf(state === 'TUI' ? 'END' : state);
    return {
      ...createParcel(`${id}-${p}`, lines),
      packedAt: stepIndex > 0 ? timeAfter(0.3) : '',
      sentAt: stepIndex > 1 ? timeAfter(0.5) : '',
      receivedAt: stepIndex > 2 ? timeAfter(3) : '',
      courier: stepIndex > 1 ? COURIER : '',
      trackingNumber: stepIndex > 1 ? (trackingNumber ?? createTrackingNumber(Math.max(0, daysAgo - 0.5))) : '',
    };
  });
  const payment = sumLines(createdParcels.flatMap(({ lines }) => lines)).toFixed(2);
  // `more` comes last and can replace any of these values, as the unpaid example does with an
  // empty `paidAt`.
  const createdOrder: MallOrder = {
    number: id,
    user: demoGuids.owner,
    time: getTimeText(daysAgo),
    paidAt: getTimeText(daysAgo),
    payWay: 'ALIPAY',
    delivery: HOME_DELIVERY,
    postage: '0.00',
    red: '0.00',
    coupon: '0.00',
    payment,
    parcels: createdParcels,
    ...more,
  };
  // Only paid orders get a bill, with the same number, sum and age.
  if (createdOrder.paidAt)
    addExampleBill(
      createdOrder.user,
      id,
      { amount: payment, name: '商城订单', goodsCode: 'SHOP' },
      createdOrder.payWay,
      daysAgo,
    );
  return createdOrder;
}

/** Mall orders, newest first. */
export const orders = createResettableRows<MallOrder>(() => [
  createExampleOrder(1201, 0.1, [['NO', 'goods-filter']], { paidAt: '' }),
  createExampleOrder(1180, 0.4, [['NO', 'goods-seat']]),
  createExampleOrder(1177, 0.9, [['YES', 'goods-wiper', 'goods-glass']]),
  createExampleOrder(1150, 1.8, [['SUCCESS', 'goods-cam']]),
  createExampleOrder(1149, 2, [
    ['SUCCESS', 'goods-oil', 'goods-filter'],
    ['NO', 'goods-tyre'],
  ]),
  createExampleOrder(1120, 5, [['SUCCESS', STORE_GOODS]], { store: 'shop-1' }),
  createExampleOrder(1101, 6, [['COUNT', 'goods-fresh']]),
  createExampleOrder(1100, 7, [['COUNT', 'goods-towel', 'goods-wash', 'goods-holder']]),
  // The courier doesn't know this number.
  createExampleOrder(1090, 12, [['END', 'goods-charger']], { trackingNumber: 'SF-0' }),
  createExampleOrder(1089, 13, [['END', 'goods-oil', 'goods-wiper', 'goods-battery', 'goods-filter']]),
  createExampleOrder(1077, 18, [['TUI', 'goods-seat']]),
  ...[
    'goods-wash',
    'goods-towel',
    'goods-more-2',
    'goods-more-5',
    'goods-oil',
    'goods-more-1',
    'goods-glass',
    'goods-more-7',
    'goods-more-3',
    'goods-fresh',
  ].map((guid, i) => createExampleOrder(1060 - i * 7, 24 + i * 9, [['END', guid]])),
]);

/** The earliest state of several lines. Returned ones count only if all are. */
export const getEarliestState = (lines: OrderLine[]) =>
  STEPS.find(state => lines.some(line => line.state === state)) ?? 'TUI';
/**
 * Looks through the orders of all users; the caller must check the owner.
 */
export const findOrderByLine = (lineId: string) =>
  orders.find(one => getOrderLines(one).some(line => line.id === lineId));

// Counts pieces that are paid but not shipped yet, not lines: a line of 2 adds 2. Once
// `sendParcel` has run, the line drops out and `deliveryActions` hands over the device.
registerUnshippedDeviceCounter(user =>
  orders
    .filter(one => one.user === user && one.paidAt)
    .flatMap(getOrderLines)
    .reduce(
      (count, { goods, state, num }) => (goods === 'goods-obd' && ['NO', 'YES'].includes(state) ? count + num : count),
      0,
    ),
);

/**
 * Only lines in `NO` change, so a returned line stays returned.
 */
function packParcel(parcel: Parcel) {
  parcel.packedAt = getTimeText();
  for (const line of parcel.lines) if (line.state === 'NO') line.state = 'YES';
}
function sendParcel(order: MallOrder, parcel: Parcel) {
  // A parcel can be sent without having been packed first; then both times are set now. An earlier
  // packing time is kept.
  update(parcel, {
    packedAt: parcel.packedAt || getTimeText(),
    sentAt: getTimeText(),
    courier: COURIER,
    trackingNumber: createTrackingNumber(0.1),
  });
  for (const line of parcel.lines.filter(({ state }) => state !== 'TUI')) {
    line.state = 'SUCCESS';
    // Runs once for each piece, so 2 pieces give two devices or cards. Goods without an action are
    // passed over.
    for (let i = 0; i < line.num; i++) deliveryActions[line.goods]?.(order.user, order.number);
  }
  sendToInbox(order.user, `您购买的${parcel.lines[0]!.name}已发货。`);
}
/**
 * A parcel whose lines are all returned has the state `TUI` and no longer waits.
 */
const isWaitingToBeSent = ({ lines }: Parcel) => ['NO', 'YES'].includes(getEarliestState(lines));
/**
 * The buttons keep the parcel object itself, so pressing one changes the stored order. After
 * packing only sending is left; before that, both are offered.
 */
function createSendingDecision(order: MallOrder, parcel: Parcel) {
  const packButton = { label: '配货', act: () => packParcel(parcel) };
  const sendButton = { label: '发货', act: () => sendParcel(order, parcel) };
  return {
    id: parcel.number,
    title: parcel.lines.map(({ name }) => name).join('、'),
    details: [`${order.delivery.person} ${order.delivery.tel}`, order.delivery.addr],
    buttons: parcel.packedAt ? [sendButton] : [packButton, sendButton],
  };
}
// The function works from the current orders whenever it is called. Each waiting parcel gets its
// own decision: an order with one parcel shipped and one unpacked gives a single entry.
registerPendingDecisions('商城发货', () =>
  orders
    .filter(({ paidAt }) => paidAt)
    .flatMap(order => order.parcels.filter(isWaitingToBeSent).map(parcel => createSendingDecision(order, parcel))),
);
