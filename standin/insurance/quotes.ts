/** Requests for quotes, and what each insurer answers. */
import type { CoverageChoice, QuoteDraft, QuoteState } from '@/screens/insurance/quote/requests';
import type { UserService, YesNo } from '@/widget/script/url';
import { registerPendingDecisions } from '../decisions';
import { type Handlers, refuse } from '../handlers';
import { sendToInbox } from '../inbox';
import { md5 } from '../md5';
import { HOUR_MS, DAY_MS } from '../times';
import { getPlate, getVehicles } from '../vehicles';
import { demoGuids, createResettableRows, isIdNumber, type User, users } from '../world';
import { type Insurer, getInsurer, insurerDirectory, getCityInsurers } from './insurers';

/** One insurer's answer to a request for quotes. */
export interface Quote {
  guid: string;
  group: string;
  user: string;
  car: string;
  insurer: Insurer;
  carType: 'PERSON' | 'COM';
  isTrans: YesNo;
  choice: CoverageChoice;
  /** Whether compulsory insurance (交强险) is wanted. */
  jqx: YesNo;
  /** Whether commercial insurance is wanted. */
  fdl: YesNo;
  askedAt: number;
  /** When an automatic quote arrives; `undefined` until it is started. */
  arrivesAt?: number;
  /** The insurer's manual decision, with its price. */
  manualDecision?: { state: QuoteState; price?: string; time: number };
}

export const DEFAULT_COVERAGE: CoverageChoice = {
  csx: 'YES',
  dqx: 'NO',
  szx: 'YES',
  szx_m: '200万',
  sjx: 'YES',
  sjx_m: '5万',
  ckx: 'YES',
  ckx_m: '5万',
  bjmp: 'NO',
  blx: 'NO',
  blx_m: '国产',
  hhx: 'NO',
  hhx_m: '0.2万',
  jjrfb: 'YES',
  zrx: 'NO',
  ssx: 'NO',
  tyx: 'NO',
  zxc: 'NO',
};

type QuoteRequest = Pick<
  Quote,
  'group' | 'user' | 'car' | 'choice' | 'jqx' | 'fdl' | 'carType' | 'isTrans' | 'askedAt'
>;
const createQuotes = (quoteRequest: QuoteRequest, ids: string[], more: Partial<Quote> = {}): Quote[] =>
  ids.map((id, i) => ({
    ...quoteRequest,
    guid: `quote-${quoteRequest.group}-${i + 1}`,
    insurer: getInsurer(id),
    ...more,
  }));

export const quotes = createResettableRows<Quote>(() => {
  const now = Date.now();
  const createRequest = (group: string, msAgo: number): QuoteRequest => ({
    group,
    user: demoGuids.owner,
    car: 'car-1',
    choice: DEFAULT_COVERAGE,
    jqx: 'YES',
    fdl: 'YES',
    carType: 'PERSON',
    isTrans: 'NO',
    askedAt: now - msAgo,
  });
  return [
    ...createQuotes(createRequest('20260001', 2 * HOUR_MS), ['1', '2', '6', '5', '7'], { arrivesAt: now - HOUR_MS }),
    ...createQuotes(createRequest('20250001', 3 * DAY_MS), ['2', '3'], { arrivesAt: now - 2 * DAY_MS }),
  ];
});

/** A car with one of its owners, since cars can be sold. */
type OwnedVehicle = Pick<Quote, 'car' | 'user'>;
/** Car owners' ID cards: the number and pictures of both sides. A car's next owner has to add another. */
export const ownerIdCards = createResettableRows<
  OwnedVehicle & { owner_idcard: string; idcard: string; idcard2: string }
>(() => [
  {
    car: 'car-1',
    user: demoGuids.owner,
    owner_idcard: '510104199203151220',
    idcard: 'card/id-front.png',
    idcard2: 'card/id-back.png',
  },
]);

/** When the quote was or will be made, or if that isn't known yet, when the user asked for it. */
export const getQuoteTime = ({ askedAt, arrivesAt, manualDecision }: Quote) =>
  manualDecision?.time ?? arrivesAt ?? askedAt;
/** Quotes are valid for a day. One that a person still has to make doesn't expire. */
export const isExpired = (quote: Quote) =>
  !(quote.insurer.isManual && !quote.manualDecision) && getQuoteTime(quote) + DAY_MS < Date.now();
export function getQuoteState({ insurer, manualDecision, arrivesAt = Infinity }: Quote): QuoteState {
  if (insurer.isManual) return manualDecision?.state ?? 'WAIT';
  if (arrivesAt > Date.now()) return 'WAIT';
  return insurer.declines ? 'ERR' : 'SUCCESS';
}
export const toSeconds = (ms: number) => Math.floor(ms / 1000);

export const getOwnerName = ({ car, user }: OwnedVehicle) =>
  getVehicles(user).find(({ car_guid }) => car_guid === car)?.owner ||
  users.find(({ guid }) => guid === user)?.name ||
  '';
export const findOwnerIdCard = ({ car, user }: OwnedVehicle) =>
  ownerIdCards.find(one => one.car === car && one.user === user);

function decideByHand(quote: Quote, decision: { state: QuoteState; price?: string }) {
  quote.manualDecision = { ...decision, time: Date.now() };
  const result = decision.price ? '已完成报价，24小时内有效。' : '不予承保。';
  sendToInbox(quote.user, `${quote.insurer.name}对 ${getPlate(quote.car)} ${result}`);
}
registerPendingDecisions('人工报价', () =>
  quotes
    .filter(quote => quote.insurer.isManual && getQuoteState(quote) === 'WAIT')
    .map(quote => ({
      id: quote.guid,
      title: `${quote.insurer.name} ${getPlate(quote.car)}`,
      user: quote.user,
      details: [quote.fdl === 'YES' ? '商业险，一年' : '交强险，一年'],
      buttons: [
        {
          label: '报价',
          ask: '保费（元）',
          act(price) {
            if (!/^\d{1,6}(\.\d{1,2})?$/.test(price) || !Number(price)) return '请填写金额';
            decideByHand(quote, { state: 'SUCCESS', price });
          },
        },
        {
          label: '不承保',
          act() {
            decideByHand(quote, { state: 'ERR' });
          },
        },
      ],
    })),
);

/** Order of the fields in the app's checksum. */
const checksumFields: (keyof CoverageChoice)[] = [
  'csx',
  'dqx',
  'szx',
  'sjx',
  'bjmp',
  'blx',
  'hhx',
  'zrx',
  'ssx',
  'tyx',
  'zxc',
  'szx_m',
  'sjx_m',
  'ckx_m',
  'blx_m',
  'hhx_m',
  'jjrfb',
];
/** A company that owns a car has this in place of an identity card's number. */
const CREDIT_CODE = /^[\dA-HJ-NPQRTUWXY]{18}$/i;
const MAX_INSURERS = 8;
const FIRST_QUOTE_MS = 6000;
const QUOTE_INTERVAL_MS = 5000;

const findOwnVehicle = (guid: string, user?: User) => getVehicles(user?.guid).find(({ car_guid }) => car_guid === guid);
const refuseUnknownVehicle = () => refuse('没有找到这辆车');
let lastGroup = 20260100;

export const quoteHandlers = {
  'Bx/saveModelId': ({ carGuid }, { user }) => {
    const car = findOwnVehicle(carGuid, user);
    if (!car) return refuseUnknownVehicle();
    return car.frame_num ? { is_motion: 'YES' } : refuse('请先完善车辆的行驶证信息');
  },
  'Bx/chooseCityBx': ({ cityCode }) => {
    const list = getCityInsurers(cityCode);
    if (!list.length) return refuse('该城市暂未开通车险报价');
    return {
      list,
      count: list.length,
      num: 5,
      name: 'bxyouxuan',
      content: '<p>本月投保<strong>优选公司</strong>，理赔专员全程协助。</p>',
    };
  },
  'Bx/getBxCom': () => insurerDirectory,
  'Bx/addBxInfo': ({ subBxInfo, carInfo, bxInfo }, { user }) => {
    const draft = JSON.parse(subBxInfo) as QuoteDraft;
    const { chooseJqx: jqx, chooseFdl: fdl } = JSON.parse(carInfo) as Record<'chooseJqx' | 'chooseFdl', YesNo>;
    const choice = JSON.parse(bxInfo) as CoverageChoice;
    const { comList = [], car_guid, carType = 'PERSON', isTrans = 'NO' } = draft;
    if (!user || !findOwnVehicle(car_guid, user)) return refuseUnknownVehicle();
    if (!comList.length || comList.length > MAX_INSURERS) return refuse('请选择保险公司');
    const text = [...checksumFields.map(field => choice[field]), jqx, fdl].join('');
    if (comList.some(({ prvId, check }) => check !== md5(prvId + text))) return refuse('险种信息有误，请重新选择');
    const group = String(++lastGroup);
    quotes.push(
      ...createQuotes(
        { group, user: user.guid, car: car_guid, choice, jqx, fdl, carType, isTrans, askedAt: Date.now() },
        comList.map(({ id }) => id),
      ),
    );
    return { car_guid, group_num: group };
  },
  'Bx/ownerInfo': ({ carGuid }, { user }) => {
    const car = findOwnVehicle(carGuid, user);
    if (!car) return refuseUnknownVehicle();
    const owned = { car: carGuid, user: car.user };
    const { owner_idcard = '', idcard = '', idcard2 = '' } = findOwnerIdCard(owned) ?? {};
    return { car_num: car.car_num, owner: getOwnerName(owned), owner_idcard, idcard, idcard2 };
  },
  'Car/saveOwnerInfo': ({ carGuid, owner_idcard, ...photos }, { user }) => {
    if (!user || !findOwnVehicle(carGuid, user)) return refuseUnknownVehicle();
    if (!isIdNumber(owner_idcard) && !CREDIT_CODE.test(owner_idcard)) return refuse('身份证号不正确');
    const owned = { car: carGuid, user: user.guid };
    const { idcard = '', idcard2 = '' } = { ...findOwnerIdCard(owned), ...photos };
    ownerIdCards.unshift({ ...owned, owner_idcard, idcard, idcard2 });
    return {};
  },
  'Bx/autoQuotes': ({ carGuid, groupNum }, { user }) => {
    const automatic = quotes.filter(
      ({ group, car, insurer, arrivesAt }) => group === groupNum && car === carGuid && !insurer.isManual && !arrivesAt,
    );
    if (!findOwnVehicle(carGuid, user)) return refuseUnknownVehicle();
    automatic.forEach((quote, i) => {
      quote.arrivesAt = Date.now() + FIRST_QUOTE_MS + i * QUOTE_INTERVAL_MS;
    });
    return {};
  },
  'Bx/bxLogList': (_, { user }) => {
    const ownQuotes = quotes.filter(quote => quote.user === user?.guid).toSorted((a, b) => b.askedAt - a.askedAt);
    return {
      list: [...new Set(ownQuotes.map(({ group }) => group))].map(group_num => {
        const groupQuotes = ownQuotes.filter(({ group }) => group === group_num);
        const { car: car_guid, askedAt } = groupQuotes[0]!;
        return {
          car_guid,
          group_num,
          car_num: getPlate(car_guid),
          bao_date: toSeconds(askedAt),
          groupCount: groupQuotes.length,
          bxCom: groupQuotes.map(({ insurer }) => ({ bx_name: insurer.name })),
        };
      }),
    };
  },
  'Bx/groupComList': ({ carGuid, groupNum }, { user }) => {
    const groupQuotes = quotes.filter(
      ({ group, car, user: ownerGuid }) => group === groupNum && car === carGuid && ownerGuid === user?.guid,
    );
    const validQuotes = groupQuotes.filter(quote => !isExpired(quote));
    if (groupQuotes.length && !validQuotes.length) return refuse('报价已过期');
    return {
      list: validQuotes.map(quote => ({
        guid: quote.guid,
        bx_name: quote.insurer.name,
        status: getQuoteState(quote),
        bao_date: toSeconds(getQuoteTime(quote)),
      })),
    };
  },
} satisfies Partial<Handlers<UserService>>;
