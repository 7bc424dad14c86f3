/** Car washes at the user's door (上门洗车). */
import Big from 'big.js';
import type { WashSlot } from '@/screens/car-care/wash/requests';
import type { WashService } from '@/widget/script/url';
import { findNearestCityName, getCityCode } from '../cities';
import { getDiscount, getUsableCoupons, setCouponOfOrder } from '../coupons';
import { type Handlers, refuse, slicePage } from '../handlers';
import { cancelBill, prepareBill, refund } from '../money';
import { formatTime, getDateText, getTimeText } from '../times';
import { vehicles } from '../vehicles';
import { update, type User } from '../world';
import { findOwnOrder, isExpired, type Order, orders, countSecondsLeft, setStatus } from './orders';
import { formatYuan, MEMBER_DISCOUNT_YUAN, type Service, findService, services } from './services';

/** First digits of the codes of cities with car wash, and of their districts. */
const SERVED_CITIES = ['5101', '5001', '1101'];
/**
 * Codes of districts share their first four digits with the city, so 500103 is tested as 5001 and
 * passes.
 */
const isServed = (code: string) => SERVED_CITIES.includes(code.slice(0, 4));
/**
 * The position is first turned into the nearest known city and then into that city's code, so no
 * distance is checked here.
 */
const isServedAt = (lat: string, lng: string) => isServed(getCityCode(findNearestCityName(Number(lat), Number(lng))));

/**
 * Tells the size by the picture's path, where suv or mpv in lower case means large. Both the price
 * in costOf and the car type in toOrderFields depend on it.
 */
const isLarge = (carGuid?: string) =>
  /suv|mpv/.test(vehicles.find(({ car_guid }) => car_guid === carGuid)?.picture ?? '');
/**
 * Works out the price for quoting and for saving, so money_detail and save_order can't differ in
 * their rules. Service 2 for a small car at level 5 costs 79 minus 6, which is 73; a coupon of 20
 * leaves 53.00. Below level 5, or without a user, the member discount is 0.
 */
function costOf(user: User | undefined, service: Service, carGuid: string, coupon?: string) {
  const price = new Big(isLarge(carGuid) ? service.suvPrice : service.carPrice);
  const memberDiscount = new Big((user?.level ?? 0) >= 5 ? MEMBER_DISCOUNT_YUAN : 0);
  // Passing the numbers of unpaid orders keeps a coupon selectable while such an order holds it.
  // The order it is tied to is then replaced in save_order.
  const usedCoupon = getUsableCoupons(
    user,
    'WASH',
    ...orders.filter(({ isPaid }) => !isPaid).map(({ number }) => number),
  ).find(({ guid }) => guid === coupon);
  // The coupon can't take off more than what remains after the member discount. With 73 left, a
  // coupon of 100 is booked as 73, and quanjian shows that lower amount.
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
const photos = ['左前', '右前', '右后', '左后'].map(corner => `/picture/REPAIR/suv-green/${corner}.png`);

/**
 * Expects an order whose service id is still in services, as the name is read without a check. A
 * vehicle that is gone is tolerated, and the amounts are those saved with the order.
 */
function toOrderFields(order: Order) {
  const car = vehicles.find(({ car_guid }) => car_guid === order.car);
  return {
    orderNum: order.number,
    orderTime: formatTime(order.createdAt),
    serverName: findService(order.service)!.name,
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
 * The hours 9 to 20, each of which becomes one slot in order_time.
 */
const HOURS = Array.from({ length: 12 }, (_, i) => i + 9);
const FULL_DAY_INDEX = 3;
const CLOSED_DAY_INDEX = 4;
const payWayNames = { BAGEPAY: '钱包', ALIPAY: '支付宝', WXPAY: '微信支付' } as Record<string, string>;
const PAGE_SIZE = 6;
const refuseUnknownOrder = () => refuse('订单不存在');

/**
 * An unpaid order doesn't hold its time slot, and neither does one that was cancelled by the user
 * (UQX) or stopped by the washer (AQX).
 */
const isBooked = ({ isPaid, status }: Order) => isPaid && !['UQX', 'AQX'].includes(status);

/**
 * The handlers find orders through findOwnOrder, which hides deleted rows and those of other
 * users. An order passes through save_order, checkOrder and onPaid before the washer can act on
 * it, and addComment closes it at the end.
 */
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
    const one = findService(ws_id);
    // Compares the price id as a number, since it may arrive as text. An existing service with the
    // price id of another one is refused like an unknown service.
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
    const service = findService(ws_id);
    return service ? costOf(user, service, carGuid, couponGuid).cost : refuse('没有这项服务');
  },
  'Service/save_order': ({ carGuid, ws_id, bookTime, addr, color, couponGuid, myLat, myLng }, { user }) => {
    const service = findService(ws_id);
    // The owner is part of the search, so the guid of somebody else's car counts as no car.
    const car = vehicles.find(({ car_guid, user: owner }) => car_guid === carGuid && owner === user?.guid);
    if (!user || !service || !car) return refuse('预约信息有误');
    if (!isServedAt(myLat, myLng)) return refuse('当前区域尚未开通服务');
    // The replacement turns a time such as 9:00:00 into 09:00:00, a form that Date parses
    // dependably; 15:00:00 stays as it is. Without it, an invalid date could pass, because a
    // comparison with NaN is false.
    if (new Date(bookTime.replace(/ (\d):/, ' 0$1:')).getTime() < Date.now()) return refuse('预约时间已过，请重新选择');
    if (orders.some(order => order.car === carGuid && order.bookTime === bookTime && isBooked(order)))
      return refuse('该时间已经预约过了');
    // The price comes before the removal below: once the old order has left orders, its number is
    // no longer passed to getUsableCoupons.
    const {
      cost: { yuanjia, quanjian, leveljian, pay },
      usedCoupon,
    } = costOf(user, service, carGuid, couponGuid);
    // Cancels the unpaid order that holds this coupon.
    const old = orders.find(order => order.number === usedCoupon?.order);
    // Without a coupon, or with one that no order holds, old is undefined and nothing is removed.
    // Otherwise both the bill and the row go, so that one coupon doesn't pay for two orders.
    if (old) {
      cancelBill(old.number);
      orders.splice(orders.indexOf(old), 1);
    }
    const number = `XC${Date.now()}${orders.length}`;
    // Placed at the front to keep the newest order first in OrderList. The amounts from costOf are
    // stored as text and are what checkOrder later compares with.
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
    // Comes last because the coupon is tied to the number of the new order, replacing its tie to
    // the one just removed.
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
      const date = getDateText(-i);
      // getDay gives 0 for Sunday, so the characters have to begin with 日.
      return [name || `周${'日一二三四五六'[new Date(date).getDay()]}`, date];
    }),
  'Service/order_time': () =>
    Array.from({ length: 5 }, (_, day) => {
      if (day === CLOSED_DAY_INDEX) return [];
      // The tests run from strongest to weakest: hours of today up to the current one are OUT,
      // then the full day and the hours 10, 15 and 20 are NO, and the rest are YES.
      return HOURS.map((hour): WashSlot => ({
        time: `${hour}点`,
        status:
          day === 0 && hour <= new Date().getHours() ? 'OUT' : day === FULL_DAY_INDEX || hour % 5 === 0 ? 'NO' : 'YES',
      }));
    }),
  'Order/waitPayInfo': ({ orderNum }, { user }) => {
    const order = findOwnOrder(orderNum, user);
    return order
      ? { orderInfo: { ...toOrderFields(order), resTime: order.isPaid ? 0 : Math.max(0, countSecondsLeft(order)) } }
      : refuseUnknownOrder();
  },
  'Order/checkOrder': ({ orderNum, payType, money }, { user }) => {
    const order = findOwnOrder(orderNum, user);
    if (!order || !user) return refuseUnknownOrder();
    // Expiry is noticed here, when the user tries to pay; this is the point where the bill of a
    // late order gets cancelled.
    if (isExpired(order)) {
      cancelBill(orderNum);
      return refuse('支付时间过期,支付失效');
    }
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
          // Runs on the row found above, possibly after the time limit. payTime is set by hand
          // because the status remains WAIT and setStatus isn't involved.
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
        resTime: order.isPaid ? 0 : Math.max(0, countSecondsLeft(order)),
        payTime,
        reciveTime,
        washingTime,
        finishTime,
        closedTime,
      };
    });
    // Pages are counted over the user's orders before slicing: 7 orders give 2 pages, none gives
    // 0.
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
    // Set directly, as UQX has no time field to fill. A paid order needs its money returned, while
    // an unpaid one only has an open bill to cancel.
    order.status = 'UQX';
    if (order.isPaid) refund(orderNum);
    else cancelBill(orderNum);
    return { msg: order.isPaid ? '订单已取消，费用已原路退回' : '订单已取消' };
  },
  'Order/delOrder': ({ orderNum }, { user }) => {
    const order = findOwnOrder(orderNum, user);
    if (!order) return refuseUnknownOrder();
    order.isDeleted = true;
    return { msg: '订单已删除' };
  },
  'Order/getServerInfo': ({ orderNum }, { user }) => {
    // A missing order falls back to id 0, which matches no service, and the answer is then an
    // empty object.
    const service = findService(findOwnOrder(orderNum, user)?.service ?? 0);
    return service ? { server: { img: `${service.name}.png`, ws_name: service.name, ws_intro: service.intro } } : {};
  },
  'Order/addComment': ({ orderNum, sorce }, { user }) => {
    const order = findOwnOrder(orderNum, user);
    // A missing order is refused here as well, since undefined isn't FINISH. After a rating the
    // status is CLOSED, so a second one is refused.
    if (order?.status !== 'FINISH') return refuse('该订单不能评价');
    // The negation catches NaN, which a plain test for below 1 or above 5 would let through.
    if (!(Number(sorce) >= 1 && Number(sorce) <= 5)) return refuse('请选择评分');
    setStatus(order, 'CLOSED');
    return { msg: '评价成功' };
  },
} satisfies Partial<Handlers<WashService>>;
