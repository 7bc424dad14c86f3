import { html } from 'hono/html';
import type { UserService } from '@/widget/script/url';
import { registerPendingDecisions } from '../decisions';
import { type Handlers, refuse } from '../handlers';
import { createTrackingNumber } from '../shipments';
import { getTimeText, getDateText } from '../times';
import { getVehicles } from '../vehicles';
import { demoGuids, createResettableRows, type User } from '../world';

/** A protection card (保障卡) that a user has bought. */
interface BoughtCard {
  user: string;
  order: string;
  time: string;
  trackingNumber: string;
  number: string;
  code: string;
  /** The issuer has activated it. */
  isActive: boolean;
  /** The insured person and car, if bound. */
  binding?: { name: string; idcard: string; until: string; carnum: string; vin_code: string; engine_num: string };
}
const YEAR_DAYS = 365;
const createPrintedData = (last: string, isActive: boolean) => ({
  number: `62282600002026${last}`,
  code: `886600${last}`,
  isActive,
});

const protectionCards = createResettableRows<BoughtCard>(() => [
  {
    user: demoGuids.owner,
    order: 'RVN20260001',
    time: getTimeText(80),
    trackingNumber: createTrackingNumber(78),
    ...createPrintedData('11', true),
    binding: {
      name: '林知夏',
      idcard: '510104199203151220',
      until: getDateText(80 - YEAR_DAYS),
      carnum: '川A8Z66K',
      vin_code: 'LYT64708XN1006621',
      engine_num: 'E4T15B20883',
    },
  },
  {
    user: demoGuids.owner,
    order: 'RVN20260002',
    time: getTimeText(4),
    trackingNumber: createTrackingNumber(3),
    ...createPrintedData('22', true),
  },
  {
    user: demoGuids.owner,
    order: 'RVN20260003',
    time: getTimeText(2),
    trackingNumber: createTrackingNumber(1),
    ...createPrintedData('33', false),
  },
]);
export const getProtectionCards = (user?: User) => protectionCards.filter(one => one.user === user?.guid);

let lastCardNumber = 40;
/** Adds a card from the mall once it has been shipped. */
export const addProtectionCard = (userGuid: string, orderNumber: string) =>
  protectionCards.unshift({
    user: userGuid,
    order: orderNumber,
    time: getTimeText(),
    trackingNumber: createTrackingNumber(),
    ...createPrintedData(String(++lastCardNumber), false),
  });

/** The panel shows what is printed on the cards, as no real letter arrives. */
registerPendingDecisions('信封里的卡', () =>
  protectionCards
    .filter(({ binding }) => !binding)
    .map(({ order, number, code }) => ({
      id: number,
      title: `Ravonne ${order}`,
      details: [`卡号 ${number}`, `密码 ${code}`],
      buttons: [],
    })),
);

const ISSUER_PATH = '/ravonne/';
/**
 * The page where the issuer activates a card; `undefined` for other paths. Opening its link, which ends in `/done`,
 * activates it.
 */
export function createCardActivationPage(path: string) {
  const [number, step] = path.startsWith(ISSUER_PATH) ? path.slice(ISSUER_PATH.length).split('/') : [];
  const card = protectionCards.find(one => one.number === number);
  if (!card) return undefined;
  if (step === 'done') card.isActive = true;
  if (card.isActive)
    return html`<h1>激活成功</h1>
      <p>卡片 ${number} 已激活，请返回Mirelo养车，点击“验证卡片”。</p>`;
  return html`<h1>激活卡片</h1>
    <p>卡号 ${number}</p>
    <p><a href="/web${ISSUER_PATH}${number}/done">确认激活</a></p>`;
}

const REFUSED_STATUS = 202;
export const protectionCardHandlers = {
  'Card/cardCenter': (_, { user }) => {
    const list = getProtectionCards(user).map(({ order, number, binding }) => ({
      status: binding ? ('YBD' as const) : ('YFH' as const),
      order_num: order,
      name: binding?.name ?? '',
      cardnum: binding ? number : '',
    }));
    return { banner: 'MireloRavonne.png', pro_guid: 'goods-ravonne', card_info: { count: list.length, list } };
  },
  'Card/rvnDetails': ({ cardnum }, { user }) => {
    const one = getProtectionCards(user).find(({ number }) => number === cardnum);
    if (!one?.binding) return refuse('没有找到这张卡');
    const { until: end_time, ...binding } = one.binding;
    return { ...binding, cardnum, end_time };
  },
  'Card/orderInfo': ({ orderNum }, { user }) => {
    const one = getProtectionCards(user).find(({ order }) => order === orderNum);
    if (!one) return refuse('订单不存在');
    return {
      order_num: one.order,
      paytime: one.time,
      name: one.binding ? '已激活' : '已发货，待激活',
      sendname: '顺丰速运',
      send_no: one.trackingNumber,
    };
  },
  'Card/bindRvn': ({ cardNum, cardCode }, { user }) => {
    const one = protectionCards.find(({ number, code }) => number === cardNum && code === cardCode);
    if (!user) return refuse('请先登录', REFUSED_STATUS);
    if (!one) return refuse('卡号或密码不正确', REFUSED_STATUS);
    if (one.binding) return refuse('该卡已绑定', REFUSED_STATUS);
    if (!one.isActive) return { ...refuse('该卡还没有激活'), url: `/web${ISSUER_PATH}${cardNum}` };
    const [car] = getVehicles(user.guid);
    one.user = user.guid;
    one.binding = {
      name: user.name,
      idcard: car?.owner_idcard ?? '',
      until: getDateText(-YEAR_DAYS),
      carnum: car?.car_num ?? '',
      vin_code: car?.frame_num ?? '',
      engine_num: car?.engine_num ?? '',
    };
    return { msg: '绑定成功，保障已生效' };
  },
} satisfies Partial<Handlers<UserService>>;
