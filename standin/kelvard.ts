import { createHash } from 'node:crypto';
import type { AlarmSwitch, DriveBehaviourReport, DrivingScore, Harsh, ObdPlace, ObdTripRecord, TravelCarItem } from '@/screens/vehicles/kelvard/requests';
import type { UserService } from '@/widget/script/url';
import { type Answers, refuse } from './answers';
import { balance, charge, timeText } from './money';
import { countOfVehicles, followVehicles, recordOf, type Vehicle, vehicles, vehiclesOf } from './vehicles';
import { accounts, codeIsRight, table, type User, users } from './world';

/** A device with what is printed on its box, whose it is, until when its plan is paid, and for how many days in all. */
export interface Device { number: string; code: string; user: string; order: string; bought: string; /** When; empty while it is in no car. */ bound: string; paidUntil: number; paidDays: number }
const DAY = 86_400_000, YEAR_DAYS = 365;
const device = (number: string, user: string, boundDays: number, leftDays: number): Device => ({
  number, code: number.slice(-4), user, order: user && `SC${number.slice(-8)}`, bought: timeText(boundDays + 5).slice(0, 10), bound: timeText(boundDays), paidUntil: Date.now() + leftDays * DAY, paidDays: boundDays + leftDays,
});
/** The last two lie in their boxes; the second of them asks for its plan first. */
export const devices = table<Device>(() => [
  device('860411082301', accounts.owner, 163, 202),
  device('860407041901', accounts.partner, 140, 225),
  device('860403110904', accounts.merchant, 370, -5),
  { ...device('860412230011', accounts.owner, 0, YEAR_DAYS), bound: '' },
  { ...device('860412230022', '', 0, 0), bound: '' },
]);
/** Those that are still in their boxes. */
export const boxes = () => devices.filter(({ number }) => !carOf(number)).map(({ number, code }) => ({ number, code }));
/** Puts a device that was bought among the user's. */
export function deliverDevice(user: string, order: string) {
  const number = `8604${String(Date.now() + devices.length).slice(-8)}`;
  devices.push({ ...device(number, user, 0, YEAR_DAYS), order, bound: '' });
}
const shops: ((user: string) => number)[] = [];
/** A shop says how many devices a user has paid for that it has yet to send. */
export const countUnsent = (count: typeof shops[number]) => { shops.push(count); };
/** The devices of an order have gone back to the shop, which sends the money, or others in exchange. */
export function takeBackDevices(order: string, isExchange: boolean) {
  const returned = devices.filter(one => one.order === order);
  for (const one of returned) {
    const car = carOf(one.number);
    if (car) car.obd = 'NO';
    devices.splice(devices.indexOf(one), 1);
  }
  if (isExchange) for (const { user } of returned) deliverDevice(user, order);
}

const PLAN = '120.00';
/** After so many kilometres a car needs its care again. */
const CARE_KM = 5000;
const carOf = (number: string) => vehicles.find(({ obd }) => obd === number);
/** Nobody else's. What belonged to a closed account is free again. */
const isFree = ({ user: owner }: Device, user: User) => owner === user.guid || !users.some(({ guid }) => guid === owner);
const own = (number: string, user?: User) => devices.find(one => one.number === number && one.user === user?.guid);
const ownCar = (guid: string, user?: User) => vehiclesOf(user?.guid).find(({ car_guid }) => car_guid === guid);
const isBound = ({ obd }: Vehicle) => obd !== 'NO';
/** Each device that was bought and is in no car yet waits for one without, in the order of the user's list. */
function stateOf(car: Vehicle) {
  if (isBound(car)) return car.obd;
  const waiting = shops.reduce((sum, count) => sum + count(car.user), devices.filter(({ number, user }) => user === car.user && !carOf(number)).length);
  return vehiclesOf(car.user).filter(one => !isBound(one)).indexOf(car) < waiting ? 'YES' : 'NO';
}
const lapsed = (number: string) => (devices.find(one => one.number === number)?.paidUntil ?? 0) < Date.now();
const unknown = () => refuse('没有找到该设备');

const CENTRE = { lat: 30.572, lon: 104.066 };
const ROUND_MS = 12 * 60_000, ROUND_DEGREES = 0.012;
/** The cars drive their round through the city by the clock. */
function placeAt(time: number, offset = 0): ObdPlace {
  const angle = (time % ROUND_MS) / ROUND_MS * 2 * Math.PI + offset;
  return { lat: Number((CENTRE.lat + ROUND_DEGREES * Math.sin(angle)).toFixed(6)), lon: Number((CENTRE.lon + 1.3 * ROUND_DEGREES * Math.cos(angle)).toFixed(6)) };
}
const offsetOf = (car: Vehicle) => Number(car.id);

const travelCar = (vehicle: Vehicle): TravelCarItem => {
  const { picture, ...car } = recordOf(vehicle);
  const bound = isBound(vehicle);
  return { ...car, car_logo: picture, isRenew: bound && lapsed(car.obd) ? 'YES' : 'NO', ...bound ? placeAt(Date.now(), Number(car.id)) : { lon: '', lat: '' } };
};

/** Trips that were deleted. */
const deleted = table<string>(() => []);
const clock = (minutes: number) => `${String(Math.floor(minutes / 60)).padStart(2, '0')}:${String(minutes % 60).padStart(2, '0')}`;
const seed = (text: string) => createHash('md5').update(text).digest()[0]!;
const minutesOf = (day: number, i = 0) => 18 + (day + i * 7) % 25;
const METRES_A_MINUTE = 610;
type Trip = ObdTripRecord & { points: number };
/** A day's trips since the device is in the car, always the same. Two days ago the car stood still. */
function tripsOn(number: string, date: string): Trip[] {
  const since = devices.find(one => one.number === number)?.bound;
  const start = new Date(date).setHours(0, 0, 0, 0);
  const ago = Math.round((new Date().setHours(0, 0, 0, 0) - start) / DAY);
  if (!since || Number.isNaN(ago) || ago < 0 || ago === 2) return [];
  const day = Math.floor(start / DAY);
  return [15, 480, 745, 1105].slice(0, 4 - day % 2).map((minute, i) => {
    const lasts = minutesOf(day, i);
    const [from, to] = [start + minute * 60_000, start + (minute + lasts) * 60_000];
    return {
      route_id: `${number}-${day}-${i}`, fir_t: clock(minute), die_t: clock(minute + lasts), fir_time: String(from), die_time: String(to), miles: lasts * METRES_A_MINUTE,
      acc: [placeAt(from), placeAt(to)], points: i === 3 ? 1 : lasts * 6,
    };
  }).filter(({ route_id, fir_time, die_time }) => !deleted.includes(route_id) && Number(fir_time) > Date.parse(since) && Number(die_time) < Date.now());
}
/** The trips of today and so many days before. */
const tripsOfDays = (number: string, before = 0) => Array.from({ length: before + 1 }, (_, ago) => tripsOn(number, timeText(ago).slice(0, 10))).flat();
const oneDigit = (number: number) => Number(number.toFixed(1));
const kilometres = (trips: Trip[]) => oneDigit(trips.reduce((sum, { miles }) => sum + miles, 0) / 1000);

function behaviour(route: string): DriveBehaviourReport {
  const n = seed(route), ji = harsh(route);
  const [, day, i] = route.split('-').map(Number);
  const slow = 4 + n % 3, fast = n % 4;
  return {
    su: {
      disu_km: slow, disu_time: 14, disu_oil: 0.6, zhongsu_km: oneDigit(minutesOf(day!, i) * METRES_A_MINUTE / 1000 - slow - fast - ji.chaosu), zhongsu_time: 11, zhongsu_oil: 0.8,
      gaosu_km: fast, gaosu_time: fast && 4, gaosu_oil: 0.3, chaosu_km: ji.chaosu, chaosu_time: ji.chaosu, chaosu_oil: 0.1, daisu_time: 3 + n % 4, daisu_oil: 0.1,
    },
    ji,
  };
}
const kinds: Harsh[] = ['jiasu', 'jiansu', 'zhuanwan', 'biandao', 'youmen', 'chaosu'];
const counted = (count: (kind: Harsh, place: number) => number) => Object.fromEntries(kinds.map((kind, place) => [kind, count(kind, place)])) as Record<Harsh, number>;
/** Each happens once on some trips. */
const harsh = (route: string) => counted((_, place) => seed(route) >> place & seed(route) >> place + 1 & 1);
function score(trips: Trip[]): DrivingScore {
  const each = trips.map(({ route_id }) => harsh(route_id));
  const info = counted(kind => each.reduce((sum, one) => sum + one[kind], 0));
  const total = Object.values(info).reduce((sum, one) => sum + one, 0);
  const perTrip = total / (trips.length || 1);
  return { miles: kilometres(trips), total, standardScore: Math.max(0, Math.round(100 - 20 * perTrip)), standardLevel: Math.max(0, 5 - Math.floor(perTrip)), info };
}
countOfVehicles(car => {
  const { miles, total } = score(tripsOfDays(car.obd));
  return { route: String(miles), danger: String(total), obd: stateOf(car) };
});

const switches = table<{ car: string } & Record<AlarmSwitch, 'ON' | 'OFF'>>(() => []);
const switchesOf = (car: string) => {
  const known = switches.find(one => one.car === car) ?? { car, jar: 'ON' as const, btn: 'ON' as const, tow: 'OFF' as const, gps: 'ON' as const, shake: 'ON' as const, alert: 'ON' as const };
  if (!switches.includes(known)) switches.push(known);
  return known;
};
const contacts = table(() => [{ car: 'car-1', name: '林先生', tel: '13800000009' }]);
/** What the shocks of the last days were, the newest first. */
const shocks = table(() => [0.21, 0.93, 1.64].map(days => ({ ...placeAt(Date.now() - days * DAY), alertTime: timeText(days) })));

followVehicles(car => {
  const known = devices.find(({ number }) => number === car.obd);
  if (known) known.bound = '';
  car.obd = 'NO';
  for (const rows of [contacts, switches] as { car: string }[][]) rows.splice(0, rows.length, ...rows.filter(one => one.car !== car.car_guid));
});

export const kelvardAnswers = {
  'Car/allCarList': (_, { user }) => ({ list: vehiclesOf(user?.guid).map(travelCar) }),
  'Obd/obdCenter': (_, { user }) => {
    if (!user) return refuse('请先登录');
    const list = devices.filter(one => one.user === user.guid).map(({ number, order }) => {
      const car = carOf(number);
      return { status: car ? 'YBD' as const : 'YFH' as const, order_num: order, carnum: car?.car_num ?? '', car_guid: car?.car_guid ?? '' };
    });
    return { banner: 'MireloKelvard.png', pro_guid: 'goods-obd', obd_list: { count: list.length, list } };
  },
  'Obd/Info': ({ carGuid }, { user }) => {
    const car = ownCar(carGuid, user);
    const known = car && own(car.obd, user);
    if (!known) return refuse('该设备还没有绑定车辆');
    const rest = Math.max(0, Math.ceil((known.paidUntil - Date.now()) / DAY));
    const lit = (on: boolean) => on ? 'YES' as const : 'NO' as const;
    return {
      msg: rest ? '设备工作正常' : '服务已到期，请充值续费', carNum: car.car_num, obd: known.number, getDate: known.bought, bindDate: known.bound.slice(0, 10),
      serverDate: known.paidDays - rest, restDate: rest, allDate: known.paidDays, obdStatus: lit(rest > 0), netStatus: lit(rest > 0), gpsStatus: lit(rest > 0), alertStatus: lit(switchesOf(carGuid).btn === 'ON'),
    };
  },
  'Obd/payMoney': ({ obd, type }, { user }) => {
    const known = devices.find(one => one.number === obd);
    if (!user || !known || !isFree(known, user)) return unknown();
    return { price: PLAN, mJin: balance(user, 'wallet').toFixed(2), type, isPay: type === 'BXCD' && lapsed(obd) ? 'YES' : 'NO', content: `该设备还没有开通流量，需先支付流量费${PLAN}元/年。` };
  },
  'Obd/otherMoney': ({ obd, money, encryptData, orderNum }, { user }) => {
    const known = devices.find(one => one.number === obd);
    if (!user || !known) return unknown();
    if (encryptData !== createHash('md5').update(user.guid + money).digest('hex') || money !== PLAN) return refuse('订单信息有误');
    return charge(user, {
      amount: PLAN, name: 'MireloKelvard流量费', goods: 'KELVARD', number: orderNum,
      settle() {
        known.paidUntil = Math.max(Date.now(), known.paidUntil) + YEAR_DAYS * DAY;
        known.paidDays += YEAR_DAYS;
      },
    });
  },
  'Obd/obdBind': ({ carGuid, obd, code }, { user }) => {
    const known = devices.find(one => one.number === obd);
    const car = ownCar(carGuid, user);
    if (!user || !known || !isFree(known, user)) return unknown();
    if (!car || isBound(car)) return refuse('该车辆不能绑定设备');
    if (carOf(obd)) return refuse('该设备已绑定车辆');
    if (known.code !== code) return refuse('安全码不正确');
    if (lapsed(obd)) return refuse('请先开通流量');
    Object.assign(known, { user: user.guid, order: known.order || `SC${obd.slice(-8)}`, bound: timeText() });
    car.obd = obd;
    return { msg: '绑定成功' };
  },
  'Obd/location': ({ carGuid }, { user }) => {
    const car = ownCar(carGuid, user);
    return car && isBound(car) ? { info: { ...placeAt(Date.now(), offsetOf(car)), gps_time: timeText(), speed: 28 + seed(timeText()) % 25, acc: 'YES', car_num: car.car_num } } : refuse('暂时没有车辆位置');
  },
  'Obd/shakeAlert': ({ obd }, { user }) => {
    const since = own(obd, user)?.bound;
    return { list: since ? shocks.filter(({ alertTime }) => alertTime > since).map(shock => ({ ...shock, car_num: carOf(obd)!.car_num })) : [] };
  },
  'Obd/obdMiles': ({ obd }, { user }) => {
    const bound = own(obd, user)?.bound;
    if (!bound) return unknown();
    const cha_day = Math.floor((Date.now() - Date.parse(bound)) / DAY);
    const miles = Math.round(kilometres(tripsOfDays(obd, cha_day + 1)));
    return { cha_day, miles, jy_miles: (Math.floor(miles / CARE_KM) + 1) * CARE_KM };
  },
  'Obd/driveList': ({ obd, date }, { user }) => {
    if (!own(obd, user)) return unknown();
    const list = tripsOn(obd, date);
    return { total_miles: kilometres(list), list: list.map(({ points: _points, ...trip }) => trip) };
  },
  'Obd/delroute': ({ obd, route_id }, { user }) => {
    if (!own(obd, user)) return unknown();
    deleted.push(route_id);
    return {};
  },
  'Obd/getDriveLog': ({ obd, st, et }, { user }) => {
    const trip = own(obd, user) && tripsOn(obd, timeText((Date.now() - Number(st)) / DAY).slice(0, 10)).find(one => one.fir_time === st);
    if (!trip) return unknown();
    // Slow, then faster, up to a stretch that is too fast.
    const speeds = [26, 38, 55, 72, 95, 110, 128, 60];
    const poi = Array.from({ length: trip.points }, (_, i) => ({ ...placeAt(Number(st) + (Number(et) - Number(st)) * i / trip.points), speed: speeds[Math.floor(i / trip.points * speeds.length)]! }));
    return { poi, count: poi.length };
  },
  'Obd/getDriveInfo': ({ obd, route }, { user }) => own(obd, user) ? behaviour(route) : unknown(),
  'Obd/obdBtn': ({ carGuid }, { user }) => {
    if (!ownCar(carGuid, user)) return refuse('没有找到这辆车');
    return { info: switchesOf(carGuid) };
  },
  'Obd/btnConfig': ({ carGuid, type, btn }, { user }) => {
    const keys: Record<string, AlarmSwitch> = { JAR: 'jar', SOS: 'btn', TOW: 'tow', SHAKE: 'shake', ALERT: 'alert' };
    if (!ownCar(carGuid, user) || !keys[type]) return refuse('设置失败');
    // Who wants to be rescued needs somebody to be told.
    if (type === 'SOS' && btn === 'ON' && !contacts.some(({ car }) => car === carGuid)) return refuse('请先添加紧急联络人');
    switchesOf(carGuid)[keys[type]] = btn as 'ON';
    return {};
  },
  'Obd/gpsConfig': ({ carGuid, gps }, { user }) => {
    if (!ownCar(carGuid, user)) return refuse('设置失败');
    switchesOf(carGuid).gps = gps as 'ON';
    return {};
  },
  'Obd/badDrive': ({ obd }, { user }) => own(obd, user) && tripsOfDays(obd, 6).length ? score(tripsOfDays(obd, 6)) : refuse('暂无驾驶数据'),
  'Obd/badDrive_oneDay': ({ obd, date }, { user }) => own(obd, user) && tripsOn(obd, date).length ? score(tripsOn(obd, date)) : refuse('当天没有驾驶数据'),
  'Obd/btnTelList': ({ carGuid }, { user }) => ({ list: ownCar(carGuid, user) ? contacts.filter(({ car }) => car === carGuid).map(({ name, tel }) => ({ name, tel })) : [] }),
  'Obd/delBtnTel': ({ car_guid, tel }, { user }) => {
    const place = contacts.findIndex(one => one.car === car_guid && one.tel === tel);
    if (!ownCar(car_guid, user) || place < 0) return refuse('没有找到该联络人');
    contacts.splice(place, 1);
    return {};
  },
  'Obd/addBtnTel': ({ carGuid, tel, name, code }, { user }) => {
    if (!ownCar(carGuid, user)) return refuse('没有找到这辆车');
    if (!codeIsRight(tel, code)) return refuse('验证码不正确');
    if (contacts.some(one => one.car === carGuid && one.tel === tel)) return refuse('该号码已经是紧急联络人');
    contacts.push({ car: carGuid, name, tel });
    return { msg: '添加成功' };
  },
} satisfies Partial<Answers<UserService>>;
