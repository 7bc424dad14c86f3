/** The mutual-aid plan Sorbel (互助): its members' cars, their balances and top-ups. */
import Big from 'big.js';
import type { PlanPayType } from '@/screens/mutual-aid/joining/requests';
import type { SrbVehicle } from '@/screens/mutual-aid/plan/requests';
import type { UserService } from '@/widget/script/url';
import { type AidCase, aidCases, OTHER_MEMBERS, getCasesWithSharedCost, calculateShare } from './aid-cases';
import { type Handlers, refuse } from './handlers';
import { calculateBalance, prepareBill, payFromWallet } from './money';
import { notices, planTexts, questions } from './plan-texts';
import { DAY_MS, getTimeDaysAgo, formatDate, formatTime, getTimeText, getDateText } from './times';
import { vehicles, getVehicles } from './vehicles';
import { demoGuids, createResettableRows, type User } from './world';

const OBSERVATION_DAYS = 30;
const countDaysSince = (time: number) => Math.floor((Date.now() - time) / DAY_MS);

/** A vehicle that has joined the mutual-aid plan. */
export interface PlanVehicle {
  car_guid: string;
  joinedAt: number;
  /** Start of the protection; `undefined` during observation. */
  protectedSince?: number;
  /** Whether the user has allowed Alipay to top up automatically. */
  isSigned: boolean;
  photos: string;
  photoState: SrbVehicle['img_status'];
  /** Why the photos were refused. */
  photoRejectionReason: string;
}

const FIRST_PHOTO_MS = 1_764_800_000_000;
const createPhotoNames = (car: string, count: number) =>
  Array.from({ length: count }, (_, i) => `${car}/${FIRST_PHOTO_MS + i * 40_000}${i + 1}.jpg`).join(',');
const NO_PHOTOS = { photos: '', photoState: 'NO', photoRejectionReason: '' } as const;

export const planVehicles = createResettableRows<PlanVehicle>(() => [
  {
    car_guid: 'car-1',
    joinedAt: getTimeDaysAgo(236),
    protectedSince: getTimeDaysAgo(206),
    isSigned: true,
    photos: createPhotoNames('car-1', 9),
    photoState: 'YES',
    photoRejectionReason: '',
  },
  { car_guid: 'car-2', joinedAt: getTimeDaysAgo(5), isSigned: false, ...NO_PHOTOS },
  {
    car_guid: 'car-5',
    joinedAt: getTimeDaysAgo(96),
    protectedSince: getTimeDaysAgo(66),
    isSigned: false,
    photos: createPhotoNames('car-5', 8),
    photoState: 'YES',
    photoRejectionReason: '',
  },
  {
    car_guid: 'car-6',
    joinedAt: getTimeDaysAgo(15),
    isSigned: false,
    photos: createPhotoNames('car-6', 8),
    photoState: 'FAIL',
    photoRejectionReason: '左后方照片没有拍到车牌，右侧面照片光线过暗，请重新拍摄。',
  },
  {
    car_guid: 'car-7',
    joinedAt: getTimeDaysAgo(12),
    isSigned: true,
    photos: createPhotoNames('car-7', 8),
    photoState: 'WAIT',
    photoRejectionReason: '',
  },
]);
export const findPlanVehicle = (guid: string) => planVehicles.find(({ car_guid }) => car_guid === guid);
export const getPlanVehicles = (user?: User) =>
  getVehicles(user?.guid).flatMap(({ car_guid }) => findPlanVehicle(car_guid) ?? []);

/** Starts the protection after the observation, if the photos were accepted. */
function startProtectionIfDue(car: PlanVehicle) {
  const observationEnd = car.joinedAt + OBSERVATION_DAYS * DAY_MS;
  if (!car.protectedSince && car.photoState === 'YES' && Date.now() >= observationEnd)
    car.protectedSince = observationEnd;
}

interface Recharge {
  car_guid: string;
  money: string;
  payType: PlanPayType;
  time: string;
}
/** Top-ups of vehicles, each user's oldest first. */
const recharges = createResettableRows<Recharge>(() => [
  { car_guid: 'car-1', money: '9.90', payType: 'WX', time: getTimeText(236) },
  { car_guid: 'car-1', money: '29.90', payType: 'ALI', time: getTimeText(96) },
  { car_guid: 'car-2', money: '9.90', payType: 'ALI', time: getTimeText(5) },
  { car_guid: 'car-5', money: '3.00', payType: 'WX', time: getTimeText(96) },
  { car_guid: 'car-6', money: '9.90', payType: 'WX', time: getTimeText(15) },
  { car_guid: 'car-7', money: '29.90', payType: 'ALI', time: getTimeText(12) },
]);
export const addPlanRecharge = (car_guid: string, money: string | number, payType: string) =>
  recharges.push({ car_guid, money: new Big(money).toFixed(2), payType: payType as PlanPayType, time: getTimeText() });
export const sumAmounts = (amounts: (string | Big)[]) =>
  amounts.reduce<Big>((total, amount) => total.plus(amount), new Big(0));

/** Amount that these cars gave to a claim: a share for each protected car, except the claimant's own. */
export const sumVehicleShares = (one: AidCase, cars: PlanVehicle[]) =>
  calculateShare(one).times(
    cars.filter(
      ({ car_guid, protectedSince = Infinity }) =>
        (!one.user || getVehicleOwnerGuid(car_guid) !== one.user) && formatTime(protectedSince) < one.assessedAt,
    ).length,
  );
/** A vehicle's balance: top-ups minus shares of claims. */
export const calculatePlanBalance = (car: PlanVehicle) =>
  sumAmounts(recharges.filter(({ car_guid }) => car_guid === car.car_guid).map(({ money }) => money)).minus(
    sumAmounts(getCasesWithSharedCost().map(one => sumVehicleShares(one, [car]))),
  );

/** Yuan paid by plan members who aren't in `users`. */
const OTHERS_PAID_YUAN = 402_310;
const sumAllShares = (one: AidCase) =>
  calculateShare(one).times(OTHER_MEMBERS).plus(sumVehicleShares(one, planVehicles));
export const countPeopleInPlan = () =>
  OTHER_MEMBERS +
  new Set(vehicles.filter(({ user, car_guid }) => user && findPlanVehicle(car_guid)).map(({ user }) => user)).size;
/** Yuan that the plan has shared out and that remain, at a time such as 2026-12-08 09:05:03. */
export const calculatePlanFunds = (until = getTimeText()) => {
  const sharedOut = sumAmounts(
    getCasesWithSharedCost()
      .filter(({ assessedAt }) => assessedAt <= until)
      .map(sumAllShares),
  );
  return {
    sharedOut,
    remaining: sumAmounts(recharges.filter(({ time }) => time <= until).map(({ money }) => money))
      .plus(OTHERS_PAID_YUAN)
      .minus(sharedOut),
  };
};

/** Members are warned below this balance. */
const LOW_BALANCE_YUAN = 2;
function toSrbVehicle({ car_guid, car_num }: { car_guid: string; car_num: string }): SrbVehicle {
  const car = findPlanVehicle(car_guid);
  if (!car)
    return {
      car_num,
      car_guid,
      status: 'noensure',
      day: 0,
      money: '0.00',
      is_tip: 'NO',
      tip: '',
      img_status: 'NO',
      is_sign: 'NO',
      join_time: '',
    };
  startProtectionIfDue(car);
  const since = car.protectedSince;
  const money = calculatePlanBalance(car);
  return {
    car_num,
    car_guid,
    status: since ? 'ensure' : 'observe',
    day: since ? countDaysSince(since) : Math.max(0, OBSERVATION_DAYS - countDaysSince(car.joinedAt)),
    money: money.toFixed(2),
    is_tip: money.lt(LOW_BALANCE_YUAN) ? 'YES' : 'NO',
    tip: '余额较低，请及时充值',
    img_status: car.photoState,
    is_sign: car.isSigned ? 'YES' : 'NO',
    join_time: formatDate(car.joinedAt),
  };
}

/** Users with automatic top-up from the wallet. */
const usersWithAutoTopUp = createResettableRows<string>(() => [demoGuids.owner]);

const MIN_RECHARGE_YUAN = '9.9';
const payWays: Record<string, string> = { WX: 'WXPAY', ALI: 'ALIPAY', ZOVA: 'BAGEPAY' };
export const toPayWay = (payType: string) => payWays[payType] ?? 'BAGEPAY';

const PUBLISHED_CASES = 4;
const getPublishedCases = () =>
  aidCases
    .filter(({ status }) => status === 'END')
    .slice(-PUBLISHED_CASES)
    .map(one => ({
      car_num: `${one.car_num.slice(0, 4)}***`,
      join_time: getDateText(one.join_day),
      danger_time: one.time.slice(0, 10),
      danger_addr: one.place,
      user_positon: one.part,
      business_comname: one.shop,
      business_image: 'shop/1.png',
    }));

export const planHandlers = {
  'Nrepair/index': (_, { user }) => ({
    is_can_apply: getPlanVehicles(user).length ? 'YES' : 'NO',
    banner: 'banner/小擦小挂 大家分担.png',
    join_num: countPeopleInPlan(),
    remain_totalmoney: calculatePlanFunds().remaining.toFixed(2),
    hz_num: getCasesWithSharedCost().length,
    yunying_day: 1268,
    wen_an: { ...planTexts, hzal: getPublishedCases() },
  }),
  'Nrepair/problem': () => questions,
  'Nrepair/word': () => notices,
  'REPAIR/my': (_, { user }) => {
    const ownVehicles = getPlanVehicles(user);
    return {
      name: user?.name ?? '',
      header: user?.header ?? '',
      is_join: ownVehicles.length ? 'YES' : 'NO',
      join_day: Math.max(0, ...ownVehicles.map(({ joinedAt }) => countDaysSince(joinedAt))),
      car_list: ownVehicles.length ? getVehicles(user?.guid).map(toSrbVehicle) : [],
    };
  },
  'repair/is_low_one': (_, { user }) => ({
    is_low_one: getPlanVehicles(user).some(car => calculatePlanBalance(car).lt(LOW_BALANCE_YUAN)) ? 'YES' : 'NO',
  }),

  'REPAIR/car_numlist': (_, { user }) => ({
    zova_money: calculateBalance(user, 'wallet').toFixed(2),
    car_list: getVehicles(user?.guid).map(({ car_guid }) => ({ car_guid, low_money: MIN_RECHARGE_YUAN })),
  }),
  'REPAIR/create_order': ({ car_guid, money, pay_type, is_kou, is_first }, { user }) => {
    const vehicle = getVehicles(user?.guid).find(one => one.car_guid === car_guid);
    if (!user || !vehicle) return refuse('没有找到这辆车');
    if (!/^\d+(\.\d{1,2})?$/.test(money) || Number(money) < Number(MIN_RECHARGE_YUAN))
      return refuse(`最少充值${MIN_RECHARGE_YUAN}元`);
    if (is_first === 'YES' && findPlanVehicle(car_guid)) return refuse('该车辆已经加入Sorbel');
    if (is_first !== 'YES' && !findPlanVehicle(car_guid)) return refuse('该车辆还没有加入Sorbel');
    return prepareBill(
      user,
      {
        amount: money,
        name: 'Sorbel充值',
        goodsCode: 'SRB',
        onPaid() {
          if (!findPlanVehicle(car_guid)) {
            planVehicles.push({ car_guid, joinedAt: Date.now(), isSigned: false, ...NO_PHOTOS });
            if (is_kou === 'YES' && !usersWithAutoTopUp.includes(user.guid)) usersWithAutoTopUp.push(user.guid);
          }
          addPlanRecharge(car_guid, money, pay_type);
        },
      },
      toPayWay(pay_type),
    );
  },
  'REPAIR/zova_pay': ({ order_num, pwd }, { user }) => {
    if (!user) return refuse('请先登录');
    if (user.payPassword !== pwd) return refuse('支付密码不正确');
    const reason = payFromWallet(user, order_num);
    return reason ? refuse(reason) : {};
  },
  'REPAIR/cz_log': (_, { user }) => {
    const plates = new Map(getVehicles(user?.guid).map(({ car_guid, car_num }) => [car_guid, car_num]));
    return {
      list: recharges
        .filter(({ car_guid }) => plates.has(car_guid))
        .reverse()
        .map(({ car_guid, money, payType, time }) => ({
          car_num: plates.get(car_guid)!,
          ct_time_str: time,
          money,
          pay_type: payType,
        })),
    };
  },
  'REPAIR/kousel': (_, { user }) => ({ is_kou: user && usersWithAutoTopUp.includes(user.guid) ? 'YES' : 'NO' }),
  'REPAIR/kouupd': (_, { user }) => {
    if (!user) return refuse('请先登录');
    const index = usersWithAutoTopUp.indexOf(user.guid);
    if (index < 0) usersWithAutoTopUp.push(user.guid);
    else usersWithAutoTopUp.splice(index, 1);
    return {};
  },
} satisfies Partial<Handlers<UserService>>;

export const getVehicleOwnerGuid = (guid: string) => vehicles.find(({ car_guid }) => car_guid === guid)?.user ?? '';
