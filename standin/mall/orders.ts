import Big from 'big.js';
import { decidable } from '../decisions';
import { tell } from '../inbox';
import { addCard } from '../insurance/cards';
import { countUnsent, deliverDevice } from '../kelvard';
import { paidBefore, timeText } from '../money';
import { trackingNumber } from '../shipments';
import { accounts, table } from '../world';
import { type Goods, goodsOf, pictureOf, STORE_GOODS, version } from './catalogue';

/** NO waits to be packed, YES to be shipped, SUCCESS to be received, COUNT to be reviewed; END is over, TUI was returned. */
export type LineState = 'NO' | 'YES' | 'SUCCESS' | 'COUNT' | 'END' | 'TUI';
export interface OrderLine {
  id: string;
  goods: string;
  name: string;
  picture: string;
  version: string;
  price: string;
  /** What it costs those who aren't members. */
  fullPrice: string;
  num: number;
  state: LineState;
}
/** Lines that travel together. */
export interface Parcel {
  number: string;
  lines: OrderLine[];
  packed: string;
  sent: string;
  ended: string;
  courier: string;
  code: string;
}
export interface Delivery { person: string; tel: string; addr: string }
export interface MallOrder {
  number: string;
  user: string;
  time: string;
  /** Empty until it is paid. */
  paid: string;
  way: string;
  to: Delivery;
  post: string;
  /** What red packets and a coupon have paid, and what the user has. */
  red: string;
  coupon: string;
  payment: string;
  /** The guid of the store that serves it, for goods that need one. */
  store?: string;
  parcels: Parcel[];
  /** The rows of the cart that it was made of. */
  rows?: string[];
}

export const linesOf = ({ parcels }: Pick<MallOrder, 'parcels'>) => parcels.flatMap(({ lines }) => lines);
export const sum = (lines: OrderLine[], price: 'price' | 'fullPrice' = 'price') => lines.reduce((all, line) => all.plus(new Big(line[price]).times(line.num)), new Big(0));

type Chosen = NonNullable<ReturnType<typeof version>>;
export const newLine = (id: string, product: Goods, chosen: Chosen, num: number): OrderLine => ({
  id, goods: product.guid, name: product.name, picture: pictureOf(product), version: chosen.name, price: chosen.own, fullPrice: chosen.price, num, state: 'NO',
});
export const newParcel = (number: string, lines: OrderLine[]): Parcel => ({ number, lines, packed: '', sent: '', ended: '', courier: '', code: '' });

const home: Delivery = { person: '林知夏', tel: '13800000001', addr: '四川省成都市武侯区天府三街218号3栋1单元1201' };
const STEPS: LineState[] = ['NO', 'YES', 'SUCCESS', 'COUNT', 'END'];
const COURIER = '顺丰速运';

/** Goods that have a page of their own in the app, once they are on their way. */
const follows: Record<string, (user: string, order: string) => unknown> = { 'goods-obd': deliverDevice, 'goods-ravonne': addCard };

/** An order of some days ago, each parcel with its state and its goods. */
function before(number: number, daysAgo: number, parcels: [LineState, ...goods: string[]][], { code, ...more }: Partial<MallOrder & Pick<Parcel, 'code'>> = {}): MallOrder {
  const id = `SC2026${number}`;
  const after = (days: number) => timeText(Math.max(0, daysAgo - days));
  const made = parcels.map(([state, ...goods], p): Parcel => {
    const lines = goods.map((guid, i) => {
      const product = goodsOf(guid)!;
      const choice = Object.keys(product.options ?? {}).map((_, group) => `${group}-0`).join(',');
      return { ...newLine(`${id}-${p}${i}`, product, version(product, choice)!, i + 1), state };
    });
    const reached = STEPS.indexOf(state === 'TUI' ? 'END' : state);
    return {
      ...newParcel(`${id}-${p}`, lines), packed: reached > 0 ? after(0.3) : '', sent: reached > 1 ? after(0.5) : '', ended: reached > 2 ? after(3) : '',
      courier: reached > 1 ? COURIER : '', code: reached > 1 ? code ?? trackingNumber(Math.max(0, daysAgo - 0.5)) : '',
    };
  });
  const payment = sum(made.flatMap(({ lines }) => lines)).toFixed(2);
  const row: MallOrder = {
    number: id, user: accounts.owner, time: timeText(daysAgo), paid: timeText(daysAgo), way: 'ALIPAY', to: home, post: '0.00', red: '0.00', coupon: '0.00', payment, parcels: made, ...more,
  };
  if (row.paid) paidBefore(row.user, id, { amount: payment, name: '商城订单', goods: 'SHOP' }, row.way, daysAgo);
  return row;
}

/** The newest first. */
export const orders = table<MallOrder>(() => [
  before(1201, 0.1, [['NO', 'goods-filter']], { paid: '' }),
  before(1180, 0.4, [['NO', 'goods-seat']]),
  before(1177, 0.9, [['YES', 'goods-wiper', 'goods-glass']]),
  before(1150, 1.8, [['SUCCESS', 'goods-cam']]),
  before(1149, 2, [['SUCCESS', 'goods-oil', 'goods-filter'], ['NO', 'goods-tyre']]),
  before(1120, 5, [['SUCCESS', STORE_GOODS]], { store: 'shop-1' }),
  before(1101, 6, [['COUNT', 'goods-fresh']]),
  before(1100, 7, [['COUNT', 'goods-towel', 'goods-wash', 'goods-holder']]),
  // The courier doesn't know this number.
  before(1090, 12, [['END', 'goods-charger']], { code: 'SF-0' }),
  before(1089, 13, [['END', 'goods-oil', 'goods-wiper', 'goods-battery', 'goods-filter']]),
  before(1077, 18, [['TUI', 'goods-seat']]),
  ...['goods-wash', 'goods-towel', 'goods-more-2', 'goods-more-5', 'goods-oil', 'goods-more-1', 'goods-glass', 'goods-more-7', 'goods-more-3', 'goods-fresh'].map((guid, i) => before(1060 - i * 7, 24 + i * 9, [['END', guid]])),
]);

/** The state of goods that belong together: that of the slowest of them. What was returned counts only when all was. */
export const stateOf = (lines: OrderLine[]) => STEPS.find(state => lines.some(line => line.state === state)) ?? 'TUI';
export const orderOfLine = (id: string) => orders.find(one => linesOf(one).some(line => line.id === id));

countUnsent(user => orders.filter(one => one.user === user && one.paid).flatMap(linesOf)
  .reduce((count, { goods, state, num }) => goods === 'goods-obd' && ['NO', 'YES'].includes(state) ? count + num : count, 0));

/** The merchant packs and ships. */
decidable('商城发货', () => orders.filter(({ paid }) => paid).flatMap(one => one.parcels.filter(({ lines }) => ['NO', 'YES'].includes(stateOf(lines))).map(parcel => ({
  id: parcel.number, title: parcel.lines.map(({ name }) => name).join('、'), details: [`${one.to.person} ${one.to.tel}`, one.to.addr],
  buttons: [
    ...parcel.packed ? [] : [{
      label: '配货', act() {
        parcel.packed = timeText();
        for (const line of parcel.lines) if (line.state === 'NO') line.state = 'YES';
      },
    }],
    {
      label: '发货', act() {
        Object.assign(parcel, { packed: parcel.packed || timeText(), sent: timeText(), courier: COURIER, code: trackingNumber(0.1) });
        for (const line of parcel.lines) if (line.state !== 'TUI') {
          line.state = 'SUCCESS';
          for (let i = 0; i < line.num; i++) follows[line.goods]?.(one.user, one.number);
        }
        tell(one.user, `您购买的${parcel.lines[0]!.name}已发货。`);
      },
    },
  ],
}))));
