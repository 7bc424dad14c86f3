/** Car painting (车漆): prices by panel, orders and refunds. */
import Big from 'big.js';
import type { PaintGrade, PaintOrderRecord, PaintOrderState, PaintPrice } from '@/screens/car-care/paint/requests';
import type { PayWay } from '@/widget/script/pay';
import type { UserService } from '@/widget/script/url';
import { setCouponOfOrder, getUsableCoupons, getDiscount } from './coupons';
import { registerPendingDecisions } from './decisions';
import { type Handlers, refuse, slicePage } from './handlers';
import { findBill, cancelBill, prepareBill, addExampleBill, payFromWallet, refund } from './money';
import { consumePayPasswordCheck } from './payment';
import { getTimeText } from './times';
import { getPlate, getVehicles } from './vehicles';
import { demoGuids, createResettableRows, update, type User } from './world';

/** Sizes in standard panels (标准面), where not 1. */
const panelSizes: Record<string, number> = {
  前车盖: 1.2,
  车顶: 1.3,
  左裙边: 0.5,
  右裙边: 0.5,
  左后视镜: 0.3,
  右后视镜: 0.3,
  左A柱: 0.5,
  右A柱: 0.5,
  左C柱: 0.5,
  右C柱: 0.5,
  整车喷漆: 13,
  整车改色: 18,
};
const pricePerPanel: Record<PaintGrade, number> = { NORMAL: 399, HIGH: 499 };
const ONE_PANEL_DISCOUNT_YUAN = 100;

function priceOf(postions: string, grade: PaintGrade): PaintPrice {
  const face = postions
    .split(',')
    .reduce((sum, panel) => sum.plus(panelSizes[panel] ?? 1), new Big(0))
    .toNumber();
  const full = new Big(face).times(pricePerPanel[grade]);
  const discount =
    face < 1
      ? new Big(0)
      : face < 2
        ? new Big(ONE_PANEL_DISCOUNT_YUAN)
        : full.times(face < 3 ? 0.1 : face < 4 ? 0.2 : 0.25).round(2);
  return { face, or_price: full.toFixed(2), youhui: discount.toFixed(2), pay_price: full.minus(discount).toFixed(2) };
}

/** Cars that need the better paint. */
const highGradeOnly = ['car-2', 'car-7'];
const vehiclesWithoutPrice = ['car-3'];

type Order = Omit<PaintOrderRecord, 'car_num'>;
const states: PaintOrderState[] = ['NO', 'YES', 'USED', 'CANCEL', 'TUIED'];
const jobs = ['前保险杠', '左前车门,左后车门', '前车盖,前保险杠,右前翼子板', '整车喷漆', '右后视镜'];
const ORDER_COUNT = 14;
const orderTitle = ({ price_leave, postions }: Pick<Order, 'price_leave' | 'postions'>) =>
  `${price_leave === 'NORMAL' ? '标准漆' : '高端漆'}:${postions}`;
const amountDue = ({ pay_price, free }: Pick<Order, 'pay_price' | 'free'>) => {
  const remaining = new Big(pay_price).minus(free || 0);
  return remaining.lt(0) ? new Big(0) : remaining;
};

/** Orders in every state, some with a coupon. */
export const paintOrders = createResettableRows<Order>(() =>
  Array.from({ length: ORDER_COUNT }, (_, i) => {
    const price_leave: PaintGrade = i % 3 === 2 ? 'HIGH' : 'NORMAL';
    const postions = jobs[i % jobs.length]!;
    const is_pay = states[i % states.length]!;
    const hasCoupon = i % 4 === 1;
    const order: Order = {
      order_num: `PQ2026${8800 - i}`,
      user_guid: demoGuids.owner,
      car_guid: 'car-1',
      postions,
      price_leave,
      ...priceOf(postions, price_leave),
      free: hasCoupon ? '50' : '0',
      coupon_guid: hasCoupon ? `paint-coupon-${i}` : '',
      coupon_name: hasCoupon ? '喷漆抵扣券' : '',
      is_pay,
      pay_type: is_pay === 'NO' ? '' : (['BAGEPAY', 'ALIPAY', 'WXPAY'] as const)[i % 3]!,
      name: '林知夏',
      tel: '13800000001',
      addr: '四川省成都市武侯区天府三街218号2栋1603',
      c_time: getTimeText(i * 9),
      code: is_pay === 'NO' || is_pay === 'CANCEL' ? '' : `CQ${20268800 - i}`,
    };
    if (is_pay === 'YES' || is_pay === 'USED')
      addExampleBill(
        order.user_guid,
        order.order_num,
        { amount: amountDue(order), name: orderTitle(order), goodsCode: 'CQ' },
        order.pay_type,
        i * 9,
      );
    return order;
  }),
);

const ownOrders = (user?: User) => paintOrders.filter(order => order.user_guid === user?.guid);
const findOwnOrder = (number: string, user?: User) => ownOrders(user).find(({ order_num }) => order_num === number);
const refuseUnknownOrder = () => refuse('订单不存在');

let lastCode = 20270000;
const prepareOrderBill = (user: User, order: Order, way: string) =>
  prepareBill(
    user,
    {
      number: order.order_num,
      amount: amountDue(order),
      name: orderTitle(order),
      goodsCode: 'CQ',
      onPaid: () => {
        update(order, {
          is_pay: 'YES',
          pay_type: findBill(order.order_num)!.payWay as PayWay,
          code: `CQ${++lastCode}`,
        });
      },
    },
    way,
  );

registerPendingDecisions('喷漆核销', () =>
  paintOrders
    .filter(({ is_pay }) => is_pay === 'YES')
    .map(order => ({
      id: order.order_num,
      title: orderTitle(order),
      user: order.user_guid,
      details: [getPlate(order.car_guid), order.code],
      buttons: [
        {
          label: '扫码核销',
          act() {
            order.is_pay = 'USED';
          },
        },
      ],
    })),
);

const PAGE_SIZE = 5;
export const paintHandlers = {
  'Paint/getCar': (_, { user }) => {
    const car = getVehicles(user?.guid)[0];
    if (!car) return refuse('暂无车辆信息');
    return {
      pro_logo: `/picture/${car.pro_logo}`,
      car_pro: car.car_pro,
      car_pro_sub: car.car_pro_sub,
      car_guid: car.car_guid,
    };
  },
  'Paint/is_select_normal': ({ car_guid }) =>
    vehiclesWithoutPrice.includes(car_guid)
      ? refuse('暂无当前车型价格区间')
      : { is_select_normal: highGradeOnly.includes(car_guid) ? 'NO' : 'YES' },
  'Paint/calcula': ({ postions }) =>
    postions ? { normal: priceOf(postions, 'NORMAL'), high: priceOf(postions, 'HIGH') } : refuse('请选择车漆部位'),
  'paint/get_coupon': (_, { user }) => ({
    list: getUsableCoupons(user, 'CQ').map(coupon => ({
      coupon_guid: coupon.guid,
      coupon_name: coupon.coupon_name,
      free: getDiscount(coupon).toString(),
      valid_time: coupon.valid_time,
    })),
  }),
  'paint/create_order': ({ name, tel, addr, car_guid, postions, price_leave, pay_type, coupon_guid }, { user }) => {
    if (!user) return refuse('请先登录');
    if (!getVehicles(user.guid).some(car => car.car_guid === car_guid)) return refuse('没有找到这辆车');
    if (!postions || !name || !tel || !addr) return refuse('订单信息不完整');
    if (price_leave !== 'HIGH' && highGradeOnly.includes(car_guid)) return refuse('该车型只能选择高端漆');
    const coupon = getUsableCoupons(user, 'CQ').find(({ guid }) => guid === coupon_guid);
    if (coupon_guid && !coupon) return refuse('优惠券已失效');
    const grade: PaintGrade = price_leave === 'HIGH' ? 'HIGH' : 'NORMAL';
    const order: Order = {
      order_num: `PQ${Date.now()}${paintOrders.length}`,
      user_guid: user.guid,
      car_guid,
      postions,
      price_leave: grade,
      ...priceOf(postions, grade),
      free: getDiscount(coupon).toString(),
      coupon_guid: coupon?.guid ?? '',
      coupon_name: coupon?.coupon_name ?? '',
      is_pay: 'NO',
      pay_type: '',
      name,
      tel,
      addr,
      c_time: getTimeText(),
      code: '',
    };
    const reply = prepareOrderBill(user, order, pay_type);
    if (!('orderNum' in reply)) return reply;
    paintOrders.unshift(order);
    setCouponOfOrder(order.order_num, coupon);
    return reply;
  },
  'paint/order_info': ({ order_num, pay_type }, { user }) => {
    const order = findOwnOrder(order_num, user);
    if (!user || !order) return refuseUnknownOrder();
    const info: PaintOrderRecord = { ...order, car_num: getPlate(order.car_guid) };
    if (!pay_type || order.is_pay !== 'NO') return { info };
    const reply = prepareOrderBill(user, order, pay_type);
    return 'orderNum' in reply ? { info, order_info: reply.order_info, payMoney: reply.payMoney } : reply;
  },
  'paint/zova_pay': ({ order_num }, { user }) => {
    const order = findOwnOrder(order_num, user);
    if (!user || !order) return refuseUnknownOrder();
    if (!consumePayPasswordCheck(user)) return refuse('请先验证支付密码');
    const reason = payFromWallet(user, order_num);
    return reason ? refuse(reason) : {};
  },
  'paint/all_order': ({ page, status }, { user }) => {
    const list = slicePage(
      ownOrders(user).filter(({ is_pay }) => !status || is_pay === status),
      page,
      PAGE_SIZE,
    ).map(({ order_num, is_pay, price_leave, postions, pay_price }) => ({
      order_num,
      is_pay,
      price_leave,
      postions,
      pay_price,
    }));
    return { list, count: list.length };
  },
  'paint/cancel': ({ order_num }, { user }) => {
    const order = findOwnOrder(order_num, user);
    if (!order) return refuseUnknownOrder();
    if (order.is_pay !== 'NO') return refuse('该订单不能取消');
    cancelBill(order_num);
    order.is_pay = 'CANCEL';
    return { msg: '订单已取消' };
  },
  'paint/tui': ({ order_num }, { user }) => {
    const order = findOwnOrder(order_num, user);
    if (!order) return refuseUnknownOrder();
    if (order.is_pay === 'USED') return refuse('订单已使用，不能退款');
    if (order.is_pay !== 'YES' || !refund(order_num)) return refuse('该订单不能退款');
    order.is_pay = 'TUIED';
    return { msg: '退款成功，费用已原路退回' };
  },
} satisfies Partial<Handlers<UserService>>;
