import Big from 'big.js';
import type { SrbVehicle } from '@/screens/mutual-aid/plan/requests';
import type { PlanPayType } from '@/screens/mutual-aid/joining/requests';
import type { UserService } from '@/widget/script/url';
import { type Answers, refuse } from './answers';
import { type AidCase, cases, MEMBERS, sharedCases, shareOf } from './cases';
import { balance, charge, hasPaid, payFromWallet, timeText } from './money';
import { notices, planTexts, questions } from './plan-texts';
import { vehicles, vehiclesOf } from './vehicles';
import { accounts, table, type User } from './world';

const DAY_MS = 86_400_000;
const OBSERVATION_DAYS = 30;
const daysSince = (time: number) => Math.floor((Date.now() - time) / DAY_MS);
const daysAgo = (days: number) => Date.now() - days * DAY_MS;

/** A vehicle that has joined the mutual-aid plan. */
export interface PlanCar {
  car_guid: string;
  joined: number;
  /** When its protection began; none yet while it is observed. */
  protectedSince?: number;
  isSigned: boolean;
  photos: string;
  photoState: SrbVehicle['img_status'];
  /** Why the photos were refused. */
  photoFault: string;
}

const TAKEN = 1_764_800_000_000;
const photosOf = (car: string, count: number) => Array.from({ length: count }, (_, i) => `${car}/${TAKEN + i * 40_000}${i + 1}.jpg`).join(',');
const unseen = { photos: '', photoState: 'NO', photoFault: '' } as const;

export const planCars = table<PlanCar>(() => [
  { car_guid: 'car-1', joined: daysAgo(236), protectedSince: daysAgo(206), isSigned: true, photos: photosOf('car-1', 9), photoState: 'YES', photoFault: '' },
  { car_guid: 'car-2', joined: daysAgo(5), isSigned: false, ...unseen },
  { car_guid: 'car-5', joined: daysAgo(96), protectedSince: daysAgo(66), isSigned: false, photos: photosOf('car-5', 8), photoState: 'YES', photoFault: '' },
  { car_guid: 'car-6', joined: daysAgo(15), isSigned: false, photos: photosOf('car-6', 8), photoState: 'FAIL', photoFault: '左后方照片没有拍到车牌，右侧面照片光线过暗，请重新拍摄。' },
  { car_guid: 'car-7', joined: daysAgo(12), isSigned: true, photos: photosOf('car-7', 8), photoState: 'WAIT', photoFault: '' },
]);
export const planCar = (guid: string) => planCars.find(({ car_guid }) => car_guid === guid);
export const planCarsOf = (user?: User) => vehiclesOf(user?.guid).flatMap(({ car_guid }) => planCar(car_guid) ?? []);

/** The protection begins by itself after the observation, if the photos are good. */
function protectionOf(car: PlanCar) {
  const end = car.joined + OBSERVATION_DAYS * DAY_MS;
  if (!car.protectedSince && car.photoState === 'YES' && Date.now() >= end) car.protectedSince = end;
  return car.protectedSince;
}

interface Recharge { car_guid: string; money: string; way: PlanPayType; time: string }
/** All that was paid for vehicles, the oldest first. */
const recharges = table<Recharge>(() => [
  { car_guid: 'car-1', money: '9.90', way: 'WX', time: timeText(236) },
  { car_guid: 'car-1', money: '29.90', way: 'ALI', time: timeText(96) },
  { car_guid: 'car-2', money: '9.90', way: 'ALI', time: timeText(5) },
  { car_guid: 'car-5', money: '29.90', way: 'WX', time: timeText(96) },
  { car_guid: 'car-6', money: '9.90', way: 'WX', time: timeText(15) },
  { car_guid: 'car-7', money: '29.90', way: 'ALI', time: timeText(12) },
]);
export const recharge = (car_guid: string, money: string | number, way: string) => recharges.push({ car_guid, money: new Big(money).toFixed(2), way: way as PlanPayType, time: timeText() });
export const sum = (amounts: (string | Big)[]) => amounts.reduce<Big>((total, amount) => total.plus(amount), new Big(0));

/** What these cars gave to a case: a share for each that was protected then, unless the case is its owner's. */
export const shareOfMember = (one: AidCase, cars: PlanCar[]) =>
  shareOf(one).times(cars.filter(({ car_guid, protectedSince = Infinity }) => (!one.user || ownerOf(car_guid) !== one.user) && timeText((Date.now() - protectedSince) / DAY_MS) < one.assessed).length);
/** What is left of all that was paid for a vehicle. */
export const balanceOf = (car: PlanCar) =>
  sum(recharges.filter(({ car_guid }) => car_guid === car.car_guid).map(({ money }) => money)).minus(sum(sharedCases().map(one => shareOfMember(one, [car]))));

/** What the members outside this small world have paid for their cars. */
const OTHERS_PAID = 402_310;
const shareOfAll = (one: AidCase) => shareOf(one).times(MEMBERS).plus(shareOfMember(one, planCars));
/** How many people have joined. */
export const memberCount = () => MEMBERS + new Set(vehicles.filter(({ user, car_guid }) => user && planCar(car_guid)).map(({ user }) => user)).size;
/** The plan's money on a day, which is a time such as 2026-12-08 09:05:03. */
export const pool = (day = timeText()) => {
  const given = sum(sharedCases().filter(({ assessed }) => assessed <= day).map(shareOfAll));
  return { given, left: sum(recharges.filter(({ time }) => time <= day).map(({ money }) => money)).plus(OTHERS_PAID).minus(given) };
};

/** Below this the member is told. */
const LOW = 10;
function rowOf({ car_guid, car_num }: { car_guid: string; car_num: string }): SrbVehicle {
  const car = planCar(car_guid);
  if (!car) return { car_num, car_guid, status: 'noensure', day: 0, money: '0.00', is_tip: 'NO', tip: '', img_status: 'NO', is_sign: 'NO', join_time: '' };
  const since = protectionOf(car);
  const money = balanceOf(car);
  return {
    car_num, car_guid, status: since ? 'ensure' : 'observe', day: since ? daysSince(since) : Math.max(0, OBSERVATION_DAYS - daysSince(car.joined)), money: money.toFixed(2),
    is_tip: money.lt(LOW) ? 'YES' : 'NO', tip: '余额较低，请及时充值', img_status: car.photoState, is_sign: car.isSigned ? 'YES' : 'NO', join_time: timeText((Date.now() - car.joined) / DAY_MS).slice(0, 10),
  };
}

/** Users whose wallet tops low balances up. */
const deducting = table<string>(() => [accounts.owner]);

const LEAST = '9.9';
const ways: Record<string, string> = { WX: 'WXPAY', ALI: 'ALIPAY', ZOVA: 'BAGEPAY' };
export const wayOf = (payType: string) => ways[payType] ?? 'BAGEPAY';

const TOLD = 4;
const toldCases = () => cases.filter(({ status }) => status === 'END').slice(-TOLD).map(one => ({
  car_num: `${one.car_num.slice(0, 4)}***`, join_time: timeText(one.join_day).slice(0, 10), danger_time: one.time.slice(0, 10), danger_addr: one.place, user_positon: one.part, business_comname: one.shop, business_image: 'shop/1.png',
}));

export const planAnswers = {
  'Nrepair/index': (_, { user }) => ({
    is_can_apply: planCarsOf(user).length ? 'YES' : 'NO', banner: 'banner/小擦小挂 大家分担.png', join_num: memberCount(), remain_totalmoney: pool().left.toFixed(2), hz_num: sharedCases().length, yunying_day: 1268,
    wen_an: { ...planTexts, hzal: toldCases() },
  }),
  'Nrepair/problem': () => questions,
  'Nrepair/word': () => notices,
  'REPAIR/my': (_, { user }) => {
    const own = planCarsOf(user);
    return {
      name: user?.name ?? '', header: user?.header ?? '', is_join: own.length ? 'YES' : 'NO', join_day: Math.max(0, ...own.map(({ joined }) => daysSince(joined))),
      car_list: own.length ? vehiclesOf(user?.guid).map(rowOf) : [],
    };
  },
  'repair/is_low_one': (_, { user }) => ({ is_low_one: planCarsOf(user).some(car => balanceOf(car).lt(LOW)) ? 'YES' : 'NO' }),

  'REPAIR/car_numlist': (_, { user }) => ({
    zova_money: balance(user, 'wallet').toFixed(2), car_list: vehiclesOf(user?.guid).map(({ car_guid }) => ({ car_guid, low_money: LEAST })),
  }),
  'REPAIR/create_order': ({ car_guid, money, pay_type, is_kou, is_first, orderNum }, { user }) => {
    const vehicle = vehiclesOf(user?.guid).find(one => one.car_guid === car_guid);
    if (!user || !vehicle) return refuse('没有找到这辆车');
    if (hasPaid(user, orderNum)) return refuse('订单已支付');
    if (!/^\d+(\.\d{1,2})?$/.test(money) || Number(money) < Number(LEAST)) return refuse(`最少充值${LEAST}元`);
    if (is_first === 'YES' && planCar(car_guid)) return refuse('该车辆已经加入Sorbel');
    if (is_first !== 'YES' && !planCar(car_guid)) return refuse('该车辆还没有加入Sorbel');
    return charge(user, {
      amount: money, name: 'Sorbel充值', goods: 'SRB', number: orderNum,
      settle() {
        if (!planCar(car_guid)) {
          planCars.push({ car_guid, joined: Date.now(), isSigned: false, ...unseen });
          if (is_kou === 'YES' && !deducting.includes(user.guid)) deducting.push(user.guid);
        }
        recharge(car_guid, money, pay_type);
      },
    }, wayOf(pay_type));
  },
  'REPAIR/zova_pay': ({ order_num, pwd }, { user }) => {
    if (!user) return refuse('请先登录');
    if (user.payPassword !== pwd) return refuse('支付密码不正确');
    const reason = payFromWallet(user, order_num);
    return reason ? refuse(reason) : {};
  },
  'REPAIR/cz_log': (_, { user }) => {
    const plates = new Map(vehiclesOf(user?.guid).map(({ car_guid, car_num }) => [car_guid, car_num]));
    return { list: recharges.filter(({ car_guid }) => plates.has(car_guid)).reverse().map(({ car_guid, money, way, time }) => ({ car_num: plates.get(car_guid)!, ct_time_str: time, money, pay_type: way })) };
  },
  'REPAIR/kousel': (_, { user }) => ({ is_kou: user && deducting.includes(user.guid) ? 'YES' : 'NO' }),
  'REPAIR/kouupd': (_, { user }) => {
    if (!user) return refuse('请先登录');
    const place = deducting.indexOf(user.guid);
    if (place < 0) deducting.push(user.guid); else deducting.splice(place, 1);
    return {};
  },
} satisfies Partial<Answers<UserService>>;

export const plateOf = (guid: string) => vehicles.find(({ car_guid }) => car_guid === guid)?.car_num ?? '';
export const ownerOf = (guid: string) => vehicles.find(({ car_guid }) => car_guid === guid)?.user ?? '';
