/*
 * Runs a bargain from its opening through its falling price to a paid mall order. All three
 * handlers find the user's open bargain through `bargainOf`, and they share its row: looking at it
 * lowers the price, and ordering checks the sent amount against that price. The order itself is
 * written only in `onPaid`, which also closes the bargain, so an unpaid bill leaves it open.
 */
import Big from 'big.js';
import type { UserService } from '@/widget/script/url';
import { type Handlers, refuse } from './handlers';
import { findGoods, getPictureUrl } from './mall/catalogue';
import { createParcel, type OrderLine, orders } from './mall/orders';
import { prepareBill } from './money';
import { giveRewardIfDue } from './rewards';
import { getTimeText } from './times';
import { demoGuids, createResettableRows, type User } from './world';

/** A bargain (砍价), open until the user buys with it. */
interface Bargain {
  guid: string;
  user: string;
  price: number;
  /**
   * Set once the order is paid. The row stays in the table, but `bargainOf` no longer finds it, so
   * the user can open a new one.
   */
  isUsed?: true;
}
const FULL_PRICE_YUAN = 399;
const LOWEST_PRICE_YUAN = 199;
const CUT_YUAN = 15;
const bargains = createResettableRows<Bargain>(() =>
  [demoGuids.owner, demoGuids.merchant, demoGuids.partner].map((user, i) => ({
    guid: `kan-${i + 1}`,
    user,
    price: 299,
  })),
);
/**
 * A missing user has an undefined guid, which matches no row.
 */
const bargainOf = (user?: User) => bargains.find(one => one.user === user?.guid && !one.isUsed);

/** The goods of the bargain; the demo partner's are imported. */
function productFor(user: string) {
  // Decides the goods, the version and whether identity details are required, so looking and
  // ordering must both go through here to agree.
  const isImported = user === demoGuids.partner;
  return {
    isImported,
    product: findGoods(isImported ? 'goods-import-fresh' : 'goods-cam')!,
    version: isImported ? '礼盒装' : '前录 32G',
  };
}
/**
 * Counted in hundredths of a yuan: 3000 takes at most 30.00 yuan off.
 */
const MAX_RED_PACKETS = 3000;
const MEMBER_OFF = '0.00';

export const bargainHandlers = {
  'Shop/createKan': (_, { user }) => {
    if (!user) return refuse('请先登录');
    let bargain = bargainOf(user);
    // An open bargain is used again with the price it has reached, so a user has one at a time.
    // With three rows in the table the next guid is `kan-4`.
    if (!bargain)
      bargains.push((bargain = { guid: `kan-${bargains.length + 1}`, user: user.guid, price: FULL_PRICE_YUAN }));
    giveRewardIfDue(user, '发起好友砍价');
    return { kan_guid: bargain.guid, fq_guid: user.guid };
  },
  // Each look at the price lowers it, as if friends had helped.
  'Shop/checkOrdercp': (_, { user }) => {
    const bargain = bargainOf(user);
    if (!bargain) return refuse('您还没有发起砍价，先分享给好友吧');
    // Stops at the lowest price: 399 becomes 384, while 209 would become 194 and is held at 199.
    bargain.price = Math.max(LOWEST_PRICE_YUAN, bargain.price - CUT_YUAN);
    const { isImported, product, version } = productFor(bargain.user);
    return {
      pro_info: {
        list: [
          {
            specs_path: getPictureUrl(product),
            pro_name: product.name,
            specs_name: version,
            specs_price: FULL_PRICE_YUAN.toFixed(2),
            num: 1,
          },
        ],
      },
      buy: { is_buy: 'YES' },
      data: {
        pay_price: bargain.price.toFixed(2),
        total_price: FULL_PRICE_YUAN.toFixed(2),
        post_price: '0',
        vip_dec: MEMBER_OFF,
        may_myin: MAX_RED_PACKETS,
        is_trial: isImported ? 'YES' : 'NO',
      },
    };
  },
  'Shop/createOrdercp': (fields, { user }) => {
    const bargain = bargainOf(user);
    // Covers a bargain that was never opened as well as one already bought with.
    if (!user || !bargain) return refuse('砍价已结束');
    if (!fields.addr || !fields.tel) return refuse('请添加收货地址');
    const { isImported, product, version } = productFor(bargain.user);
    if (isImported && !(fields.name && fields.idcard)) return refuse('进口商品需要填写真实身份信息');
    // Missing or non-numeric red packets count as 0; 500 becomes 5 yuan.
    const red = new Big(Number(fields.orderMyin) || 0).div(100);
    const amount = new Big(bargain.price).minus(red);
    // The amount is worked out here and must equal what the page showed. At a price of 284 with
    // 500 red packets `payPrice` must be 279. If another look has lowered the price since, the
    // order is refused.
    if (red.times(100).gt(MAX_RED_PACKETS) || !amount.eq(fields.payPrice)) return refuse('价格有变化，请重新进入页面');
    // `onPaid` is hoisted, so it can be passed before its declaration. It reads `order`, however,
    // and may therefore run only after `prepareBill` has returned.
    const order = prepareBill(user, { amount, red, name: product.name, goodsCode: 'SHOP', onPaid }, fields.paymentType);
    // A result without an order number is a refusal and goes back unchanged.
    if (!('orderNum' in order)) return order;
    /** Runs after the payment: adds a usual mall order. */
    function onPaid() {
      // Closing the bargain here, and not when the bill is made, lets the user try again after an
      // abandoned payment.
      bargain!.isUsed = true;
      product.stock--;
      product.sold++;
      const { orderNum: number, payMoney: payment } = order as { orderNum: string; payMoney: string };
      const line: OrderLine = {
        id: `${number}-00`,
        goods: product.guid,
        name: product.name,
        picture: getPictureUrl(product),
        version,
        price: bargain!.price.toFixed(2),
        fullPrice: FULL_PRICE_YUAN.toFixed(2),
        num: 1,
        state: 'NO',
      };
      orders.unshift({
        number,
        user: user!.guid,
        time: getTimeText(),
        paidAt: getTimeText(),
        payWay: fields.paymentType,
        delivery: { person: fields.person, tel: fields.tel, addr: fields.addr },
        postage: '0.00',
        red: red.toFixed(2),
        coupon: '0.00',
        payment,
        parcels: [createParcel(`${number}-0`, [line])],
      });
    }
    // Only the names change here, to those this path answers with.
    const { orderNum, payMoney, goodsName, orderTime, order_info, grow, bam } = order;
    return {
      data: {
        order_num: orderNum,
        pay_money: payMoney,
        goods_name: goodsName,
        order_time: orderTime,
        order_info,
        grow,
        bam,
      },
    };
  },
} satisfies Partial<Handlers<UserService>>;
