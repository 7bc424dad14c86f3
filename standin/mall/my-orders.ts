/** The user's own orders of the mall, and their reviews. */
import Big from 'big.js';
import type { MallOrderItem, OrderFilter } from '@/screens/mall/orders/requests';
import type { UserService } from '@/widget/script/url';
import { type Handlers, refuse, slicePage } from '../handlers';
import { giveRewardIfDue } from '../rewards';
import { toRepairShop, findShop } from '../shops';
import { getTimeText } from '../times';
import { getVoucherRows } from '../vouchers';
import type { User } from '../world';
import { reviews } from './goods';
import {
  type LineState,
  getOrderLines,
  type MallOrder,
  type OrderLine,
  findOrderByLine,
  orders,
  type Parcel,
  getEarliestState,
  sumLines,
} from './orders';
import { findReturn, canReturn } from './returns';

/**
 * Without a user nothing matches, so the handlers below find no orders.
 */
const ownOrders = (user?: User) => orders.filter(one => one.user === user?.guid);
/**
 * `undefined` means no filtering, and an unknown filter has the same effect. `NO` covers both
 * states before shipping. Fully returned orders have the state `TUI`, which no filter names, so
 * they show up only in the unfiltered list.
 */
const statesByFilter: Record<OrderFilter, LineState[] | undefined> = {
  '': undefined,
  NO: ['NO', 'YES'],
  YES: ['SUCCESS'],
  END: ['END'],
  COUNT: ['COUNT'],
};
/**
 * Orders per page, not lines.
 */
const PAGE_SIZE = 8;

/**
 * Shared by the order list and the order details. `pay_price` is the price of one piece, not of
 * the whole line.
 */
const toGoodsFields = (parcel: Parcel, line: OrderLine) => ({
  pic_path: line.picture,
  pro_name: line.name,
  specs_name: line.version,
  pay_price: line.price,
  num: line.num,
  order_ctnum: parcel.number,
  item_guid: line.id,
});
/**
 * Takes order and parcel first and returns the function for `map`, since a line alone doesn't know
 * its courier or whether it can be returned.
 */
const createItemMapper =
  (order: MallOrder, parcel: Parcel) =>
  (line: OrderLine): MallOrderItem => ({
    ...toGoodsFields(parcel, line),
    status: line.state,
    is_refunds: canReturn(order, line) ? 'YES' : 'NO',
    is_apply: findReturn(line.id) ? 'YES' : 'NO',
    shipping_name: parcel.courier,
    shipping_code: parcel.trackingNumber,
  });
/**
 * Ways of payment not listed here are shown as stored, such as the text that an order for points
 * carries.
 */
const payWayNames: Record<string, string> = { ALIPAY: '支付宝', WXPAY: '微信支付', BAGEPAY: '钱包' };

export const myOrderHandlers = {
  'My/getOrderInfo': ({ type, page }, { user }) => {
    const wantedStates = statesByFilter[type as OrderFilter];
    // Unpaid orders are left out. The state comes from the line that is furthest behind: an order
    // with one shipped parcel and one still to be packed is found under `NO`, not under `YES`.
    const found = ownOrders(user)
      .filter(({ paidAt }) => paidAt)
      .map(order => ({ order, state: getEarliestState(getOrderLines(order)) }))
      .filter(({ state }) => !wantedStates || wantedStates.includes(state));
    // `count` covers all matching orders, while `list` holds one page. Courier and tracking number
    // are those of the first parcel, though the goods of all parcels are listed.
    return {
      order_info: {
        count: found.length,
        list: slicePage(found, page, PAGE_SIZE).map(({ order, state }) => ({
          order_num: order.number,
          status: state,
          shipping_name: order.parcels[0]!.courier,
          shipping_code: order.parcels[0]!.trackingNumber,
          pro_info: { list: order.parcels.flatMap(parcel => parcel.lines.map(line => toGoodsFields(parcel, line))) },
        })),
      },
    };
  },
  'My/getOrderDetailInfo': ({ orderNum }, { user }) => {
    // Another user's order number gets the same answer as one that doesn't exist.
    const order = ownOrders(user).find(({ number }) => number === orderNum);
    if (!order) return refuse('订单不存在');
    const lines = getOrderLines(order);
    // Sum at the prices for non-members; the discount is what lies between it and the user's
    // prices. Two pieces at 50.00, bought for 45.00 each, show 100.00 and a discount of 10.00.
    const full = sumLines(lines, 'fullPrice');
    return {
      data: {
        addr_info: {
          order_num: order.number,
          receiver_name: order.delivery.person,
          receiver_phone: order.delivery.tel,
          receiver_address: order.delivery.addr,
        },
        order_info: {
          order_time: order.time,
          pay_typeinfo: order.paidAt ? (payWayNames[order.payWay] ?? order.payWay) : '未支付',
          pro_price: full.toFixed(2),
          dis_price: full.minus(sumLines(lines)).toFixed(2),
          post_price: order.postage,
          order_myin: order.red,
          coupon_money: order.coupon,
          payment: order.payment,
          is_show: order.store ? 'YES' : 'NO',
          business_id: order.store ?? '',
          business_name: findShop(order.store)?.name ?? '',
        },
        pro_info: order.parcels.map(parcel => ({
          is_pay: order.paidAt ? 'YES' : 'NO',
          status: getEarliestState(parcel.lines),
          create_time: order.time,
          payment_time: order.paidAt,
          update_time: parcel.packedAt,
          consign_time: parcel.sentAt,
          end_time: parcel.receivedAt,
          item_info: parcel.lines.map(createItemMapper(order, parcel)),
        })),
      },
    };
  },
  'My/confirOrder': ({ ctnum }, { user }) => {
    // Receipt is confirmed for one parcel; other parcels of the order keep their state.
    const parcel = ownOrders(user)
      .flatMap(({ parcels }) => parcels)
      .find(({ number }) => number === ctnum);
    // Only shipped lines move on, so a returned line in the parcel stays returned. Confirming
    // twice is refused, because no line is in `SUCCESS` any more.
    const shippedLines = parcel?.lines.filter(({ state }) => state === 'SUCCESS') ?? [];
    if (!parcel || !shippedLines.length) return refuse('收货失败');
    parcel.receivedAt = getTimeText();
    for (const line of shippedLines) line.state = 'COUNT';
    return { msg: '收货成功' };
  },
  'My/wbInfo': ({ business_id }) => {
    const shop = findShop(business_id);
    if (!shop) return refuse('门店不存在');
    // No distance is worked out here, so `km` is left undefined.
    const record = toRepairShop({ ...shop, km: undefined });
    return { info: { ...record, parentcode: record.area, tel: shop.tel } };
  },
  'My/commentProInfo': ({ itemGuid }, { user }) => {
    // `getOrderLines` needs nothing but `parcels`, so the parcels of all the user's orders can be
    // searched as if they were one order.
    const line = getOrderLines({ parcels: ownOrders(user).flatMap(({ parcels }) => parcels) }).find(
      ({ id }) => id === itemGuid,
    );
    return line
      ? { pro_info: { pic_path: line.picture, pro_name: line.name, pay_price: line.price } }
      : refuse('订单不存在');
  },
  'My/commentPro': ({ itemGuid, sorce, content, userName, userHeader }, { user }) => {
    const order = findOrderByLine(itemGuid);
    // `findOrderByLine` looks through the orders of all users, so the owner is checked here. The
    // extra `order` covers the case where both order and user are missing and the two `undefined`
    // values would be equal.
    const line = order?.user === user?.guid && order && getOrderLines(order).find(({ id }) => id === itemGuid);
    if (!line) return refuse('订单不存在');
    // `COUNT` is the only state that allows a review.
    if (line.state !== 'COUNT') return refuse(line.state === 'TUI' ? '该商品已退货' : '该商品已评价');
    // Leaving `COUNT` makes a second review of the same line fail the check above.
    line.state = 'END';
    // Goes into the list that the product page reads, so it shows up there at once. Its place at
    // the end doesn't matter, since that page sorts by time. A missing score counts as 5.
    reviews.push({
      goods: line.goods,
      user_name: userName,
      user_header: `pic/${userHeader}`,
      sorce: new Big(sorce || 5).toNumber(),
      content,
      create_time: getTimeText(),
    });
    // The user exists here, as a line is only found if its order belongs to the user.
    giveRewardIfDue(user!, '评价商城订单');
    return { msg: '评价成功' };
  },
  'Yangc/getOrderList': (_, { user }) => ({ data: getVoucherRows(user) }),
} satisfies Partial<Handlers<UserService>>;
