import Big from 'big.js';
import type { UserService } from '@/widget/script/url';
import { type Answers, refuse } from './answers';
import { goodsOf, pictureOf } from './mall/catalogue';
import { newParcel, type OrderLine, orders } from './mall/orders';
import { charge, hasPaid, timeText } from './money';
import { reward } from './rewards';
import { accounts, table, type User } from './world';

/** A bargain lasts until something is bought with it. */
interface Bargain { guid: string; user: string; price: number; isOver?: true }
const FULL = 399, FLOOR = 199, CUT = 15;
const bargains = table<Bargain>(() => [accounts.owner, accounts.merchant, accounts.partner].map((user, i) => ({ guid: `kan-${i + 1}`, user, price: 299 })));
const bargainOf = (user?: User) => bargains.find(one => one.user === user?.guid && !one.isOver);

/** What is bargained for: imported goods for the partner. */
function productFor(user: string) {
  const isImported = user === accounts.partner;
  return { isImported, product: goodsOf(isImported ? 'goods-import-fresh' : 'goods-cam')!, version: isImported ? '礼盒装' : '前录 32G' };
}
const MOST_RED = 3000, MEMBER_OFF = '0.00';

export const bargainAnswers = {
  'Shop/createKan': (_, { user }) => {
    if (!user) return refuse('请先登录');
    let own = bargainOf(user);
    if (!own) bargains.push(own = { guid: `kan-${bargains.length + 1}`, user: user.guid, price: FULL });
    reward(user, '发起好友砍价');
    return { kan_guid: own.guid, fq_guid: user.guid };
  },
  // Whenever somebody looks at the price, friends have cut it a little more.
  'Shop/checkOrdercp': (_, { user }) => {
    const own = bargainOf(user);
    if (!own) return refuse('您还没有发起砍价，先分享给好友吧');
    own.price = Math.max(FLOOR, own.price - CUT);
    const { isImported, product, version } = productFor(own.user);
    return {
      pro_info: { list: [{ specs_path: pictureOf(product), pro_name: product.name, specs_name: version, specs_price: FULL.toFixed(2), num: 1 }] }, buy: { is_buy: 'YES' },
      data: { pay_price: own.price.toFixed(2), total_price: FULL.toFixed(2), post_price: '0', vip_dec: MEMBER_OFF, may_myin: MOST_RED, is_trial: isImported ? 'YES' : 'NO' },
    };
  },
  'Shop/createOrdercp': (sent, { user }) => {
    if (hasPaid(user, sent.orderNum)) return refuse('订单已支付');
    const own = bargainOf(user);
    if (!user || !own) return refuse('砍价已结束');
    if (!sent.addr || !sent.tel) return refuse('请添加收货地址');
    const { isImported, product, version } = productFor(own.user);
    if (isImported && !(sent.name && sent.idcard)) return refuse('进口商品需要填写真实身份信息');
    const red = new Big(Number(sent.orderMyin) || 0).div(100);
    const amount = new Big(own.price).minus(red);
    if (red.times(100).gt(MOST_RED) || !amount.eq(sent.payPrice)) return refuse('价格有变化，请重新进入页面');
    const order = charge(user, { amount, red, name: product.name, goods: 'SHOP', number: sent.orderNum, settle }, sent.paymentType);
    if (!('orderNum' in order)) return order;
    /** From now on it is an order of the mall like any other. */
    function settle() {
      own!.isOver = true;
      product.left--;
      product.sold++;
      const { orderNum: number, payMoney: payment } = order as { orderNum: string; payMoney: string };
      const line: OrderLine = { id: `${number}-00`, goods: product.guid, name: product.name, picture: pictureOf(product), version, price: own!.price.toFixed(2), fullPrice: FULL.toFixed(2), num: 1, state: 'NO' };
      orders.unshift({
        number, user: user!.guid, time: timeText(), paid: timeText(), way: sent.paymentType, to: { person: sent.person, tel: sent.tel, addr: sent.addr }, post: '0.00', red: red.toFixed(2), coupon: '0.00',
        payment, parcels: [newParcel(`${number}-0`, [line])],
      });
    }
    const { orderNum, payMoney, goodsName, orderTime, order_info, grow, bam } = order;
    return { data: { order_num: orderNum, pay_money: payMoney, goods_name: goodsName, order_time: orderTime, order_info, grow, bam } };
  },
} satisfies Partial<Answers<UserService>>;
