import Big from 'big.js';
import type { WashOrderStatus, WashSlot, WashTimes } from '@/screens/car-care/wash/requests';
import type { WashService } from '@/widget/script/url';
import { type Answers, refuse } from './answers';
import { cityAt, cityCode } from './cities';
import { reserveCoupon, usableCoupons, worthOf } from './coupons';
import { decidable } from './decisions';
import { cancelBill, charge, paidBefore, refund, textOf, timeText } from './money';
import { vehicles } from './vehicles';
import { accounts, table, type User } from './world';

interface Service { id: number; plan: number; name: string; intro: string; car: number; suv: number; includes: string[]; present: string }
const services: Service[] = [
  { id: 1, plan: 11, name: '外观标准洗车', intro: '车身、轮毂、玻璃清洁，约30分钟', car: 39, suv: 49, includes: ['车身泡沫清洗', '轮毂清洁', '玻璃清洁', '车身擦干'], present: '<p>轮胎上光</p>' },
  { id: 2, plan: 12, name: '内外精洗', intro: '外观标准洗车，加车内吸尘和内饰清洁', car: 79, suv: 99, includes: ['外观标准洗车全部项目', '车内吸尘', '仪表台与座椅清洁', '脚垫清洗'], present: '' },
  { id: 3, plan: 13, name: '打蜡护理', intro: '精洗后手工打蜡，漆面光亮三个月', car: 168, suv: 198, includes: ['内外精洗全部项目', '漆面去污', '手工打蜡'], present: '<p>车内香薰一支</p>' },
];
const MEMBER_OFF = 6;
const yuan = (amount: Big | number) => new Big(amount).toFixed(2);
/** The washers work in these cities; a district's code begins like that of its city. */
const SERVED = ['5101', '5001', '1101'];
const isServed = (code: string) => SERVED.includes(code.slice(0, 4));
const isServedAt = (lat: string, lng: string) => isServed(cityCode(cityAt(Number(lat), Number(lng))));

const isLarge = (car?: string) => /suv|mpv/.test(vehicles.find(({ car_guid }) => car_guid === car)?.picture ?? '');
function costOf(user: User | undefined, service: Service, car: string, coupon?: string) {
  const price = new Big(isLarge(car) ? service.suv : service.car);
  const member = new Big((user?.level ?? 0) >= 5 ? MEMBER_OFF : 0);
  const chosen = usableCoupons(user, 'WASH', ...orders.filter(({ paid }) => !paid).map(({ number }) => number)).find(({ guid }) => guid === coupon);
  const off = worthOf(chosen).gt(price.minus(member)) ? price.minus(member) : worthOf(chosen);
  return { cost: { yuanjia: yuan(price), quanjian: yuan(off), leveljian: yuan(member), pay: yuan(price.minus(member).minus(off)) }, chosen };
}

interface Order extends WashTimes {
  number: string; user: string; service: number; car: string; colour: string; addr: string; bookTime: string; made: number; paid: boolean; status: WashOrderStatus; deleted?: true;
  price: string; off: string; member: string; money: string; way: string; reason?: string; endTime?: string;
}
const MINUTE = 60_000, WAIT_MS = 15 * MINUTE;
const photos = ['左前', '右前', '右后', '左后'].map(corner => `/picture/photo/wash-${corner}.png`);
const steps: [WashOrderStatus, keyof WashTimes][] = [['WAIT', 'payTime'], ['RECEIVE', 'reciveTime'], ['WASHING', 'washingTime'], ['FINISH', 'finishTime'], ['CLOSED', 'closedTime']];
const timesUntil = (status: WashOrderStatus, daysAgo: number): WashTimes => {
  const reached = steps.findIndex(([step]) => step === status);
  return Object.fromEntries(steps.slice(0, reached < 0 ? 1 : reached + 1).map(([, time], i) => [time, timeText(daysAgo - i / 60)]));
};

/** One order in each state, and one that has two minutes left to pay. */
const orders = table<Order>(() => {
  const first = (status: WashOrderStatus, i: number, more: Partial<Order> = {}): Order => {
    const { id: service, suv } = services[i % services.length]!;
    return {
      number: `XC2026${8800 - i}`, user: accounts.owner, service, car: 'car-1', colour: '绿色', addr: '四川省成都市武侯区天府大道北段1700号地下二层B区036', bookTime: `${timeText(i - 1).slice(0, 10)} 15:00:00`,
      made: Date.now() - i * 86_400_000, paid: true, status, price: yuan(suv), off: '0.00', member: yuan(MEMBER_OFF), money: yuan(suv - MEMBER_OFF), way: '微信支付', ...timesUntil(status, i), ...more,
    };
  };
  const states: WashOrderStatus[] = ['WAIT', 'RECEIVE', 'WASHING', 'FINISH', 'CLOSED', 'UQX', 'AQX'];
  const list = states.map((status, i) => first(status, i + 1, {
    ...['FINISH', 'CLOSED'].includes(status) && { endTime: timeText(i) }, ...status === 'AQX' && { reason: '连续暴雨，无法施工，费用已原路退回' },
  }));
  for (const { number, user, money, status } of list) if (!['UQX', 'AQX'].includes(status)) paidBefore(user, number, { amount: money, name: '上门洗车', goods: 'XICHE' }, 'WXPAY', 3);
  return [first('WAIT', 0, { paid: false, made: Date.now() - WAIT_MS + 2 * MINUTE, payTime: undefined }), ...list];
});

const left = ({ made }: Order) => Math.ceil((made + WAIT_MS - Date.now()) / 1000);
const isOver = (order: Order) => !order.paid && left(order) <= 0;
/** Nobody sees or changes the order of somebody else. */
const find = (number: string, user?: User) => orders.find(order => order.number === number && order.user === user?.guid && !order.deleted);
const serviceOf = (id: number | string) => services.find(one => one.id === Number(id));

function told(order: Order) {
  const car = vehicles.find(({ car_guid }) => car_guid === order.car);
  return {
    orderNum: order.number, orderTime: textOf(order.made), serverName: serviceOf(order.service)!.name,
    carNum: car?.car_num ?? '', carPro: car?.car_pro ?? '', carColor: order.colour, carType: isLarge(order.car) ? 'SUV/七座车' : '轿车', addr: order.addr, bookTime: order.bookTime,
    price: order.price, couponDec: order.off, leveljian: order.member, money: order.money,
  };
}
function reach(order: Order, status: WashOrderStatus) {
  order.status = status;
  const time = steps.find(([step]) => step === status)?.[1];
  if (time) order[time] = timeText();
  if (status === 'FINISH') order.endTime = timeText();
}

const next: Partial<Record<WashOrderStatus, [label: string, WashOrderStatus]>> = { WAIT: ['接单', 'RECEIVE'], RECEIVE: ['开始洗车', 'WASHING'], WASHING: ['完成并上传照片', 'FINISH'] };
decidable('上门洗车', () => orders.filter(({ paid, status, deleted }) => paid && !deleted && next[status]).map(order => {
  const [label, status] = next[order.status]!;
  return {
    id: order.number, title: serviceOf(order.service)!.name, details: [order.addr, order.bookTime],
    buttons: [
      { label, act: () => reach(order, status) },
      {
        label: '终止订单', ask: '原因',
        act(reason) {
          Object.assign(order, { status: 'AQX', reason });
          refund(order.number);
        },
      },
    ],
  };
}));

const HOURS = Array.from({ length: 12 }, (_, i) => i + 9);
const FULL_DAY = 3, NO_DAY = 4;
const cash = { BAGEPAY: '钱包', ALIPAY: '支付宝', WXPAY: '微信支付' } as Record<string, string>;
const ROWS = 6;
const unknown = () => refuse('订单不存在');

export const washAnswers = {
  'Service/service_list': ({ city_code }) => isServed(city_code)
    ? { banner: ['上门洗车.png', '不出门也能洗车.png'], list: services.map(one => ({ ws_id: one.id, price_id: one.plan, img: `${one.name}.png`, ws_name: one.name, c_user_price: yuan(one.car), ws_intro: one.intro })) }
    : { banner: [], list: [] },
  'Service/service_detail': ({ ws_id, price_id }) => {
    const one = serviceOf(ws_id);
    if (!one || one.plan !== Number(price_id)) return refuse('没有这项服务');
    return {
      banner: ['今日推荐.png'], img: `${one.name}.png`, ws_name: one.name, car_price: yuan(one.car), suv_price: yuan(one.suv), ws_detail: `<ul>${one.includes.map(line => `<li>${line}</li>`).join('')}</ul>`, present_detail: one.present,
      c_user_price: yuan(one.car), s_user_price: yuan(one.suv), c_member_price: yuan(one.car - MEMBER_OFF), s_member_price: yuan(one.suv - MEMBER_OFF),
    };
  },
  'Service/colorList': () => ({ color: ['选择车辆颜色', '白色', '黑色', '银色', '灰色', '红色', '蓝色', '绿色', '其他'] }),
  'Service/money_detail': ({ ws_id, carGuid, couponGuid }, { user }) => {
    const service = serviceOf(ws_id);
    return service ? costOf(user, service, carGuid, couponGuid).cost : refuse('没有这项服务');
  },
  'Service/save_order': ({ carGuid, ws_id, bookTime, addr, color, couponGuid, myLat, myLng }, { user }) => {
    const service = serviceOf(ws_id);
    const car = vehicles.find(({ car_guid, user: owner }) => car_guid === carGuid && owner === user?.guid);
    if (!user || !service || !car) return refuse('预约信息有误');
    if (!isServedAt(myLat, myLng)) return refuse('当前区域尚未开通服务');
    if (new Date(bookTime.replace(/ (\d):/, ' 0$1:')).getTime() < Date.now()) return refuse('预约时间已过，请重新选择');
    if (orders.some(order => order.car === carGuid && order.bookTime === bookTime && order.paid && !['UQX', 'AQX'].includes(order.status))) return refuse('该时间已经预约过了');
    const { cost: { yuanjia, quanjian, leveljian, pay }, chosen } = costOf(user, service, carGuid, couponGuid);
    // An order that was never paid gives way to one that takes its coupon.
    const old = orders.find(order => order.number === chosen?.order);
    if (old) {
      cancelBill(old.number);
      orders.splice(orders.indexOf(old), 1);
    }
    const number = `XC${Date.now()}${orders.length}`;
    orders.unshift({ number, user: user.guid, service: service.id, car: carGuid, colour: color, addr, bookTime, made: Date.now(), paid: false, status: 'WAIT', price: yuanjia, off: quanjian, member: leveljian, money: pay, way: '' });
    if (chosen) reserveCoupon(number, chosen);
    return { orderNum: number };
  },
  'Service/is_support': ({ myLat, myLng }) => ({ is_support: isServedAt(myLat, myLng) ? 'YES' : 'NO', addr_id: `${myLng},${myLat}` }),
  'Service/isNotice': () => ({}),
  'Service/order_day': () => ['今天', '明天', '后天'].concat(['', '']).map((name, i) => {
    const date = timeText(-i).slice(0, 10);
    return [name || `周${'日一二三四五六'[new Date(date).getDay()]}`, date];
  }),
  'Service/order_time': () => Array.from({ length: 5 }, (_, day) => day === NO_DAY ? [] : HOURS.map((hour): WashSlot => ({
    time: `${hour}点`, status: day === 0 && hour <= new Date().getHours() ? 'OUT' : day === FULL_DAY || hour % 5 === 0 ? 'NO' : 'YES',
  }))),
  'Order/waitPayInfo': ({ orderNum }, { user }) => {
    const order = find(orderNum, user);
    return order ? { orderInfo: { ...told(order), resTime: order.paid ? 0 : Math.max(0, left(order)) } } : unknown();
  },
  'Order/checkOrder': ({ orderNum, payType, money }, { user }) => {
    const order = find(orderNum, user);
    if (!order || !user) return unknown();
    if (isOver(order)) {
      cancelBill(orderNum);
      return refuse('支付时间过期,支付失效');
    }
    if (money !== order.money) return refuse('订单金额有误');
    // A payment that began in time counts, also when it ends later.
    return charge(user, { number: orderNum, made: order.made, amount: order.money, name: '上门洗车', goods: 'XICHE', settle() { Object.assign(order, { paid: true, way: cash[payType] ?? '', payTime: timeText() }); } }, payType);
  },
  'Order/OrderList': ({ page }, { user }) => {
    const own = orders.filter(order => order.user === user?.guid && !order.deleted);
    const list = own.slice((Number(page) - 1) * ROWS, Number(page) * ROWS).map(order => {
      const { orderNum, serverName, bookTime, carNum } = told(order);
      const { payTime, reciveTime, washingTime, finishTime, closedTime } = order;
      return { orderNum, ws_name: serverName, bookTime, carNum, isPay: order.paid ? 'YES' as const : 'NO' as const, status: order.status, resTime: order.paid ? 0 : Math.max(0, left(order)), payTime, reciveTime, washingTime, finishTime, closedTime };
    });
    return { totalPage: Math.ceil(own.length / ROWS), order: { count: list.length, list } };
  },
  'Order/orderInfo': ({ orderNum }, { user }) => {
    const order = find(orderNum, user);
    if (!order) return unknown();
    const { status, way, reason, endTime, payTime, reciveTime, washingTime, finishTime, closedTime } = order;
    return { orderInfo: { ...told(order), status, id: reciveTime ? '王师傅' : '待分配', payType: way, endTime, stopCause: reason, before: photos, later: ['/picture/car/wash-done.png'], payTime, reciveTime, washingTime, finishTime, closedTime } };
  },
  'Order/cancelOrder': ({ orderNum }, { user }) => {
    const order = find(orderNum, user);
    if (!order) return unknown();
    if (!['WAIT', 'RECEIVE'].includes(order.status)) return refuse('洗车已经开始，不能取消');
    order.status = 'UQX';
    if (order.paid) refund(orderNum);
    else cancelBill(orderNum);
    return { msg: order.paid ? '订单已取消，费用已原路退回' : '订单已取消' };
  },
  'Order/delOrder': ({ orderNum }, { user }) => {
    const order = find(orderNum, user);
    if (!order) return unknown();
    order.deleted = true;
    return { msg: '订单已删除' };
  },
  'Order/getServerInfo': ({ orderNum }, { user }) => {
    const service = serviceOf(find(orderNum, user)?.service ?? 0);
    return service ? { server: { img: `${service.name}.png`, ws_name: service.name, ws_intro: service.intro } } : {};
  },
  'Order/addComment': ({ orderNum, sorce }, { user }) => {
    const order = find(orderNum, user);
    if (order?.status !== 'FINISH') return refuse('该订单不能评价');
    if (!(Number(sorce) >= 1 && Number(sorce) <= 5)) return refuse('请选择评分');
    reach(order, 'CLOSED');
    return { msg: '评价成功' };
  },
} satisfies Partial<Answers<WashService>>;
