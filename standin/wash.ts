/*
 * Answers the requests of a car wash service: the catalogue and its prices, the days and hours on
 * offer, and the life of an order from saving through payment and washing to rating. The handlers
 * in washHandlers work on the shared rows in orders and return a refusal when a rule fails.
 * save_order adds an unpaid row, checkOrder prepares a bill for it, and the bill's onPaid callback
 * marks it as paid. From then on the pending decisions offer the washer's next step, which moves
 * status on until the order can be rated.
 */
import Big from 'big.js';
import type { WashOrderStatus, WashSlot, WashTimes } from '@/screens/car-care/wash/requests';
import type { WashService } from '@/widget/script/url';
import { findNearestCityName, getCityCode } from './cities';
import { setCouponOfOrder, getUsableCoupons, getDiscount } from './coupons';
import { registerPendingDecisions } from './decisions';
import { type Handlers, refuse, slicePage } from './handlers';
import { cancelBill, prepareBill, addExampleBill, refund } from './money';
import { MINUTE_MS, DAY_MS, formatTime, getTimeText, getDateText } from './times';
import { vehicles } from './vehicles';
import { demoGuids, createResettableRows, update, type User } from './world';

/**
 * Prices are whole yuan, one for small cars and one for large ones. The text in present is HTML
 * that service_detail passes on unchanged, while the plain lines of includes become list items
 * there.
 */
interface Service {
  id: number;
  priceId: number;
  name: string;
  intro: string;
  carPrice: number;
  suvPrice: number;
  includes: string[];
  present: string;
}
/**
 * Orders store only the id, so an id that an order still uses has to stay in this list:
 * toOrderFields and the pending decisions read the name without checking that the service exists.
 */
const services: Service[] = [
  {
    id: 1,
    priceId: 11,
    name: '外观标准洗车',
    intro: '车身、轮毂、玻璃清洁，约30分钟',
    carPrice: 39,
    suvPrice: 49,
    includes: ['车身泡沫清洗', '轮毂清洁', '玻璃清洁', '车身擦干'],
    present: '<p>轮胎上光</p>',
  },
  {
    id: 2,
    priceId: 12,
    name: '内外精洗',
    intro: '外观标准洗车，加车内吸尘和内饰清洁',
    carPrice: 79,
    suvPrice: 99,
    includes: ['外观标准洗车全部项目', '车内吸尘', '仪表台与座椅清洁', '脚垫清洗'],
    present: '',
  },
  {
    id: 3,
    priceId: 13,
    name: '打蜡护理',
    intro: '精洗后手工打蜡，漆面光亮三个月',
    carPrice: 168,
    suvPrice: 198,
    includes: ['内外精洗全部项目', '漆面去污', '手工打蜡'],
    present: '<p>车内香薰一支</p>',
  },
];
const MEMBER_DISCOUNT_YUAN = 6;
/**
 * Gives text with two decimals, so 79 becomes 79.00. Amounts of orders need this form because
 * checkOrder compares them as text.
 */
const formatYuan = (amount: Big | number) => new Big(amount).toFixed(2);
/** First digits of the codes of cities with car wash, and of their districts. */
const SERVED_CITIES = ['5101', '5001', '1101'];
/**
 * Cutting the code to four digits lets a district pass with its city: 510107 becomes 5101, which
 * is in the list.
 */
const isServed = (code: string) => SERVED_CITIES.includes(code.slice(0, 4));
const isServedAt = (lat: string, lng: string) => isServed(getCityCode(findNearestCityName(Number(lat), Number(lng))));

/**
 * The size is read from the picture's path: suv or mpv in lower case makes the car large. A
 * changed picture can therefore change the price of new orders and the car type shown for old
 * ones.
 */
const isLarge = (carGuid?: string) =>
  /suv|mpv/.test(vehicles.find(({ car_guid }) => car_guid === carGuid)?.picture ?? '');
/**
 * Takes off the member discount first and the coupon second. For service 1, a large car and a user
 * of level 5, 49 minus 6 leaves 43, and a coupon of 10 brings that to 33.00. money_detail quotes
 * with it and save_order charges with it, so both follow the same rules. It reads orders, which is
 * declared further down, so it can only be called after that declaration has run.
 */
function costOf(user: User | undefined, service: Service, carGuid: string, coupon?: string) {
  const price = new Big(isLarge(carGuid) ? service.suvPrice : service.carPrice);
  const memberDiscount = new Big((user?.level ?? 0) >= 5 ? MEMBER_DISCOUNT_YUAN : 0);
  // The numbers of the unpaid orders go along so that a coupon tied to one of them can still be
  // picked; save_order then drops that order. If no guid matches, usedCoupon is undefined.
  const usedCoupon = getUsableCoupons(
    user,
    'WASH',
    ...orders.filter(({ isPaid }) => !isPaid).map(({ number }) => number),
  ).find(({ guid }) => guid === coupon);
  // Caps the coupon at what is left to pay, so the total can't fall below zero: with 43 left, a
  // coupon of 50 counts as 43 and pay becomes 0.00.
  const discount = getDiscount(usedCoupon).gt(price.minus(memberDiscount))
    ? price.minus(memberDiscount)
    : getDiscount(usedCoupon);
  return {
    cost: {
      yuanjia: formatYuan(price),
      quanjian: formatYuan(discount),
      leveljian: formatYuan(memberDiscount),
      pay: formatYuan(price.minus(memberDiscount).minus(discount)),
    },
    usedCoupon,
  };
}

/**
 * The amounts are fixed when the order is saved, so a later change in services doesn't reach them.
 * WAIT covers both an unpaid order and a paid one that the washer hasn't accepted; isPaid tells
 * them apart.
 */
interface Order extends WashTimes {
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
const photos = ['左前', '右前', '右后', '左后'].map(corner => `/picture/REPAIR/suv-green/${corner}.png`);
/**
 * Pairs a status with the field that holds the time it was reached. The sequence matters, since
 * timesUntil takes the entries up to a status as the ones already passed. UQX and AQX have no
 * entry and so no time of their own.
 */
const steps: [WashOrderStatus, keyof WashTimes][] = [
  ['WAIT', 'payTime'],
  ['RECEIVE', 'reciveTime'],
  ['WASHING', 'washingTime'],
  ['FINISH', 'finishTime'],
  ['CLOSED', 'closedTime'],
];
/**
 * Sets the times up to and including the given status, 24 minutes apart, as a sixtieth of a day is
 * 24 minutes. WASHING with daysAgo 3 gives payTime three days ago, reciveTime 24 minutes after it
 * and washingTime 48 minutes after it. A status that isn't in steps gets payTime alone.
 */
const timesUntil = (status: WashOrderStatus, daysAgo: number): WashTimes => {
  const reached = steps.findIndex(([step]) => step === status);
  return Object.fromEntries(
    steps.slice(0, reached < 0 ? 1 : reached + 1).map(([, time], i) => [time, getTimeText(daysAgo - i / 60)]),
  );
};

/** One order in each state, and one that has two minutes left to pay. */
const orders = createResettableRows<Order>(() => {
  // A higher i makes an older order: 2 gives the number XC20268798, service 3, a creation two days
  // ago and a wash booked for yesterday. The fields in more are spread last, so they win over the
  // ones from timesUntil too.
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
  // Starting from i + 1 keeps these numbers apart from the unpaid order below, which uses 0.
  const list = states.map((status, i) =>
    createExampleOrder(status, i + 1, {
      ...(['FINISH', 'CLOSED'].includes(status) && { endTime: getTimeText(i) }),
      ...(status === 'AQX' && { reason: '连续暴雨，无法施工，费用已原路退回' }),
    }),
  );
  // The bill carries the order's own number and amount; refund is later called with that same
  // number.
  for (const { number, user, money, status } of list)
    if (!['UQX', 'AQX'].includes(status))
      addExampleBill(user, number, { amount: money, name: '上门洗车', goodsCode: 'XICHE' }, 'WXPAY', 3);
  // payTime has to be cleared here because timesUntil sets it for WAIT. With 13 of the 15 minutes
  // gone, secondsLeft starts near 120.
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
 * Rounds up, so 0.4 seconds still count as 1 and the order expires only at the deadline itself.
 * The result goes below zero later, which is why the handlers clamp it before sending it.
 */
const secondsLeft = ({ createdAt }: Order) => Math.ceil((createdAt + PAYMENT_TIME_MS - Date.now()) / 1000);
const isExpired = (order: Order) => !order.isPaid && secondsLeft(order) <= 0;
/**
 * An unknown number, a deleted order and another user's order all give undefined, so callers can't
 * tell them apart. Without a user nothing matches, as each row has an owner.
 */
const findOwnOrder = (number: string, user?: User) =>
  orders.find(order => order.number === number && order.user === user?.guid && !order.isDeleted);
const serviceOf = (id: number | string) => services.find(one => one.id === Number(id));

/**
 * The amounts come from the order as saved, but the plate, model and car type are looked up in
 * vehicles on each call.
 */
function toOrderFields(order: Order) {
  const car = vehicles.find(({ car_guid }) => car_guid === order.car);
  return {
    orderNum: order.number,
    orderTime: formatTime(order.createdAt),
    serverName: serviceOf(order.service)!.name,
    carNum: car?.car_num ?? '',
    carPro: car?.car_pro ?? '',
    carColor: order.colour,
    carType: isLarge(order.car) ? 'SUV/七座车' : '轿车',
    addr: order.addr,
    bookTime: order.bookTime,
    price: order.price,
    couponDec: order.couponDiscount,
    leveljian: order.memberDiscount,
    money: order.money,
  };
}
/**
 * Stamps the matching time along with the status: WASHING fills washingTime, and FINISH fills both
 * finishTime and endTime. A status without an entry in steps changes only status.
 */
function setStatus(order: Order, status: WashOrderStatus) {
  order.status = status;
  const time = steps.find(([step]) => step === status)?.[1];
  if (time) order[time] = getTimeText();
  if (status === 'FINISH') order.endTime = getTimeText();
}

/**
 * A status without an entry here leaves the washer nothing to decide. The move from FINISH to
 * CLOSED comes from the user's rating in addComment.
 */
const nextSteps: Partial<Record<WashOrderStatus, [label: string, WashOrderStatus]>> = {
  WAIT: ['接单', 'RECEIVE'],
  RECEIVE: ['开始洗车', 'WASHING'],
  WASHING: ['完成并上传照片', 'FINISH'],
};
registerPendingDecisions('上门洗车', () =>
  orders
    .filter(({ isPaid, status, isDeleted }) => isPaid && !isDeleted && nextSteps[status])
    .map(order => {
      // The filter has already dropped statuses without a next step, so the lookup can't fail. The
      // target status is fixed when the list is built, not when the button is pressed.
      const [label, status] = nextSteps[order.status]!;
      return {
        id: order.number,
        title: serviceOf(order.service)!.name,
        details: [order.addr, order.bookTime],
        buttons: [
          { label, act: () => setStatus(order, status) },
          {
            label: '终止订单',
            ask: '原因',
            act(reason) {
              update(order, { status: 'AQX', reason });
              refund(order.number);
            },
          },
        ],
      };
    }),
);

const HOURS = Array.from({ length: 12 }, (_, i) => i + 9);
/**
 * Positions in the result of order_time, where 0 is today: the fourth day has no free hour and the
 * fifth has no hours at all.
 */
const FULL_DAY_INDEX = 3,
  CLOSED_DAY_INDEX = 4;
const payWayNames = { BAGEPAY: '钱包', ALIPAY: '支付宝', WXPAY: '微信支付' } as Record<string, string>;
const PAGE_SIZE = 6;
const refuseUnknownOrder = () => refuse('订单不存在');

export const washHandlers = {
  'Service/service_list': ({ city_code }) => {
    if (!isServed(city_code)) return { banner: [], list: [] };
    return {
      banner: ['上门洗车.png', '不出门也能洗车.png'],
      list: services.map(one => ({
        ws_id: one.id,
        price_id: one.priceId,
        img: `${one.name}.png`,
        ws_name: one.name,
        c_user_price: formatYuan(one.carPrice),
        ws_intro: one.intro,
      })),
    };
  },
  'Service/service_detail': ({ ws_id, price_id }) => {
    const one = serviceOf(ws_id);
    // Both ids must belong together: ws_id 2 passes with price_id 12 and is refused with 11.
    if (!one || one.priceId !== Number(price_id)) return refuse('没有这项服务');
    return {
      banner: ['今日推荐.png'],
      img: `${one.name}.png`,
      ws_name: one.name,
      car_price: formatYuan(one.carPrice),
      suv_price: formatYuan(one.suvPrice),
      ws_detail: `<ul>${one.includes.map(line => `<li>${line}</li>`).join('')}</ul>`,
      present_detail: one.present,
      c_user_price: formatYuan(one.carPrice),
      s_user_price: formatYuan(one.suvPrice),
      c_member_price: formatYuan(one.carPrice - MEMBER_DISCOUNT_YUAN),
      s_member_price: formatYuan(one.suvPrice - MEMBER_DISCOUNT_YUAN),
    };
  },
  'Service/colorList': () => ({
    color: ['选择车辆颜色', '白色', '黑色', '银色', '灰色', '红色', '蓝色', '绿色', '其他'],
  }),
  'Service/money_detail': ({ ws_id, carGuid, couponGuid }, { user }) => {
    const service = serviceOf(ws_id);
    return service ? costOf(user, service, carGuid, couponGuid).cost : refuse('没有这项服务');
  },
  'Service/save_order': ({ carGuid, ws_id, bookTime, addr, color, couponGuid, myLat, myLng }, { user }) => {
    const service = serviceOf(ws_id);
    const car = vehicles.find(({ car_guid, user: owner }) => car_guid === carGuid && owner === user?.guid);
    if (!user || !service || !car) return refuse('预约信息有误');
    if (!isServedAt(myLat, myLng)) return refuse('当前区域尚未开通服务');
    // Pads a one-digit hour, so 9:00 becomes 09:00 and the text can be parsed reliably. An invalid
    // date compares as false and would slip past this test.
    if (new Date(bookTime.replace(/ (\d):/, ' 0$1:')).getTime() < Date.now()) return refuse('预约时间已过，请重新选择');
    if (
      orders.some(
        order =>
          order.car === carGuid &&
          order.bookTime === bookTime &&
          order.isPaid &&
          !['UQX', 'AQX'].includes(order.status),
      )
    )
      return refuse('该时间已经预约过了');
    // Has to run before the old order is removed, because costOf finds a coupon in use through the
    // numbers of the unpaid orders.
    const {
      cost: { yuanjia, quanjian, leveljian, pay },
      usedCoupon,
    } = costOf(user, service, carGuid, couponGuid);
    // Cancels the unpaid order that holds this coupon.
    const old = orders.find(order => order.number === usedCoupon?.order);
    if (old) {
      cancelBill(old.number);
      orders.splice(orders.indexOf(old), 1);
    }
    const number = `XC${Date.now()}${orders.length}`;
    // New orders go to the front, so the first page of OrderList begins with the latest one.
    orders.unshift({
      number,
      user: user.guid,
      service: service.id,
      car: carGuid,
      colour: color,
      addr,
      bookTime,
      createdAt: Date.now(),
      isPaid: false,
      status: 'WAIT',
      price: yuanjia,
      couponDiscount: quanjian,
      memberDiscount: leveljian,
      money: pay,
      payWay: '',
    });
    if (usedCoupon) setCouponOfOrder(number, usedCoupon);
    return { orderNum: number };
  },
  'Service/is_support': ({ myLat, myLng }) => ({
    is_support: isServedAt(myLat, myLng) ? 'YES' : 'NO',
    addr_id: `${myLng},${myLat}`,
  }),
  'Service/isNotice': () => ({}),
  'Service/order_day': () =>
    ['今天', '明天', '后天'].concat(['', '']).map((name, i) => {
      // The argument counts days back, so a negative number gives a coming day.
      const date = getDateText(-i);
      return [name || `周${'日一二三四五六'[new Date(date).getDay()]}`, date];
    }),
  'Service/order_time': () =>
    Array.from({ length: 5 }, (_, day) => {
      if (day === CLOSED_DAY_INDEX) return [];
      // OUT is tested first: at 10:30 the hours 9 and 10 of today are OUT, although 10 would
      // otherwise be NO as a multiple of 5.
      return HOURS.map((hour): WashSlot => ({
        time: `${hour}点`,
        status:
          day === 0 && hour <= new Date().getHours() ? 'OUT' : day === FULL_DAY_INDEX || hour % 5 === 0 ? 'NO' : 'YES',
      }));
    }),
  'Order/waitPayInfo': ({ orderNum }, { user }) => {
    const order = findOwnOrder(orderNum, user);
    return order
      ? { orderInfo: { ...toOrderFields(order), resTime: order.isPaid ? 0 : Math.max(0, secondsLeft(order)) } }
      : refuseUnknownOrder();
  },
  'Order/checkOrder': ({ orderNum, payType, money }, { user }) => {
    const order = findOwnOrder(orderNum, user);
    if (!order || !user) return refuseUnknownOrder();
    if (isExpired(order)) {
      cancelBill(orderNum);
      return refuse('支付时间过期,支付失效');
    }
    // Compared as text with the saved amount, so 33 doesn't match 33.00.
    if (money !== order.money) return refuse('订单金额有误');
    // The time limit only counts for starting a payment.
    return prepareBill(
      user,
      {
        number: orderNum,
        createdAt: order.createdAt,
        amount: order.money,
        name: '上门洗车',
        goodsCode: 'XICHE',
        onPaid() {
          // status stays WAIT; the change of isPaid is what brings the order into the pending
          // decisions.
          update(order, { isPaid: true, payWay: payWayNames[payType] ?? '', payTime: getTimeText() });
        },
      },
      payType,
    );
  },
  'Order/OrderList': ({ page }, { user }) => {
    const ownOrders = orders.filter(order => order.user === user?.guid && !order.isDeleted);
    const list = slicePage(ownOrders, page, PAGE_SIZE).map(order => {
      const { orderNum, serverName, bookTime, carNum } = toOrderFields(order);
      const { payTime, reciveTime, washingTime, finishTime, closedTime } = order;
      return {
        orderNum,
        ws_name: serverName,
        bookTime,
        carNum,
        isPay: order.isPaid ? ('YES' as const) : ('NO' as const),
        status: order.status,
        resTime: order.isPaid ? 0 : Math.max(0, secondsLeft(order)),
        payTime,
        reciveTime,
        washingTime,
        finishTime,
        closedTime,
      };
    });
    // totalPage counts the user's whole list, count just this page: 8 orders make 2 pages, with a
    // count of 6 on the first.
    return { totalPage: Math.ceil(ownOrders.length / PAGE_SIZE), order: { count: list.length, list } };
  },
  'Order/orderInfo': ({ orderNum }, { user }) => {
    const order = findOwnOrder(orderNum, user);
    if (!order) return refuseUnknownOrder();
    const { status, payWay, reason, endTime, payTime, reciveTime, washingTime, finishTime, closedTime } = order;
    return {
      orderInfo: {
        ...toOrderFields(order),
        status,
        id: reciveTime ? '王师傅' : '待分配',
        payType: payWay,
        endTime,
        stopCause: reason,
        before: photos,
        later: ['/picture/REPAIR/suv-green/洗后.png'],
        payTime,
        reciveTime,
        washingTime,
        finishTime,
        closedTime,
      },
    };
  },
  'Order/cancelOrder': ({ orderNum }, { user }) => {
    const order = findOwnOrder(orderNum, user);
    if (!order) return refuseUnknownOrder();
    if (!['WAIT', 'RECEIVE'].includes(order.status)) return refuse('洗车已经开始，不能取消');
    order.status = 'UQX';
    if (order.isPaid) refund(orderNum);
    else cancelBill(orderNum);
    return { msg: order.isPaid ? '订单已取消，费用已原路退回' : '订单已取消' };
  },
  'Order/delOrder': ({ orderNum }, { user }) => {
    const order = findOwnOrder(orderNum, user);
    if (!order) return refuseUnknownOrder();
    // The row stays in orders and is only marked; findOwnOrder, OrderList and the pending
    // decisions skip it.
    order.isDeleted = true;
    return { msg: '订单已删除' };
  },
  'Order/getServerInfo': ({ orderNum }, { user }) => {
    // No service has the id 0, so an order that isn't found ends in an empty object instead of a
    // refusal.
    const service = serviceOf(findOwnOrder(orderNum, user)?.service ?? 0);
    return service ? { server: { img: `${service.name}.png`, ws_name: service.name, ws_intro: service.intro } } : {};
  },
  'Order/addComment': ({ orderNum, sorce }, { user }) => {
    const order = findOwnOrder(orderNum, user);
    if (order?.status !== 'FINISH') return refuse('该订单不能评价');
    // Written as a negated range so that text that isn't a number is refused too: NaN fails both
    // comparisons.
    if (!(Number(sorce) >= 1 && Number(sorce) <= 5)) return refuse('请选择评分');
    setStatus(order, 'CLOSED');
    return { msg: '评价成功' };
  },
} satisfies Partial<Handlers<WashService>>;
