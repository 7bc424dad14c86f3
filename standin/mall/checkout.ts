/** Buying goods: prices, coupons, red packets and payment. */
import Big from 'big.js';
import type { UserService } from '@/widget/script/url';
import { type Coupon, setCouponOfOrder, getUsableCoupons, getDiscount } from '../coupons';
import { getServerFailure } from '../failure';
import { type Handlers, refuse } from '../handlers';
import { calculateBalance, cancelBill, prepareBill, addMovement } from '../money';
import { findShop } from '../shops';
import { getTimeText } from '../times';
import { isIdNumber, type User } from '../world';
import { cart, type CartEntry, findCartEntryDetails, isQuantity, isReserved } from './cart';
import { findGoods, getPictureUrl, findVersion } from './catalogue';
import { FREE_POSTAGE_YUAN, findRefusalReason } from './goods';
import { getOrderLines, type MallOrder, createLine, createParcel, orders } from './orders';

/**
 * A missing user gives `undefined`, which equals no order's `user`, so the result is empty. The
 * result is a new array, so callers may remove rows from `orders` while looping over it.
 */
const unpaidOrders = (user?: User) => orders.filter(one => one.user === user?.guid && !one.paidAt);

/** Coupons for a new order. By default also those that the user's unpaid orders hold. */
const couponsOf = (user?: User) =>
  getUsableCoupons(
    user,
    'SHOP',
    ...(getServerFailure()?.kind === 'reserving' ? [] : unpaidOrders(user).map(({ number }) => number)),
  );

/**
 * The order must still be in `orders`: for an absent one `indexOf` gives -1, and `splice` would
 * take out the last row.
 */
function cancel(order: MallOrder) {
  cancelBill(order.number);
  orders.splice(orders.indexOf(order), 1);
}

/**
 * Share of the goods total, before postage, that red packets may cover.
 */
const MAX_RED_PACKET_SHARE = 0.2;
/**
 * Compared with the goods total at the user's prices, without postage.
 */
const MIN_COUPON_YUAN = 100;
const NEAR_PROVINCE_CODE = '51';

/** Price of the cart rows with postage; `undefined` if one is gone. */
function priceCartRows(user: User, ids: string, cityCode: string) {
  // Rows come back in the order of `ids`. A row of another user or a reserved one counts as not
  // found, and one such id makes the whole result `undefined`.
  const rows = ids.split(',').map(id => cart.find(row => row.id === id && row.user === user.guid && !isReserved(row)));
  const lines = rows.map(row => row && findCartEntryDetails(row));
  // The `!` assertions in the next step rely on this check.
  if (rows.some(row => !row) || lines.some(line => !line)) return undefined;
  const list = lines.map((line, i) => ({ ...line!, row: rows[i]! }));
  // Multiplies each unit price by the row's quantity in `Big`, so that decimal prices add up
  // exactly.
  const sumOf = (priceOf: (line: (typeof list)[number]) => string) =>
    list.reduce((sum, line) => sum.plus(new Big(priceOf(line)).times(line.row.num)), new Big(0));
  const total = sumOf(({ chosen }) => chosen.userPrice);
  // Free postage goes by the price without members' discount.
  const postage = sumOf(({ chosen }) => chosen.price).gte(FREE_POSTAGE_YUAN)
    ? 0
    : cityCode.startsWith(NEAR_PROVINCE_CODE)
      ? 6
      : 12;
  const red = calculateBalance(user, 'red');
  // Whole yuan only, rounded down: a total of 158.50 gives 31.70, so 31. A smaller balance takes
  // over below, also rounded down: 12.80 allows 12.
  const maxRedPackets = total.times(MAX_RED_PACKET_SHARE).round(0, Big.roundDown);
  return {
    list,
    total,
    postage,
    pay: total.plus(postage),
    maxRedPackets: red.lt(maxRedPackets) ? red.round(0, Big.roundDown) : maxRedPackets,
    refusal: list.find(({ refusal }) => refusal)?.refusal,
  };
}

/**
 * Three names become the first one followed by 等3件. The list must not be empty.
 */
const summarizeNames = (names: string[]) => (names.length > 1 ? `${names[0]}等${names.length}件` : names[0]!);
/**
 * Keeps order numbers different when two are created in the same millisecond.
 */
let count = 0;
const createOrderNumber = () => `SC${Date.now()}${++count}`;

/**
 * Runs through the bill's `onPaid`. Setting `paidAt` takes the order out of `unpaidOrders`, and
 * `isPaid` on the rows makes `Shop/createOrder` refuse them from then on.
 */
function completeOrder(user: User, order: MallOrder, rows: CartEntry[]) {
  order.paidAt = getTimeText();
  for (const row of rows) row.isPaid = true;
  for (const { goods, num } of getOrderLines(order)) {
    const product = findGoods(goods)!;
    // Creating an order doesn't lower the stock, so others may have bought the goods before this
    // payment. With 1 left and 2 paid the stock stops at 0, while `sold` still grows by 2.
    product.stock = Math.max(0, product.stock - num);
    product.sold += num;
    addMovement(user, 'points', 'IN', product.points * num, '购物得积分');
  }
}

export const checkoutHandlers = {
  'Shop/checkOrder': ({ shop_ids, cityCode, business_id }, { user }) => {
    // `shop_ids` holds the ids of cart rows. Nothing is stored here; `Shop/createOrder` works out
    // the prices again.
    const cartPrice = user && priceCartRows(user, shop_ids, cityCode);
    if (!cartPrice) return refuse('商品已不在购物车中');
    // The first agreement found stands for the whole order and is sent with the first row only.
    const agreement = cartPrice.list.find(({ product }) => product.agreement)?.product.agreement;
    return {
      pro_info: {
        list: cartPrice.list.map(({ product, chosen, row }, i) => ({
          specs_path: getPictureUrl(product),
          pro_name: product.name,
          specs_name: chosen.name,
          specs_price: chosen.userPrice,
          num: row.num,
          business_name: findShop(business_id)?.name ?? '',
          ...(i === 0 && agreement && { etc_url: agreement }),
        })),
      },
      data: {
        pay_price: cartPrice.pay.toFixed(2),
        total_price: cartPrice.total.toFixed(2),
        post_price: String(cartPrice.postage),
        may_myin: cartPrice.maxRedPackets.toString(),
        is_trial: cartPrice.list.some(({ product }) => product.origin) ? 'YES' : 'NO',
      },
      buy: { is_buy: cartPrice.refusal ? 'NO' : 'YES' },
    };
  },
  'Shop/getCouponList': (_, { user }) => {
    // Coupons held by unpaid orders are normally listed too, as a new order can take them over.
    const list = couponsOf(user).map((one: Coupon) => ({
      guid: one.guid,
      coupon_name: one.coupon_name,
      desc: one.desc,
      valid_time: one.valid_time,
      free2: getDiscount(one).toString(),
    }));
    return { count: list.length, list, coupon: { count: list.length, list } };
  },
  'Shop/createOrder': (
    { ids, person, tel, addr, zip, paymentType, idcard, name, orderMyin, payPrice, business_id, coupon_guid },
    { user },
  ) => {
    // Here `zip` is the city code that decides the postage.
    const cartPrice = user && priceCartRows(user, ids, zip);
    if (!cartPrice) return refuse('商品已不在购物车中');
    if (cartPrice.list.some(({ row }) => row.isPaid)) return refuse('商品已支付，请勿重复下单');
    if (cartPrice.refusal) return refuse(cartPrice.refusal);
    if (!person || !tel || !addr) return refuse('请添加收货地址');
    // Goods with an `origin` need a real name and a valid id number.
    if (cartPrice.list.some(({ product }) => product.origin) && !(name && isIdNumber(idcard)))
      return refuse('实名信息不正确');
    // `orderMyin` counts hundredths of a yuan: 1500 means 15 yuan. A missing value means none.
    const red = new Big(orderMyin || 0).div(100);
    if (red.lt(0) || red.gt(cartPrice.maxRedPackets)) return refuse('红包抵扣金额不正确');
    // Searching the user's usable coupons again keeps out a guid that isn't among them.
    const coupon = coupon_guid ? couponsOf(user).find(({ guid }) => guid === coupon_guid) : undefined;
    if (coupon_guid && !(coupon && cartPrice.total.gte(MIN_COUPON_YUAN))) return refuse('优惠券不可用');
    // For example, goods of 150 with postage 12, red packets of 30 and a coupon of 20 leave 112 to
    // pay.
    const remaining = cartPrice.pay.minus(red).minus(getDiscount(coupon));
    // Deductions larger than the price give 0, not a negative payment.
    const payment = remaining.gt(0) ? remaining : new Big(0);
    // The price the user saw must equal the one worked out now. A missing price becomes -1, which
    // no payment equals.
    if (!payment.eq(payPrice || -1)) return refuse('价格有变动，请重新确认订单');

    const rows = cartPrice.list.map(({ row }) => row);
    // Compares the joined ids, so the same rows in another order don't match.
    const isSame = (order: MallOrder) => order.cartRowIds?.join() === ids;
    // Trying again with the same rows keeps the number of the unpaid order, which is replaced
    // below.
    const number = unpaidOrders(user).find(isSame)?.number ?? createOrderNumber();
    // Only built here. It joins `orders` after the bill has been prepared, so a failed bill leaves
    // no order behind.
    const order: MallOrder = {
      number,
      user: user.guid,
      time: getTimeText(),
      paidAt: '',
      payWay: paymentType,
      delivery: { person, tel, addr },
      postage: new Big(cartPrice.postage).toFixed(2),
      red: red.toFixed(2),
      coupon: getDiscount(coupon).toFixed(2),
      payment: payment.toFixed(2),
      parcels: [
        createParcel(
          `${number}-0`,
          cartPrice.list.map(({ product, chosen, row }, i) => createLine(`${number}-0${i}`, product, chosen, row.num)),
        ),
      ],
      ...(business_id && { store: business_id }),
      cartRowIds: ids.split(','),
    };
    const goods_name = summarizeNames(cartPrice.list.map(({ product }) => product.name));
    const bill = prepareBill(
      user,
      {
        number,
        amount: payment,
        red,
        name: goods_name,
        goodsCode: 'SHOP',
        // Holds the same order object that is added to `orders` below, so payment shows up in the
        // stored order.
        onPaid: () => completeOrder(user, order, rows),
      },
      paymentType,
    );
    // A result without `orderNum` goes to the caller as it is, before old orders or coupons are
    // touched.
    if (!('orderNum' in bill)) return bill;
    // An old order with the same number is removed without cancelling its bill, because that
    // number now belongs to the new bill. Other unpaid orders that share a cart row or hold the
    // chosen coupon are cancelled together with their bills.
    for (const old of unpaidOrders(user)) {
      if (old.number === number) orders.splice(orders.indexOf(old), 1);
      else if (old.cartRowIds?.some(id => ids.split(',').includes(id)) || (coupon && coupon.order === old.number))
        cancel(old);
    }
    setCouponOfOrder(number, coupon);
    // Adding at the front keeps the newest order first.
    orders.unshift(order);
    return {
      data: {
        order_num: number,
        pay_money: bill.payMoney,
        goods_name,
        order_time: bill.orderTime,
        grow: '0',
        bam: '0',
        share_bam: '0',
        share_grown: '0',
        order_info: bill.order_info,
      },
    };
  },
  'Shop/createPointOrder': ({ pro_guid, specs_guid, num, person, tel, addr }, { user }) => {
    const product = findGoods(pro_guid);
    // The version is the part of `specs_guid` after the slash, or an empty text if there is none.
    const chosen = product && findVersion(product, specs_guid.split('/')[1] ?? '', { user });
    if (!user || !product?.isForPoints || !chosen || !isQuantity(num)) return refuse('商品不能兑换');
    const refusal = findRefusalReason(product, Number(num));
    if (refusal) return refuse(refusal);
    // Counted in points: 300 points for each of 2 pieces make 600.
    const price = product.points * Number(num);
    if (calculateBalance(user, 'points').lt(price)) return refuse('积分不足');
    const number = createOrderNumber();
    // All checks come before this first change, so a refusal leaves points and stock as they were.
    // The stock can't fall below 0, since `findRefusalReason` has compared it with the quantity.
    addMovement(user, 'points', 'OUT', price, `兑换${product.name}`);
    product.stock -= Number(num);
    product.sold += Number(num);
    // Zero prices keep the goods out of the order's sums in yuan; the points are named in
    // `payWay`.
    const line = { ...createLine(`${number}-00`, product, chosen, Number(num)), price: '0.00', fullPrice: '0.00' };
    // Paid from the start, so it needs no bill and never counts as unpaid.
    orders.unshift({
      number,
      user: user.guid,
      time: getTimeText(),
      paidAt: getTimeText(),
      payWay: `积分兑换（${price}积分）`,
      delivery: { person, tel, addr },
      postage: '0.00',
      red: '0.00',
      coupon: '0.00',
      payment: '0.00',
      parcels: [createParcel(`${number}-0`, [line])],
    });
    return {
      data: {
        bam: '0',
        order_num: number,
        order_time: getTimeText(),
        goods_name: product.name,
        pay_money: String(price),
      },
    };
  },
} satisfies Partial<Handlers<UserService>>;
