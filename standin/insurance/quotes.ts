import { createHash } from 'node:crypto';
import type { CoverageChoice, QuoteDraft, QuoteState, YesNo } from '@/screens/insurance/quote/requests';
import type { UserService } from '@/widget/script/url';
import { type Answers, refuse } from '../answers';
import { decidable } from '../decisions';
import { type Insurer, insurerById, insurerDirectory, insurersIn } from './insurers';
import { vehicles, vehiclesOf } from '../vehicles';
import { accounts, table, type User, users } from '../world';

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
  jqx: YesNo;
  fdl: YesNo;
  askedAt: number;
  /** When an automatic quote arrives; nothing while nobody has started it. */
  arrives?: number;
  /** What a person has decided, and the price that they named. */
  decided?: { state: QuoteState; price?: string };
}

const HOUR_MS = 3_600_000, DAY_MS = 24 * HOUR_MS;
export const usualChoice: CoverageChoice = {
  csx: 'YES', dqx: 'NO', szx: 'YES', szx_m: '200万', sjx: 'YES', sjx_m: '5万', ckx: 'YES', ckx_m: '5万', bjmp: 'NO',
  blx: 'NO', blx_m: '国产', hhx: 'NO', hhx_m: '0.2万', jjrfb: 'YES', zrx: 'NO', ssx: 'NO', tyx: 'NO', zxc: 'NO',
};

type Known = Pick<Quote, 'group' | 'user' | 'car' | 'choice' | 'jqx' | 'fdl' | 'carType' | 'isTrans' | 'askedAt'>;
const quotesBy = (known: Known, ids: string[], more: Partial<Quote> = {}): Quote[] =>
  ids.map((id, i) => ({ ...known, guid: `quote-${known.group}-${i + 1}`, insurer: insurerById(id), ...more }));

export const quotes = table<Quote>(() => {
  const now = Date.now();
  const request = (group: string, ms: number): Known => ({
    group, user: accounts.owner, car: 'car-1', choice: usualChoice, jqx: 'YES', fdl: 'YES', carType: 'PERSON', isTrans: 'NO', askedAt: now - ms,
  });
  return [
    ...quotesBy(request('20260001', 2 * HOUR_MS), ['1', '2', '6', '5', '7'], { arrives: now - HOUR_MS }),
    ...quotesBy(request('20250001', 3 * DAY_MS), ['2', '3'], { arrives: now - 2 * DAY_MS }),
  ];
});

/** A car, and whose it is or was then. */
type Owned = Pick<Quote, 'car' | 'user'>;
/** The owners' identities, for the cars of which they are on file. Who has the car next gives their own. */
export const identities = table<Owned & { owner_idcard: string; idcard: string; idcard2: string }>(() => [
  { car: 'car-1', user: accounts.owner, owner_idcard: '510104199203151220', idcard: 'card/id-front.png', idcard2: 'card/id-back.png' },
]);

export const isExpired = ({ askedAt }: Quote) => askedAt + DAY_MS < Date.now();
export function stateOf({ insurer, decided, arrives = Infinity }: Quote): QuoteState {
  if (insurer.byHand) return decided?.state ?? 'WAIT';
  if (arrives > Date.now()) return 'WAIT';
  return insurer.declines ? 'ERR' : 'SUCCESS';
}
export const seconds = (ms: number) => Math.floor(ms / 1000);

export const plateOf = (car: string) => vehicles.find(({ car_guid }) => car_guid === car)?.car_num ?? '';
export const ownerOf = ({ car, user }: Owned) =>
  vehiclesOf(user).find(({ car_guid }) => car_guid === car)?.owner || users.find(({ guid }) => guid === user)?.name || '';
export const identityOf = ({ car, user }: Owned) => identities.find(one => one.car === car && one.user === user);

decidable('人工报价', () => quotes.filter(quote => quote.insurer.byHand && stateOf(quote) === 'WAIT' && !isExpired(quote)).map(quote => ({
  id: quote.guid,
  title: `${quote.insurer.name} ${plateOf(quote.car)}`,
  details: [quote.fdl === 'YES' ? '商业险，一年' : '交强险，一年'],
  buttons: [
    {
      label: '报价', ask: '保费（元）',
      act(price) {
        if (!/^\d{1,6}(\.\d{1,2})?$/.test(price) || !Number(price)) return '请填写金额';
        quote.decided = { state: 'SUCCESS', price };
      },
    },
    { label: '不承保', act() { quote.decided = { state: 'ERR' }; } },
  ],
})));

const md5 = (text: string) => createHash('md5').update(text).digest('hex');
/** In this order the app puts together what it has chosen. */
const checked: (keyof CoverageChoice)[] = [
  'csx', 'dqx', 'szx', 'sjx', 'bjmp', 'blx', 'hhx', 'zrx', 'ssx', 'tyx', 'zxc', 'szx_m', 'sjx_m', 'ckx_m', 'blx_m', 'hhx_m', 'jjrfb',
];
const MOST = 8;
const FIRST_MS = 6000, NEXT_MS = 5000;
const IDENTITY = /^[1-9]\d{16}[\dXx]$/;

const ownCar = (guid: string, user?: User) => vehiclesOf(user?.guid).find(({ car_guid }) => car_guid === guid);
const notYours = () => refuse('没有找到这辆车');
let lastGroup = 20260100;

export const quoteAnswers = {
  'Bx/saveModelId': ({ carGuid }, { user }) => {
    const car = ownCar(carGuid, user);
    if (!car) return notYours();
    return car.frame_num ? { is_motion: 'YES' } : refuse('请先完善车辆的行驶证信息');
  },
  'Bx/chooseCityBx': ({ cityCode }) => {
    const list = insurersIn(cityCode);
    return list.length
      ? { list, count: list.length, num: 5, name: 'bxyouxuan', content: '<p>本月投保<strong>优选公司</strong>，理赔专员全程协助。</p>' }
      : refuse('该城市暂未开通车险报价');
  },
  'Bx/getBxCom': () => insurerDirectory,
  'Bx/addBxInfo': ({ subBxInfo, carInfo, bxInfo }, { user }) => {
    const draft = JSON.parse(subBxInfo) as QuoteDraft;
    const { chooseJqx: jqx, chooseFdl: fdl } = JSON.parse(carInfo) as Record<'chooseJqx' | 'chooseFdl', YesNo>;
    const choice = JSON.parse(bxInfo) as CoverageChoice;
    const { comList = [], car_guid, carType = 'PERSON', isTrans = 'NO' } = draft;
    if (!user || !ownCar(car_guid, user)) return notYours();
    if (!comList.length || comList.length > MOST) return refuse('请选择保险公司');
    const text = [...checked.map(field => choice[field]), jqx, fdl].join('');
    if (comList.some(({ prvId, check }) => check !== md5(prvId + text))) return refuse('险种信息有误，请重新选择');
    const group = String(++lastGroup);
    quotes.push(...quotesBy({ group, user: user.guid, car: car_guid, choice, jqx, fdl, carType, isTrans, askedAt: Date.now() }, comList.map(({ id }) => id)));
    return { car_guid, group_num: group };
  },
  'Bx/ownerInfo': ({ carGuid }, { user }) => {
    const car = ownCar(carGuid, user);
    if (!car) return notYours();
    const owned = { car: carGuid, user: car.user };
    const { owner_idcard = '', idcard = '', idcard2 = '' } = identityOf(owned) ?? {};
    return { car_num: car.car_num, owner: ownerOf(owned), owner_idcard, idcard, idcard2 };
  },
  'Car/saveOwnerInfo': ({ carGuid, owner_idcard, idcard = '', idcard2 = '' }, { user }) => {
    if (!user || !ownCar(carGuid, user)) return notYours();
    if (!IDENTITY.test(owner_idcard)) return refuse('身份证号不正确');
    identities.unshift({ car: carGuid, user: user.guid, owner_idcard, idcard, idcard2 });
    return {};
  },
  'Bx/autoQuotes': ({ carGuid, groupNum }, { user }) => {
    const automatic = quotes.filter(({ group, car, insurer, arrives }) => group === groupNum && car === carGuid && !insurer.byHand && !arrives);
    if (!ownCar(carGuid, user)) return notYours();
    automatic.forEach((quote, i) => { quote.arrives = Date.now() + FIRST_MS + i * NEXT_MS; });
    return {};
  },
  'Bx/bxLogList': (_, { user }) => {
    const own = quotes.filter(quote => quote.user === user?.guid).toSorted((a, b) => b.askedAt - a.askedAt);
    return {
      list: [...new Set(own.map(({ group }) => group))].map(group_num => {
        const asked = own.filter(({ group }) => group === group_num);
        const { car: car_guid, askedAt } = asked[0]!;
        return { car_guid, group_num, car_num: plateOf(car_guid), bao_date: seconds(askedAt), groupCount: asked.length, bxCom: asked.map(({ insurer }) => ({ bx_name: insurer.name })) };
      }),
    };
  },
  'Bx/groupComList': ({ carGuid, groupNum }, { user }) => {
    const asked = quotes.filter(({ group, car, user: whose }) => group === groupNum && car === carGuid && whose === user?.guid);
    if (asked.some(isExpired)) return refuse('报价已过期');
    return { list: asked.map(quote => ({ guid: quote.guid, bx_name: quote.insurer.name, status: stateOf(quote), bao_date: seconds(quote.askedAt) })) };
  },
} satisfies Partial<Answers<UserService>>;
