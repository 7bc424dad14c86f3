import Big from 'big.js';
import type { UserService } from '@/widget/script/url';
import { type Answers, refuse } from './answers';
import { charge } from './money';
import { accounts, table, type User } from './world';

/** A bargain lasts until something is bought with it. */
interface Bargain { guid: string; user: string; price: number; isOver?: true }
const FULL = 399, FLOOR = 199, CUT = 15;
const bargains = table<Bargain>(() => [accounts.owner, accounts.merchant, accounts.partner].map((user, i) => ({ guid: `kan-${i + 1}`, user, price: 299 })));
const bargainOf = (user?: User) => bargains.find(one => one.user === user?.guid && !one.isOver);

const ordinary = { specs_path: 'goods/机油.png', pro_name: '全合成机油 5W-30 保养套装', specs_name: '4L装', specs_price: '399.00', num: 1 };
const imported = { specs_path: 'goods/香薰.png', pro_name: '进口车载香薰礼盒', specs_name: '雪松，两支装', specs_price: '399.00', num: 1 };
const MOST_RED = 3000, MEMBER_OFF = '0.00';

export const bargainAnswers = {
  'Shop/createKan': (_, { user }) => {
    if (!user) return refuse('请先登录');
    let own = bargainOf(user);
    if (!own) bargains.push(own = { guid: `kan-${bargains.length + 1}`, user: user.guid, price: FULL });
    return { kan_guid: own.guid, fq_guid: user.guid };
  },
  // Whenever somebody looks at the price, friends have cut it a little more.
  'Shop/checkOrdercp': (_, { user }) => {
    const own = bargainOf(user);
    if (!own) return refuse('您还没有发起砍价，先分享给好友吧');
    own.price = Math.max(FLOOR, own.price - CUT);
    const isImported = own.user === accounts.partner;
    return {
      pro_info: { list: [isImported ? imported : ordinary] }, buy: { is_buy: 'YES' },
      data: { pay_price: own.price.toFixed(2), total_price: FULL.toFixed(2), post_price: '0', vip_dec: MEMBER_OFF, may_myin: MOST_RED, is_trial: isImported ? 'YES' : 'NO' },
    };
  },
  'Shop/createOrdercp': (sent, { user }) => {
    const own = bargainOf(user);
    if (!user || !own) return refuse('砍价已结束');
    if (!sent.addr || !sent.tel) return refuse('请添加收货地址');
    if (own.user === accounts.partner && !(sent.name && sent.idcard)) return refuse('进口商品需要填写真实身份信息');
    const red = new Big(Number(sent.orderMyin) || 0).div(100);
    const amount = new Big(own.price).minus(red);
    if (red.times(100).gt(MOST_RED) || !amount.eq(sent.payPrice)) return refuse('价格有变化，请重新进入页面');
    const order = charge(user, { amount, red, name: '砍价商品', goods: 'SHOP', number: sent.orderNum, settle() { own.isOver = true; } }, sent.paymentType);
    if (!('orderNum' in order)) return order;
    const { orderNum, payMoney, goodsName, orderTime, order_info, grow, bam } = order;
    return { data: { order_num: orderNum, pay_money: payMoney, goods_name: goodsName, order_time: orderTime, order_info, grow, bam }, is_dan: 'NO' };
  },
} satisfies Partial<Answers<UserService>>;
