import Big from 'big.js';
import type { UserService } from '@/widget/script/url';
import { type Answers, refuse } from '../answers';
import { type Coupon, reserveCoupon, usableCoupons, worthOf } from '../coupons';
import { balance, cancelBill, charge, move, timeText } from '../money';
import { shopOf } from '../merchants';
import type { User } from '../world';
import { cart, type CartEntry, lineOf } from './cart';
import { goodsOf, pictureOf, version } from './catalogue';
import { FREE_FROM, whyNot } from './goods';
import { linesOf, type MallOrder, newLine, newParcel, orders } from './orders';

const unpaid = (user?: User) => orders.filter(one => one.user === user?.guid && !one.paid);

/** The user's coupons, those in unpaid orders included: another order may take them from there. */
const couponsOf = (user?: User) => usableCoupons(user, 'SHOP', ...unpaid(user).map(({ number }) => number));

function cancel(order: MallOrder) {
  cancelBill(order.number);
  orders.splice(orders.indexOf(order), 1);
}

const RED_SHARE = 0.2;
const COUPON_FROM = 100;
const NEAR = '51';

/** What the rows cost at this address; nothing when one of them is gone. */
function priceOf(user: User, ids: string, cityCode: string) {
  const rows = ids.split(',').map(id => cart.find(row => row.id === id && row.user === user.guid));
  const lines = rows.map(row => row && lineOf(row));
  if (rows.some(row => !row) || lines.some(line => !line)) return undefined;
  const list = lines.map((line, i) => ({ ...line!, row: rows[i]! }));
  const sumOf = (price: 'own' | 'price') => list.reduce((all, { chosen, row }) => all.plus(new Big(chosen[price]).times(row.num)), new Big(0));
  const total = sumOf('own');
  // Members don't lose the free postage by paying less.
  const post = sumOf('price').gte(FREE_FROM) ? 0 : cityCode.startsWith(NEAR) ? 6 : 12;
  const red = balance(user, 'red');
  const most = total.times(RED_SHARE).round(0, Big.roundDown);
  return { list, total, post, pay: total.plus(post), mostRed: red.lt(most) ? red.round(0, Big.roundDown) : most, refusal: list.find(({ refusal }) => refusal)?.refusal };
}

const nameOf = (names: string[]) => names.length > 1 ? `${names[0]}等${names.length}件` : names[0]!;
let count = 0;
const newNumber = () => `SC${Date.now()}${++count}`;

function settle(user: User, order: MallOrder, rows: CartEntry[]) {
  order.paid = timeText();
  for (const row of rows) row.isPaid = true;
  for (const { goods, num } of linesOf(order)) {
    const product = goodsOf(goods)!;
    product.left = Math.max(0, product.left - num);
    product.sold += num;
    move(user, 'points', 'IN', product.points * num, '购物得积分');
  }
}

export const checkoutAnswers = {
  'Shop/checkOrder': ({ shop_ids, cityCode, business_id }, { user }) => {
    const found = user && priceOf(user, shop_ids, cityCode);
    if (!found) return refuse('商品已不在购物车');
    const agreement = found.list.find(({ product }) => product.agreement)?.product.agreement;
    return {
      pro_info: {
        list: found.list.map(({ product, chosen, row }, i) => ({
          specs_path: pictureOf(product), pro_name: product.name, specs_name: chosen.name, specs_price: chosen.own, num: row.num, business_name: shopOf(business_id)?.name ?? '',
          ...i === 0 && agreement && { etc_url: agreement },
        })),
      },
      data: {
        pay_price: found.pay.toFixed(2), total_price: found.total.toFixed(2), post_price: String(found.post), may_myin: found.mostRed.toString(),
        is_trial: found.list.some(({ product }) => product.origin) ? 'YES' : 'NO',
      },
      buy: { is_buy: found.refusal ? 'NO' : 'YES' },
    };
  },
  'Shop/getCouponList': (_, { user }) => {
    const list = couponsOf(user).map((one: Coupon) => ({ guid: one.guid, coupon_name: one.coupon_name, desc: one.desc, valid_time: one.valid_time, free2: worthOf(one).toString() }));
    return { count: list.length, list, coupon: { count: list.length, list } };
  },
  'Shop/createOrder': ({ ids, person, tel, addr, zip, paymentType, idcard, name, orderMyin, payPrice, business_id, coupon_guid }, { user }) => {
    const found = user && priceOf(user, ids, zip);
    if (!found) return refuse('商品已不在购物车');
    if (found.list.some(({ row }) => row.isPaid)) return refuse('商品已支付，请勿重复下单');
    if (found.refusal) return refuse(found.refusal);
    if (!person || !tel || !addr) return refuse('请添加收货地址');
    if (found.list.some(({ product }) => product.origin) && !(name && /^\d{17}[\dXx]$/.test(idcard))) return refuse('实名信息不正确');
    const red = new Big(orderMyin || 0).div(100);
    if (red.lt(0) || red.gt(found.mostRed)) return refuse('红包抵扣金额不正确');
    const coupon = coupon_guid ? couponsOf(user).find(({ guid }) => guid === coupon_guid) : undefined;
    if (coupon_guid && !(coupon && found.total.gte(COUPON_FROM))) return refuse('优惠券不可用');
    const left = found.pay.minus(red).minus(worthOf(coupon));
    const payment = left.gt(0) ? left : new Big(0);
    if (!payment.eq(payPrice || -1)) return refuse('价格有变动，请重新确认订单');

    const rows = found.list.map(({ row }) => row);
    const isSame = (order: MallOrder) => order.rows?.join() === ids;
    const number = unpaid(user).find(isSame)?.number ?? newNumber();
    const order: MallOrder = {
      number, user: user.guid, time: timeText(), paid: '', way: paymentType, to: { person, tel, addr }, post: new Big(found.post).toFixed(2), red: red.toFixed(2), coupon: worthOf(coupon).toFixed(2),
      payment: payment.toFixed(2), parcels: [newParcel(`${number}-0`, found.list.map(({ product, chosen, row }, i) => newLine(`${number}-0${i}`, product, chosen, row.num)))], ...business_id && { store: business_id }, rows: ids.split(','),
    };
    const goods_name = nameOf(found.list.map(({ product }) => product.name));
    const bill = charge(user, { number, amount: payment, red, name: goods_name, goods: 'SHOP', settle: () => settle(user, order, rows) }, paymentType);
    if (!('orderNum' in bill)) return bill;
    for (const old of unpaid(user)) {
      if (old.number === number) orders.splice(orders.indexOf(old), 1);
      else if (old.rows?.some(id => ids.split(',').includes(id)) || coupon && coupon.order === old.number) cancel(old);
    }
    reserveCoupon(number, coupon);
    orders.unshift(order);
    return {
      data: {
        order_num: number, pay_money: bill.payMoney, goods_name, order_time: bill.orderTime, grow: '0', bam: '0', share_bam: '0', share_grown: '0', order_info: bill.order_info,
      },
    };
  },
  'Shop/createPointOrder': ({ pro_guid, specs_guid, num, person, tel, addr }, { user }) => {
    const product = goodsOf(pro_guid);
    const chosen = product && version(product, specs_guid.split('/')[1] ?? '', { user });
    if (!user || !product?.isForPoints || !chosen) return refuse('商品不能兑换');
    const refusal = whyNot(product, Number(num));
    if (refusal) return refuse(refusal);
    const price = product.points * Number(num);
    if (balance(user, 'points').lt(price)) return refuse('积分不足');
    const number = newNumber();
    move(user, 'points', 'OUT', price, `兑换${product.name}`);
    product.left -= Number(num);
    product.sold += Number(num);
    const line = { ...newLine(`${number}-00`, product, chosen, Number(num)), price: '0.00', fullPrice: '0.00' };
    orders.unshift({
      number, user: user.guid, time: timeText(), paid: timeText(), way: '积分兑换', to: { person, tel, addr }, post: '0.00', red: '0.00', coupon: '0.00', payment: '0.00', parcels: [newParcel(`${number}-0`, [line])],
    });
    return { data: { bam: '0', order_num: number, order_time: timeText(), goods_name: product.name, pay_money: String(price) } };
  },
} satisfies Partial<Answers<UserService>>;
