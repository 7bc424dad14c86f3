/** Orders for insurance, from the chosen package to the policy. */
import Big from 'big.js';
import type { PolicyPackageCode } from '@/screens/insurance/policies/requests';
import type { CompulsoryQuote, CorluneOffer, OrderRequest } from '@/screens/insurance/purchase/requests';
import type { UserService } from '@/widget/script/url';
import { findCompanyPageLink } from '../company-pages';
import { getDiscount, getUsableCoupons, setCouponOfOrder } from '../coupons';
import { type Handlers, refuse, Refused } from '../handlers';
import { giveKelvardDevice } from '../kelvard/devices';
import { md5 } from '../md5';
import { cancelBill, findBill, prepareBill } from '../money';
import { uploadedFiles } from '../storage';
import { DAY_MS, formatTime } from '../times';
import { getPlate, getVehicles, toVehicleRecord } from '../vehicles';
import { createResettableRows, type User } from '../world';
import {
  getCompulsoryPrices,
  calculateDailyPremium,
  getPeriodPrices,
  DEVICE,
  DEVICE_PRICE,
  formatYuan,
  getPackageTerms,
  toQuotedPolicy,
  YEAR_DAYS,
} from './offers';
import { findOwnCommercialPolicy, getPolicies, isInsured, policies } from './policies';
import { getProtectionCards } from './protection-cards';
import { findOwnerIdCard, getOwnerName, getQuoteState, getQuoteTime, isExpired, type Quote, quotes } from './quotes';

/**
 * A quote can be bought for one day from its quote time.
 */
const expiryTimeOf = (quote: Quote) => formatTime(getQuoteTime(quote) + DAY_MS);
const insuredFlag = (car: string, kind: 'commercial' | 'compulsory') => (isInsured(car, kind) ? 'YES' : 'NO');

const hasDevice = (user?: User) => getVehicles(user?.guid).some(({ obd }) => obd !== 'NO');

/** The coupon for a car's order, also one that an unpaid order of this car holds. */
const couponFor = (car: string, user?: User) =>
  getUsableCoupons(
    user,
    'BX',
    orders.find(order => order.car === car && order.package === 'CRL' && !isPaid(order.number))?.number,
  )[0];

/**
 * Prices the CRL package: a tenth of the invoice price, a fixed 300.00, then compulsory insurance
 * and device where needed, less the coupon. With an invoice price of 3000, a device already owned
 * and no compulsory part, that is 300 + 300 = 600 yuan.
 */
function corluneOffer(quote: Quote, user?: User): CorluneOffer {
  const { fpj_money, now_pay_jqx } = toQuotedPolicy(quote);
  // Compulsory insurance joins only if the quote has it and the car still lacks it. The coupon
  // depends on this too: without the compulsory part none is looked up.
  const withJqx = quote.jqx === 'YES' && !isInsured(quote.car, 'compulsory');
  const coupon = withJqx ? couponFor(quote.car, user) : undefined;
  const tb_money = formatYuan(new Big(fpj_money).times(0.1));
  const yc_money = '300.00';
  const jqx_money = withJqx ? now_pay_jqx : '0.00';
  // The number 0 also serves as the flag for `have_obd`, as a price text that is not empty counts
  // as true.
  const devicePrice = hasDevice(user) ? 0 : DEVICE_PRICE;
  return {
    is_crl: quote.fdl,
    have_obd: devicePrice ? 'NO' : 'YES',
    tip1: calculateDailyPremium(fpj_money, 1.6),
    tip2: calculateDailyPremium(fpj_money, 0.2),
    tip3: '车不开，几乎不花钱',
    tip4: '预存金额用于每日扣费，可随时充值',
    tip5: '每日最多扣费一次',
    tip6: '保障范围与全年商业险一致',
    tip7: '需要MireloKelvard保持在线',
    obd_money: DEVICE_PRICE,
    tb_money,
    yc_money,
    jqx_money,
    total_money: formatYuan(
      new Big(tb_money).plus(yc_money).plus(jqx_money).plus(devicePrice).minus(getDiscount(coupon)),
    ),
    have_coupon: coupon ? 'YES' : 'NO',
    coupon_money: formatYuan(getDiscount(coupon)),
    coupon_guid: coupon?.guid ?? '',
  };
}

/** An insurance order. While it is unpaid, a newer one for the same insurance replaces it. */
interface Order {
  /**
   * Also the number of the bill, and the guid of the commercial policy that the order leads to.
   */
  number: string;
  createdAt: number;
  user: string;
  /**
   * The guid of the car, or for a renewal a text naming the policy. Orders replace each other only
   * if this value is equal.
   */
  car: string;
  /**
   * Left out for renewals, which extend a policy instead of starting from a quote.
   */
  quote?: Quote;
  /**
   * Left out when only compulsory insurance is bought. Its presence marks the order as commercial
   * in the checks below.
   */
  package?: PolicyPackageCode;
  withJqx: boolean;
  /**
   * The amount `preparePayment` holds the paid sum against; it is fixed when the order is placed.
   */
  total: string;
  goodsCode: string;
  name: string;
  /** Runs once the order is paid. */
  onPaid: (address: string) => void;
}
const orders = createResettableRows<Order>(() => []);
/**
 * The bill alone knows about payment, so an order without a bill counts as unpaid.
 */
const isPaid = (number: string) => findBill(number)?.isPaid === true;
let lastOrder = 0;
/**
 * The running digit keeps up to ten orders created in the same millisecond apart.
 */
const createOrderFields = () => ({ number: `BX${Date.now()}${++lastOrder % 10}`, createdAt: Date.now() });

/** The refusal if the car already has this insurance. */
function refuseIfInsured({ car, withJqx, package: kind }: Pick<Order, 'car' | 'withJqx' | 'package'>) {
  // Commercial cover is tested first, so its message wins if the car has both. The result
  // undefined means that nothing stands in the way.
  if (kind && isInsured(car, 'commercial')) return refuse('该车已承保商业险');
  return withJqx && isInsured(car, 'compulsory') ? refuse('该车已承保交强险') : undefined;
}
function placeOrder(order: Order) {
  // Any two packages clash, whichever they are, and so do any two orders with the compulsory part.
  // A new compulsory-only order thus replaces an unpaid LMK order that includes it, but leaves one
  // without it alone.
  const isForSameInsurance = (one: Order) => (one.withJqx && order.withJqx) || (one.package && order.package);
  // `filter` makes a new array, so the loop can remove rows from `orders` without skipping any.
  const replacedOrders = orders.filter(one => one.car === order.car && !isPaid(one.number) && isForSameInsurance(one));
  for (const old of replacedOrders) {
    // The old bill is cancelled and its coupon released before the row goes. Otherwise the
    // replaced order could leave a bill or a held coupon behind.
    cancelBill(old.number);
    setCouponOfOrder(old.number);
    orders.splice(orders.indexOf(old), 1);
  }
  orders.push(order);
}

/**
 * Returns either the quote or a refusal, so callers must test for `Refused` before they use the
 * result. Another user's quote gets the same answer as one that does not exist.
 */
function findBuyableQuote(guid: string, user?: User) {
  const quote = quotes.find(one => one.guid === guid && one.user === user?.guid);
  if (!quote || getQuoteState(quote) !== 'SUCCESS') return refuse('没有找到这份报价');
  return isExpired(quote) ? refuse('报价已过期，请重新报价') : quote;
}

const goodsCodes: Record<PolicyPackageCode, string> = { YEAR: 'YEAR', LMK: 'LMK', BNT: 'BNT', CRL: 'LAD' };
const titles: Record<PolicyPackageCode, string> = {
  YEAR: '全年商业险',
  LMK: 'Lumisk商业险',
  BNT: 'Brontel商业险',
  CRL: 'Corlune商业险',
};

/** Fields of every policy from a quote. */
const createPolicyBase = (quote: Quote, user: User, order: string, sign: string) => ({
  user: user.guid,
  car: quote.car,
  plate: getPlate(quote.car),
  owner: getOwnerName(quote),
  owner_idcard: findOwnerIdCard(quote)?.owner_idcard ?? '',
  insurer: quote.insurer,
  order,
  quotedAt: getQuoteTime(quote),
  paidAt: Date.now(),
  from: Date.now() + DAY_MS,
  until: Date.now() + (YEAR_DAYS + 1) * DAY_MS,
  number: '',
  sign,
  status: 'PAY' as const,
});
/**
 * `createPolicyBase` reads the clock when it is called, here at payment: cover starts one day
 * later and lasts `YEAR_DAYS`. The suffix keeps this guid apart from the commercial policy of the
 * same order, which uses the bare order number.
 */
const addCompulsoryPolicy = (quote: Quote, user: User, order: string, sign: string, address: string) =>
  policies.unshift({
    ...createPolicyBase(quote, user, order, sign),
    guid: `${order}-jqx`,
    kind: 'compulsory',
    price: getCompulsoryPrices(quote),
    address,
    trackingNumber: '',
    rejectionReason: '',
  });

const hasSignature = (signImg: string) => uploadedFiles.has(`pic/${signImg}`);

/**
 * Checks the request against a freshly priced quote, builds the order and replaces older unpaid
 * ones. Policies and device come only with `onPaid`, which uses the terms and offer captured here,
 * so a later price change does not reach an order already placed.
 */
function orderPackage(fields: Record<keyof OrderRequest, string>, user?: User) {
  const quote = findBuyableQuote(fields.bxLogGuid, user);
  // Both refusals share one test so that `user` and `quote` are narrowed for the rest of the
  // method. A refused quote takes precedence over a missing login.
  if (!user || quote instanceof Refused) return quote instanceof Refused ? quote : refuse('请先登录');
  const packageType = fields.bxType as PolicyPackageCode;
  const withJqx = fields.buyJqx === 'YES';
  const offer = toQuotedPolicy(quote);
  const corlune = packageType === 'CRL' ? corluneOffer(quote, user) : undefined;
  // No terms means that the package cannot be sold with these fields, which is refused below
  // together with quotes that have no commercial part.
  const terms = getPackageTerms(packageType, offer, corlune, fields.bntDay);
  const devicePrice = fields.obdBuy === 'YES' ? DEVICE_PRICE : '0.00';
  if (quote.fdl === 'NO' || !terms) return refuse('该报价不含商业险');
  if (!hasSignature(fields.signImg)) return refuse('没有收到您的签名，请重新签名');
  // Premium, deposit and device must equal the amount the page showed; an empty amount counts as
  // 0. The compulsory part is not in this comparison and is added to the total later. CRL skips
  // the check, as its total comes from `corluneOffer`.
  const price = new Big(terms.premium).plus(terms.deposit).plus(devicePrice);
  if (!corlune && !price.eq(fields.waitPayMoney || 0)) return refuse('投保金额已变化，请重新选择');
  const nowPay = withJqx ? offer.now_pay_jqx : '0.00';
  const order: Order = {
    ...createOrderFields(),
    user: user.guid,
    car: quote.car,
    quote,
    package: packageType,
    withJqx,
    goodsCode: goodsCodes[packageType],
    name: `${titles[packageType]} ${getPlate(quote.car)}`,
    total: corlune?.total_money ?? formatYuan(price.plus(nowPay)),
    onPaid(address) {
      // The premium is stored under another name, and the remaining terms are spread into the
      // policy as they are.
      const { premium: paidAmount, ...policyTerms } = terms;
      policies.unshift({
        ...createPolicyBase(quote, user, order.number, fields.signImg),
        guid: order.number,
        kind: 'commercial',
        package: packageType,
        choice: quote.choice,
        fpj: offer.fpj_money,
        paidAmount,
        ...policyTerms,
      });
      if (withJqx) addCompulsoryPolicy(quote, user, order.number, fields.signImg, address);
      // CRL includes the device for users who had none when ordering, whatever `obdBuy` says. For
      // the other packages that flag decides, as it did for the price.
      if (corlune ? corlune.have_obd === 'NO' : fields.obdBuy === 'YES') giveKelvardDevice(user.guid, order.number);
    },
  };
  // This must come before `placeOrder`, which cancels older orders; a refused request leaves them
  // untouched.
  const refusal = refuseIfInsured(order);
  if (refusal) return refusal;
  // The lookup runs while the order to be replaced is still in the list, since `couponFor` also
  // finds the coupon held by it. `placeOrder` then releases that coupon, and the next line gives
  // it to the new order.
  const coupon = corlune?.have_coupon === 'YES' ? couponFor(quote.car, user) : undefined;
  placeOrder(order);
  setCouponOfOrder(order.number, coupon);
  return {
    orderNum: order.number,
    carGuid: quote.car,
    buyType: order.goodsCode,
    obd: { obdBuy: fields.obdBuy as 'YES', obdPrice: devicePrice },
    jqx: { buyJqx: fields.buyJqx as 'YES', nowPay },
    bx: { bxDeposit: corlune ? '0.00' : terms.deposit, bxPayMoney: terms.premium },
  };
}

type Payment = Record<'orderNum' | 'payMoney' | 'encryptData' | 'payType' | 'person' | 'addr' | 'tel', string>;
/** Returns the signed payment data for an order, unless it is paid already. */
function preparePayment({ orderNum, payMoney, encryptData, payType, person, addr, tel }: Payment, user?: User) {
  // A replaced order is no longer in the list, so a page still showing it gets the message that
  // the order has lapsed.
  const order = orders.find(({ number, user: ownerGuid }) => number === orderNum && ownerGuid === user?.guid);
  if (!user || !order) return refuse('订单已失效，请重新投保');
  if (isPaid(orderNum)) return refuse('订单已支付');
  // The hash covers the amount exactly as it was sent, while the total is compared as a number:
  // 1419 and 1419.00 both fit, each with its own hash.
  if (encryptData !== md5(orderNum + payMoney) || !new Big(payMoney).eq(order.total))
    return refuse('订单金额有误，请重新投保');
  // Cover is tested again because the policies may have changed since the order was placed. With
  // no refusal the left side is undefined and the bill is prepared.
  return (
    refuseIfInsured(order) ??
    prepareBill(
      user,
      {
        number: orderNum,
        createdAt: order.createdAt,
        amount: order.total,
        name: order.name,
        goodsCode: order.goodsCode,
        // Ties the address of this request to the payment, as name, address and phone joined by
        // bars. Without an address the text is empty, not a pair of bars.
        onPaid: () => order.onPaid(addr ? `${person}|${addr}|${tel}` : ''),
      },
      payType,
    )
  );
}

/**
 * CRL has no entry, so `Bx/obdInfo` answers with an empty text for it.
 */
const introductions: Record<string, string> = {
  YEAR: '<h2>全年商业险</h2><p>一次付清，保障一整年，不限里程。</p>',
  LMK: '<h2>Lumisk</h2><p>开车少，付得少：按每天是否开车计费，停驶的日子只付一小部分。</p>',
  BNT: '<h2>Brontel</h2><p>先买需要的天数，到期前随时续保。买得越多，每天越便宜。</p>',
};
const newsPages = ['bxlipei', 'bxxuzhi', 'bxbaoan', 'bxtiaokuan'];

export const buyingHandlers = {
  'Bx/bxCenter': (_, { user }) => ({
    msg: '报价前请准备好行驶证。报价结果24小时内有效，最多可同时向5家保险公司询价。',
    bx_pay_count: getPolicies(user).length,
    bx_ren_count: getProtectionCards(user).filter(({ binding }) => binding).length,
    bx_yes_price: '32680',
    banner: 'banner/车险.png',
    bx_log_count: new Set(quotes.filter(quote => quote.user === user?.guid).map(({ group }) => group)).size,
    bx_icon: newsPages.map(name => ({ icon: `icon/${name}.png`, ...findCompanyPageLink(name)! })),
  }),
  'Bx/findBxDetail': ({ bxLogGuid }, { user }) => {
    const quote = findBuyableQuote(bxLogGuid, user);
    if (quote instanceof Refused) return quote;
    return {
      isShow: quote.fdl,
      bxInfo: toQuotedPolicy(quote),
      car: {
        car_num: getPlate(quote.car),
        car_jqx: insuredFlag(quote.car, 'compulsory'),
        car_bx: insuredFlag(quote.car, 'commercial'),
      },
      pastDate: expiryTimeOf(quote).slice(5, 16),
      jqxTitle: '交强险和车船税',
      fengDing: 'YES',
      lmkData: {
        lmkTitle: 'Lumisk',
        lmkInfos: '开车少，付得少',
        fdInfos: '全年封顶',
        fdsInfo: '累计扣费达到发票价后不再扣费',
      },
      bntData: { bntTitle: 'Brontel', bntInfos: '按天购买，随时续保' },
      yearData: { yearInfos: '一次付清，全年保障，不限里程' },
    };
  },
  'Bx/corluneInfo': ({ bxLogGuid }, { user }) => {
    const quote = findBuyableQuote(bxLogGuid, user);
    return quote instanceof Refused ? quote : corluneOffer(quote, user);
  },
  'Bx/obdInfo': ({ baoType, carGuid }, { user }) => ({
    car_obd:
      getVehicles(user?.guid)
        .map(toVehicleRecord)
        .find(({ car_guid }) => car_guid === carGuid)?.obd ?? 'NO',
    obdName: 'MireloKelvard 智能终端',
    money: DEVICE.deposit,
    serMoney: DEVICE.data,
    obdState: '即插即用，行程和油耗一目了然',
    typeInfo: introductions[baoType] ?? '',
    obdType: 'KELVARD-1',
    obdPrice: DEVICE_PRICE,
  }),
  'Bx/jqxInfo': ({ bxLogGuid }, { user }) => {
    const quote = findBuyableQuote(bxLogGuid, user);
    if (quote instanceof Refused) return quote;
    if (quote.jqx === 'NO') return refuse('该报价不含交强险');
    // The number and the picture are separate: `id_auth` is YES only if the ID card has a value in
    // `idcard`, even when the number is known.
    const idCard = findOwnerIdCard(quote);
    // The order number shown here keeps just the digits of the quote's guid, so quote-12 would
    // give JQ12. It is not the number of an order in `orders`.
    return {
      jqxInfo: {
        ...getCompulsoryPrices(quote),
        order_num: `JQ${quote.guid.replace(/\D/g, '')}`,
        car_num: getPlate(quote.car),
        car_type: quote.carType,
        istrans: quote.isTrans,
        owner: getOwnerName(quote),
        owner_idcard: idCard?.owner_idcard ?? '',
        bx_name: quote.insurer.name,
        bj_start_time: formatTime(getQuoteTime(quote)),
        bj_end_time: expiryTimeOf(quote),
        id_auth: idCard?.idcard ? 'YES' : 'NO',
      } satisfies CompulsoryQuote,
    };
  },
  'Bx/getDaySet': ({ priceDay }) => {
    // A missing daily price is passed on as 0 instead of an empty text.
    const list = getPeriodPrices(priceDay || '0');
    return { count: list.length, list };
  },
  'Bx/createBxOrder': (fields, { user }) => orderPackage(fields as Record<keyof OrderRequest, string>, user),
  'Bx/createBxOrdercp': (fields, { user }) => orderPackage(fields as Record<keyof OrderRequest, string>, user),
  'Bx/createJqx': ({ bxLogGuid, signImg }, { user }) => {
    const quote = findBuyableQuote(bxLogGuid, user);
    if (quote instanceof Refused) return quote;
    if (!user || !hasSignature(signImg)) return refuse('没有收到您的签名，请重新签名');
    // With no `package`, this order replaces only unpaid orders that include compulsory insurance,
    // and only that cover can refuse it.
    const order: Order = {
      ...createOrderFields(),
      user: user.guid,
      car: quote.car,
      quote,
      withJqx: true,
      total: getCompulsoryPrices(quote).now_pay_jqx,
      goodsCode: 'JQX',
      name: `交强险车船税 ${getPlate(quote.car)}`,
      onPaid: address => addCompulsoryPolicy(quote, user, order.number, signImg, address),
    };
    const refusal = refuseIfInsured(order);
    if (refusal) return refusal;
    placeOrder(order);
    return { carGuid: quote.car, orderNum: order.number };
  },
  'Bx/checkBxOrder': (fields, { user }) => preparePayment(fields, user),
  'Bx/checkJqxOrder': (fields, { user }) => preparePayment(fields, user),

  'Bx/xubao': ({ bxGuid }, { user }) => {
    const policy = findOwnCommercialPolicy(bxGuid, user);
    if (!policy) return refuse('没有找到这份保单');
    // The last period is left out of the renewal choices, and the fields are renamed to the form
    // this request uses.
    const list = getPeriodPrices(policy.pricePerDrivenDay)
      .slice(0, -1)
      .map(({ buyDay, disMoney, dayMoney }) => ({ buy_day: buyDay, dis_money: disMoney, day_money: dayMoney }));
    return { count: list.length, list };
  },
  'Bx/upDriveMoney': ({ bxGuid, bntDay, disMoney }, { user }) => {
    const policy = findOwnCommercialPolicy(bxGuid, user);
    const option = policy && getPeriodPrices(policy.pricePerDrivenDay).find(({ buyDay }) => buyDay === bntDay);
    // An unknown policy or day count leaves `option` undefined, which differs from the price sent
    // and is refused. The `!` on `policy` below relies on this test.
    if (!user || option?.disMoney !== disMoney) return refuse('续保价格已变化，请重新选择');
    // The text in `car` names the policy, not the car. The cover test in `preparePayment`
    // therefore does not look up the insured car, whose running policy would block its own
    // renewal, and `placeOrder` replaces only unpaid renewals of this policy.
    const order: Order = {
      ...createOrderFields(),
      user: user.guid,
      car: `renewal of ${policy!.guid}`,
      package: 'BNT',
      withJqx: false,
      total: disMoney,
      goodsCode: 'BNT',
      name: `Brontel续保 ${policy!.plate}`,
      onPaid() {
        policy!.days += Number(bntDay);
        // Days left are kept: with 10 days to go, buying 30 ends the policy in 40 days. If it ran
        // out 5 days ago, the 30 days count from the payment.
        policy!.until = Math.max(Date.now(), policy!.until) + Number(bntDay) * DAY_MS;
        (policy!.renewals ??= []).push({ money: disMoney, paidAt: Date.now() });
      },
    };
    placeOrder(order);
    return { orderData: { order_num: order.number, car_guid: policy!.car, cz_money: disMoney } };
  },
} satisfies Partial<Handlers<UserService>>;
