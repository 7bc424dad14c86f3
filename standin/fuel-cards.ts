/** Recharging fuel cards (加油卡) of the oil companies. */
import type { FuelCardAmount, Issuer, SavedFuelCard } from '@/screens/vehicles/fuel-card/requests';
import type { UserService } from '@/widget/script/url';
import type { Handlers } from './handlers';
import { addServiceOrder, prepareServiceOrderBill, reportServiceOrder } from './service-orders';
import { demoGuids, createResettableRows } from './world';

/** The fuel card of each user's last order, paid or not. */
const cards = createResettableRows<SavedFuelCard & { user: string }>(() => [
  {
    user: demoGuids.owner,
    bank_num: '9130010020268866',
    user_name: '林知夏',
    bank_tel: '13800000001',
    bank_type_name: 'zsy',
  },
]);

const issuers: Record<Issuer, string> = { zsh: '中国石化', zsy: '中国石油' };
const createOffer = (amount: number, proid: string): FuelCardAmount => ({
  status: 1,
  cardmoney: '100',
  cardnum: String(amount / 100),
  carname: `${amount}元加油卡`,
  proid,
});
/** A recharge of any amount in whole yuan. */
const createOpenOffer = (proid: string): FuelCardAmount => ({
  status: 1,
  cardmoney: '1',
  cardnum: '0',
  carname: '任意金额加油卡',
  proid,
});
const offers: Record<Issuer, FuelCardAmount[]> = {
  zsh: [
    createOffer(100, '10001'),
    createOffer(200, '10002'),
    { ...createOffer(300, '10003'), status: 0 },
    createOffer(500, '10004'),
    createOffer(1000, '10005'),
    createOpenOffer('10009'),
  ],
  zsy: [createOffer(100, '20001'), createOffer(200, '20002'), createOffer(500, '20004'), createOpenOffer('20009')],
};

/** Ending of card numbers that don't exist. */
const UNKNOWN_SUFFIX = '0000';
const BLOCKED_MESSAGE = '加油卡已被锁定，充值失败';

export const fuelCardHandlers = {
  'Juhe/getUserCard': (_, { user }) => cards.filter(card => card.user === user?.guid),
  'Juhe/getCardInfo': () => offers,
  'Juhe/getOrderSn': ({ payment, proid, cardnum, game_userid, gasCardName, gasCardTel, chargeType }, { user }) => {
    if (!user) return { error_code: 401, reason: '请先登录' };
    const issuer: Issuer = chargeType === '1' ? 'zsh' : 'zsy';
    const entry = offers[issuer].find(one => one.proid === proid);
    if (!entry || Number(entry.cardmoney) * Number(cardnum) !== Number(payment) || !(Number(payment) > 0))
      return { error_code: 208, reason: '充值金额不正确' };
    if (game_userid.endsWith(UNKNOWN_SUFFIX)) return { error_code: 207, reason: '加油卡卡号不存在' };
    const order = addServiceOrder(
      {
        user: user.guid,
        type: 'youka',
        car_num: '',
        fullPrice: payment,
        amount: payment,
        card: { flue_idcard: game_userid, chargetype: issuers[issuer], flue_name: gasCardName, flue_tel: gasCardTel },
      },
      old => old.card?.flue_idcard === game_userid,
    );
    const saved = {
      user: user.guid,
      bank_num: game_userid,
      user_name: gasCardName,
      bank_tel: gasCardTel,
      bank_type_name: issuer,
    };
    const old = cards.findIndex(card => card.user === user.guid);
    cards.splice(old < 0 ? cards.length : old, 1, saved);
    return {
      error_code: 0,
      order_info: { order_num: order.number, payment, flue_idcard: game_userid, flue_name: gasCardName },
    };
  },
  'Juhe/userPay': ({ pay_type, order_num }, { user }) => prepareServiceOrderBill(order_num, user, pay_type),
  'Juhe/recharge': ({ order_num }, { user }) => {
    const state = reportServiceOrder(order_num, user);
    return state === '已完成'
      ? { error_code: 0, reason: '' }
      : { error_code: 1, reason: state === '办理失败' ? BLOCKED_MESSAGE : '订单未支付' };
  },
} satisfies Partial<Handlers<UserService>>;
