/*
 * Answers the vehicle pages' requests about devices: binding, data plan, position, trips, driving
 * scores and alarms. A device and its car are joined by the device number in the car's obd, while
 * the device row holds owner, binding time and paid time. Positions, trips and harsh events are
 * calculated from the clock, the device number and hashes, so repeated requests agree and only the
 * ids of deleted trips need storing. A device needs a running plan before it can be bound, and its
 * trips count from the binding time. A transfer of the car undoes the binding.
 */
import type {
  AlarmSwitch,
  DriveBehaviourReport,
  DrivingScore,
  HarshDriving,
  ObdPosition,
  ObdTripRecord,
  TravelCar,
} from '@/screens/vehicles/kelvard/requests';
import type { UserService } from '@/widget/script/url';
import { type Handlers, refuse } from './handlers';
import { hashByte, md5 } from './md5';
import { calculateBalance, prepareBill } from './money';
import { DAY_MS, formatDate, getTimeText, getDateText } from './times';
import {
  registerVehicleFigures,
  subscribeToTransfers,
  toVehicleRecord,
  type Vehicle,
  vehicles,
  getVehicles,
} from './vehicles';
import { demoGuids, isSmsCodeCorrect, createResettableRows, update, type User, users } from './world';

/** A Kelvard device. `number` and `code` are printed on its box; the paid time is that of its data plan. */
export interface Device {
  number: string;
  code: string;
  /**
   * The owner's guid, or empty for a device that nobody owns yet.
   */
  user: string;
  /**
   * Links the device to the order it came with; takeBackKelvardDevices finds it by this.
   */
  order: string;
  boughtOn: string;
  /** Time of binding; empty while unbound. */ boundAt: string;
  /**
   * A timestamp in milliseconds, unlike the two text dates above.
   */
  paidUntil: number;
  /**
   * All days paid so far, used and unused; a renewal adds to it.
   */
  paidDays: number;
}
const YEAR_DAYS = 365;
/**
 * A negative leftDays makes an expired plan: 370 and -5 give 365 paid days that ended five days
 * ago. Without a user the order stays empty too.
 */
const createDevice = (number: string, user: string, boundDays: number, leftDays: number): Device => ({
  number,
  code: number.slice(-4),
  user,
  order: user && `SC${number.slice(-8)}`,
  boughtOn: getDateText(boundDays + 5),
  boundAt: getTimeText(boundDays),
  paidUntil: Date.now() + leftDays * DAY_MS,
  paidDays: boundDays + leftDays,
});
/** The last two are unbound; the very last needs a data plan first. */
export const kelvardDevices = createResettableRows<Device>(() => [
  createDevice('860411082301', demoGuids.owner, 163, 202),
  createDevice('860407041901', demoGuids.partner, 140, 225),
  createDevice('860403110904', demoGuids.merchant, 370, -5),
  { ...createDevice('860412230011', demoGuids.owner, 0, YEAR_DAYS), boundAt: '' },
  { ...createDevice('860412230022', '', 0, 0), boundAt: '' },
]);
/** Unbound devices, as printed on their boxes. */
export const listUnboundDevices = () =>
  kelvardDevices.filter(({ number }) => !findVehicleByDevice(number)).map(({ number, code }) => ({ number, code }));
/**
 * Adds the list length to the clock, so that two devices given in the same millisecond get
 * different numbers. The result has twelve digits like the starting ones. The plan runs from now,
 * even while the device is unbound.
 */
export function giveKelvardDevice(userGuid: string, orderNumber: string) {
  const number = `8604${String(Date.now() + kelvardDevices.length).slice(-8)}`;
  kelvardDevices.push({ ...createDevice(number, userGuid, 0, YEAR_DAYS), order: orderNumber, boundAt: '' });
}
const unshippedDeviceCounters: ((user: string) => number)[] = [];
/** Registers a function that counts a user's paid but unshipped devices. */
export const registerUnshippedDeviceCounter = (count: (typeof unshippedDeviceCounters)[number]) => {
  unshippedDeviceCounters.push(count);
};
/** Removes an order's devices, and returns them. */
export function takeBackKelvardDevices(orderNumber: string) {
  // A separate array, so removing rows from the device list inside the loop skips none.
  const returned = kelvardDevices.filter(one => one.order === orderNumber);
  for (const one of returned) {
    const car = findVehicleByDevice(one.number);
    // Without this the car would keep the number of a device that is gone, and could not be bound
    // to another.
    if (car) car.obd = 'NO';
    kelvardDevices.splice(kelvardDevices.indexOf(one), 1);
  }
  return returned;
}

const DATA_PLAN_YUAN = '120.00';
/** Kilometres between two services of a car. */
const SERVICE_INTERVAL_KM = 5000;
/**
 * The vehicle is the only holder of this link, so a device counts as bound when some car has its
 * number.
 */
const findVehicleByDevice = (number: string) => vehicles.find(({ obd }) => obd === number);
/** Whether the device is the user's own, or has no existing owner. */
const isAvailableTo = ({ user: owner }: Device, user: User) =>
  owner === user.guid || !users.some(({ guid }) => guid === owner);
/**
 * Without a user nothing matches, since an ownerless device has an empty text there and not
 * undefined.
 */
const findOwnDevice = (number: string, user?: User) =>
  kelvardDevices.find(one => one.number === number && one.user === user?.guid);
const findOwnVehicle = (guid: string, user?: User) => getVehicles(user?.guid).find(({ car_guid }) => car_guid === guid);
const hasDevice = ({ obd }: Vehicle) => obd !== 'NO';
/** The car's `obd`: its device's number, YES if an unbound device is meant for it, else NO. */
function getDeviceState(car: Vehicle) {
  if (hasDevice(car)) return car.obd;
  // Devices the user could still bind: those owned but in no car, plus those paid and not yet
  // shipped.
  const unboundCount = unshippedDeviceCounters.reduce(
    (sum, count) => sum + count(car.user),
    kelvardDevices.filter(({ number, user }) => user === car.user && !findVehicleByDevice(number)).length,
  );
  // Hands these devices out in the order of the user's cars. With one device and two cars without
  // any, the first car gets YES (0 < 1) and the second NO (1 < 1).
  return getVehicles(car.user)
    .filter(one => !hasDevice(one))
    .indexOf(car) < unboundCount
    ? 'YES'
    : 'NO';
}
/**
 * An unknown number counts as expired, because its paid time falls back to 0.
 */
const isPlanExpired = (number: string) =>
  (kelvardDevices.find(one => one.number === number)?.paidUntil ?? 0) < Date.now();
const refuseUnknownDevice = () => refuse('没有找到该设备');

const CENTRE = { lat: 30.572, lon: 104.066 };
const CIRCLE_MS = 12 * 60_000,
  CIRCLE_DEGREES = 0.012;
/** Position on a round through the city at this time. */
function getPositionAt(time: number, offset = 0): ObdPosition {
  // One round takes 12 minutes. Three minutes in, the angle is a quarter turn: the latitude peaks
  // at 30.572 + 0.012 = 30.584 and the longitude is back at the centre. The offset is in radians
  // and sets cars apart on the same round.
  const angle = ((time % CIRCLE_MS) / CIRCLE_MS) * 2 * Math.PI + offset;
  return {
    lat: Number((CENTRE.lat + CIRCLE_DEGREES * Math.sin(angle)).toFixed(6)),
    lon: Number((CENTRE.lon + 1.3 * CIRCLE_DEGREES * Math.cos(angle)).toFixed(6)),
  };
}
const getOffset = (car: Vehicle) => Number(car.id);

const toTravelCar = (vehicle: Vehicle): TravelCar => {
  // The picture is taken out because this answer carries it under another name.
  const { picture, ...car } = toVehicleRecord(vehicle);
  const isBound = hasDevice(vehicle);
  return {
    ...car,
    car_logo: picture,
    isRenew: isBound && isPlanExpired(car.obd) ? 'YES' : 'NO',
    ...(isBound ? getPositionAt(Date.now(), Number(car.id)) : { lon: '', lat: '' }),
  };
};

/** Ids of deleted trips. */
const deletedTrips = createResettableRows<string>(() => []);
/**
 * Turns minutes since midnight into a clock time: 745 becomes 12:25.
 */
const formatMinutes = (minutes: number) =>
  `${String(Math.floor(minutes / 60)).padStart(2, '0')}:${String(minutes % 60).padStart(2, '0')}`;
/**
 * Gives 18 to 42 minutes, from the day and the trip's index alone. The report calculates the
 * length again from the trip's id, so both must use this function to agree.
 */
const getTripMinutes = (day: number, i = 0) => 18 + ((day + i * 7) % 25);
const METRES_A_MINUTE = 610;
type Trip = ObdTripRecord & { pointCount: number };
/** Trips on a date: made up, but always the same. None two days ago. */
function getTripsOn(number: string, date: string): Trip[] {
  // An unknown or unbound device has no binding time, and so no trips.
  const since = kelvardDevices.find(one => one.number === number)?.boundAt;
  const start = new Date(date).setHours(0, 0, 0, 0);
  // Rounded because midnights are 23 or 25 hours apart when the clocks change. An unreadable date
  // gives NaN, which is caught below along with future dates.
  const ago = Math.round((new Date().setHours(0, 0, 0, 0) - start) / DAY_MS);
  if (!since || Number.isNaN(ago) || ago < 0 || ago === 2) return [];
  const day = Math.floor(start / DAY_MS);
  // Start times in minutes after midnight; odd days drop the last one. The filter at the end
  // removes deleted trips, those begun before the binding and those not finished yet, so today's
  // list grows during the day.
  return [15, 480, 745, 1105]
    .slice(0, 4 - (day % 2))
    .map((minute, i) => {
      // The length sets the distance, in metres: 20 minutes give 12200. It also sets the track,
      // with six points a minute, except that the fourth trip has a single point.
      const tripLength = getTripMinutes(day, i);
      const [from, to] = [start + minute * 60_000, start + (minute + tripLength) * 60_000];
      return {
        route_id: `${number}-${day}-${i}`,
        fir_t: formatMinutes(minute),
        die_t: formatMinutes(minute + tripLength),
        fir_time: String(from),
        die_time: String(to),
        miles: tripLength * METRES_A_MINUTE,
        acc: [getPositionAt(from), getPositionAt(to)],
        pointCount: i === 3 ? 1 : tripLength * 6,
      };
    })
    .filter(
      ({ route_id, fir_time, die_time }) =>
        !deletedTrips.includes(route_id) && Number(fir_time) > Date.parse(since) && Number(die_time) < Date.now(),
    );
}
/** Trips of today and of `earlierDays` days before. */
const getRecentTrips = (number: string, earlierDays = 0) =>
  Array.from({ length: earlierDays + 1 }, (_, ago) => getTripsOn(number, getDateText(ago))).flat();
const roundToTenth = (number: number) => Number(number.toFixed(1));
/**
 * Adds metres and rounds once at the end, so the error does not grow with the number of trips.
 */
const sumKilometres = (trips: Trip[]) => roundToTenth(trips.reduce((sum, { miles }) => sum + miles, 0) / 1000);

function createReport(route: string): DriveBehaviourReport {
  const seed = hashByte(route);
  const ji = getHarshEvents(route);
  // Reads the day and index back out of the trip's id, so the id's three parts must keep their
  // order.
  const [, day, i] = route.split('-').map(Number);
  // The slow, fast and speeding distances are fixed first, and the middle one is what remains, so
  // the four add up to the trip. Even the shortest trip leaves some: 10.98 - 6 - 3 - 1 = 0.98 km.
  const slow = 4 + (seed % 3);
  const fast = seed % 4;
  return {
    su: {
      disu_km: slow,
      disu_time: 14,
      disu_oil: 0.6,
      zhongsu_km: roundToTenth((getTripMinutes(day!, i) * METRES_A_MINUTE) / 1000 - slow - fast - ji.chaosu),
      zhongsu_time: 11,
      zhongsu_oil: 0.8,
      gaosu_km: fast,
      gaosu_time: fast && 4,
      gaosu_oil: 0.3,
      chaosu_km: ji.chaosu,
      chaosu_time: ji.chaosu,
      chaosu_oil: 0.1,
      daisu_time: 3 + (seed % 4),
      daisu_oil: 0.1,
    },
    ji,
  };
}
/**
 * The position matters: a kind occurs when the hash bits at its index and the next are both set. A
 * hash of 6 (binary 110) gives jiansu alone. Reordering the list would change the events of
 * existing trips.
 */
const harshKinds: HarshDriving[] = ['jiasu', 'jiansu', 'zhuanwan', 'biandao', 'youmen', 'chaosu'];
const countByKind = (count: (kind: HarshDriving, index: number) => number) =>
  Object.fromEntries(harshKinds.map((kind, index) => [kind, count(kind, index)])) as Record<HarshDriving, number>;
/** Harsh events on a trip: 0 or 1 of each. */
const getHarshEvents = (route: string) =>
  countByKind((_, index) => (hashByte(route) >> index) & (hashByte(route) >> (index + 1)) & 1);
/**
 * Each event per trip costs 20 points, and each whole one a level: 6 events on 4 trips are 1.5, so
 * the score is 70 and the level 4. No trips give 100 and 5, as the divisor is then 1.
 */
function scoreTrips(trips: Trip[]): DrivingScore {
  const eventsByTrip = trips.map(({ route_id }) => getHarshEvents(route_id));
  const info = countByKind(kind => eventsByTrip.reduce((sum, one) => sum + one[kind], 0));
  const total = Object.values(info).reduce((sum, one) => sum + one, 0);
  const perTrip = total / (trips.length || 1);
  return {
    miles: sumKilometres(trips),
    total,
    standardScore: Math.max(0, Math.round(100 - 20 * perTrip)),
    standardLevel: Math.max(0, 5 - Math.floor(perTrip)),
    info,
  };
}
// The figures cover today's trips. A car without a device finds none and shows 0 for both.
registerVehicleFigures(car => {
  const { miles, total } = scoreTrips(getRecentTrips(car.obd));
  return { route: String(miles), danger: String(total), obd: getDeviceState(car) };
});

const alarmSwitches = createResettableRows<{ car: string } & Record<AlarmSwitch, 'ON' | 'OFF'>>(() => []);
/** The car's alarm switches; adds them if it has none. */
function getOrCreateSwitches(car: string) {
  // Returns the stored row itself, so the handlers below change a switch by assigning to the
  // result.
  let switches = alarmSwitches.find(one => one.car === car);
  if (!switches)
    alarmSwitches.push((switches = { car, jar: 'ON', btn: 'ON', tow: 'OFF', gps: 'ON', shake: 'ON', alert: 'ON' }));
  return switches;
}
const contacts = createResettableRows(() => [{ car: 'car-1', name: '林先生', tel: '13800000009' }]);
/** Shock alarms of the last days, the newest first. */
const shockAlarms = createResettableRows(() =>
  [0.21, 0.93, 1.64].map(days => ({ ...getPositionAt(Date.now() - days * DAY_MS), alertTime: getTimeText(days) })),
);

subscribeToTransfers(car => {
  // The device has to be looked up before obd is cleared, or it could no longer be found. Its
  // owner stays the same, so it becomes an unbound device of the former user.
  const boundDevice = kelvardDevices.find(({ number }) => number === car.obd);
  if (boundDevice) boundDevice.boundAt = '';
  car.obd = 'NO';
  // Replaces the contents in place, because the handlers hold these same arrays. The rows to keep
  // are collected before any is removed.
  for (const rows of [contacts, alarmSwitches] as { car: string }[][])
    rows.splice(0, rows.length, ...rows.filter(one => one.car !== car.car_guid));
});

export const kelvardDeviceHandlers = {
  'Car/allCarList': (_, { user }) => ({ list: getVehicles(user?.guid).map(toTravelCar) }),
  'Obd/obdCenter': (_, { user }) => {
    if (!user) return refuse('请先登录');
    const list = kelvardDevices
      .filter(one => one.user === user.guid)
      .map(({ number, order }) => {
        const car = findVehicleByDevice(number);
        return {
          status: car ? ('YBD' as const) : ('YFH' as const),
          order_num: order,
          carnum: car?.car_num ?? '',
          car_guid: car?.car_guid ?? '',
        };
      });
    return { banner: 'MireloKelvard.png', pro_guid: 'goods-obd', obd_list: { count: list.length, list } };
  },
  'Obd/Info': ({ carGuid }, { user }) => {
    const car = findOwnVehicle(carGuid, user);
    const boundDevice = car && findOwnDevice(car.obd, user);
    if (!boundDevice) return refuse('该设备还没有绑定车辆');
    // A started day counts as a whole one, and an expired plan gives 0, which turns the three
    // service states below to NO. Used days are the rest: 365 paid and 202 left make 163.
    const daysLeft = Math.max(0, Math.ceil((boundDevice.paidUntil - Date.now()) / DAY_MS));
    const toYesNo = (on: boolean) => (on ? ('YES' as const) : ('NO' as const));
    return {
      msg: daysLeft ? '设备工作正常' : '服务已到期，请充值续费',
      carNum: car.car_num,
      obd: boundDevice.number,
      getDate: boundDevice.boughtOn,
      bindDate: boundDevice.boundAt.slice(0, 10),
      serverDate: boundDevice.paidDays - daysLeft,
      restDate: daysLeft,
      allDate: boundDevice.paidDays,
      obdStatus: toYesNo(daysLeft > 0),
      netStatus: toYesNo(daysLeft > 0),
      gpsStatus: toYesNo(daysLeft > 0),
      alertStatus: toYesNo(getOrCreateSwitches(carGuid).btn === 'ON'),
    };
  },
  'Obd/payMoney': ({ obd, type }, { user }) => {
    const foundDevice = kelvardDevices.find(one => one.number === obd);
    // A device without an owner is accepted too, so its plan can be paid before it is bound.
    if (!user || !foundDevice || !isAvailableTo(foundDevice, user)) return refuseUnknownDevice();
    return {
      price: DATA_PLAN_YUAN,
      mJin: calculateBalance(user, 'wallet').toFixed(2),
      type,
      isPay: type === 'BXCD' && isPlanExpired(obd) ? 'YES' : 'NO',
      content: `该设备还没有开通流量，需先支付流量费${DATA_PLAN_YUAN}元/年。`,
    };
  },
  'Obd/otherMoney': ({ obd, money, encryptData, orderNum }, { user }) => {
    const foundDevice = kelvardDevices.find(one => one.number === obd);
    if (!user || !foundDevice) return refuseUnknownDevice();
    // The check text must be the hash of the guid followed by the amount. The amount is compared
    // as text, so 120 without decimals is refused.
    if (encryptData !== md5(user.guid + money) || money !== DATA_PLAN_YUAN) return refuse('订单信息有误');
    return prepareBill(user, {
      amount: DATA_PLAN_YUAN,
      name: 'MireloKelvard流量费',
      goodsCode: 'KELVARD',
      number: orderNum,
      onPaid() {
        // A renewal in time is added to the current end: 202 days left become 567. After expiry it
        // counts from now, so the days without a plan are not charged.
        foundDevice.paidUntil = Math.max(Date.now(), foundDevice.paidUntil) + YEAR_DAYS * DAY_MS;
        foundDevice.paidDays += YEAR_DAYS;
      },
    });
  },
  'Obd/obdBind': ({ carGuid, obd, code }, { user }) => {
    const foundDevice = kelvardDevices.find(one => one.number === obd);
    const car = findOwnVehicle(carGuid, user);
    if (!user || !foundDevice || !isAvailableTo(foundDevice, user)) return refuseUnknownDevice();
    // Together with the next check this keeps the pairing one to one: a car has at most one
    // device, and a device is in at most one car.
    if (!car || hasDevice(car)) return refuse('该车辆不能绑定设备');
    if (findVehicleByDevice(obd)) return refuse('该设备已绑定车辆');
    if (foundDevice.code !== code) return refuse('安全码不正确');
    if (isPlanExpired(obd)) return refuse('请先开通流量');
    // Makes the user the owner and starts the trips at this moment. The car's obd must be set
    // along with it, as the binding is kept on both sides.
    update(foundDevice, { user: user.guid, order: foundDevice.order || `SC${obd.slice(-8)}`, boundAt: getTimeText() });
    car.obd = obd;
    return { msg: '绑定成功' };
  },
  'Obd/location': ({ carGuid }, { user }) => {
    const car = findOwnVehicle(carGuid, user);
    if (!car || !hasDevice(car)) return refuse('暂时没有车辆位置');
    // The speed is 28 to 52, hashed from the time text, so it changes with the clock.
    return {
      info: {
        ...getPositionAt(Date.now(), getOffset(car)),
        gps_time: getTimeText(),
        speed: 28 + (hashByte(getTimeText()) % 25),
        acc: 'YES',
        car_num: car.car_num,
      },
    };
  },
  'Obd/shakeAlert': ({ obd }, { user }) => {
    // Alarms from before the binding are left out. The times are compared as text, so both must
    // keep the same format.
    const since = findOwnDevice(obd, user)?.boundAt;
    return {
      list: since
        ? shockAlarms
            .filter(({ alertTime }) => alertTime > since)
            .map(shock => ({ ...shock, car_num: findVehicleByDevice(obd)!.car_num }))
        : [],
    };
  },
  'Obd/obdMiles': ({ obd }, { user }) => {
    const boundAt = findOwnDevice(obd, user)?.boundAt;
    if (!boundAt) return refuseUnknownDevice();
    const cha_day = Math.floor((Date.now() - Date.parse(boundAt)) / DAY_MS);
    // Goes one day further back than the whole days since binding, so that trips on the binding
    // date itself are included.
    const miles = Math.round(sumKilometres(getRecentTrips(obd, cha_day + 1)));
    // The next multiple of the interval: 12300 km give 15000, and exactly 5000 give 10000.
    return { cha_day, miles, jy_miles: (Math.floor(miles / SERVICE_INTERVAL_KM) + 1) * SERVICE_INTERVAL_KM };
  },
  'Obd/driveList': ({ obd, date }, { user }) => {
    if (!findOwnDevice(obd, user)) return refuseUnknownDevice();
    const list = getTripsOn(obd, date);
    // The point count is internal and is left out of the answer.
    return { total_miles: sumKilometres(list), list: list.map(({ pointCount: _points, ...trip }) => trip) };
  },
  'Obd/delroute': ({ obd, route_id }, { user }) => {
    if (!findOwnDevice(obd, user)) return refuseUnknownDevice();
    // Trips are made anew on each request, so the id has to be remembered to keep this one out.
    deletedTrips.push(route_id);
    return {};
  },
  'Obd/getDriveLog': ({ obd, st, et }, { user }) => {
    // The start time serves twice: it gives the date to search, then picks the trip by an exact
    // match of the text.
    const trip = findOwnDevice(obd, user) && getTripsOn(obd, formatDate(Number(st))).find(one => one.fir_time === st);
    if (!trip) return refuseUnknownDevice();
    // Speeds in km/h, with a stretch of speeding.
    const speeds = [26, 38, 55, 72, 95, 110, 128, 60];
    // Spreads the points evenly from the start to just before the end. The speeds are eight equal
    // stretches: of 120 points, 90 to 104 get 128 km/h and the last 15 get 60.
    const poi = Array.from({ length: trip.pointCount }, (_, i) => ({
      ...getPositionAt(Number(st) + ((Number(et) - Number(st)) * i) / trip.pointCount),
      speed: speeds[Math.floor((i / trip.pointCount) * speeds.length)]!,
    }));
    return { poi, count: poi.length };
  },
  'Obd/getDriveInfo': ({ obd, route }, { user }) =>
    findOwnDevice(obd, user) ? createReport(route) : refuseUnknownDevice(),
  'Obd/obdBtn': ({ carGuid }, { user }) => {
    if (!findOwnVehicle(carGuid, user)) return refuse('没有找到这辆车');
    return { info: getOrCreateSwitches(carGuid) };
  },
  'Obd/btnConfig': ({ carGuid, type, btn }, { user }) => {
    // Types outside this table are refused. The gps switch is missing here because gpsConfig sets
    // it.
    const keys: Record<string, AlarmSwitch> = { JAR: 'jar', SOS: 'btn', TOW: 'tow', SHAKE: 'shake', ALERT: 'alert' };
    if (!findOwnVehicle(carGuid, user) || !keys[type]) return refuse('设置失败');
    // The SOS button needs an emergency contact.
    if (type === 'SOS' && btn === 'ON' && !contacts.some(({ car }) => car === carGuid))
      return refuse('请先添加紧急联络人');
    getOrCreateSwitches(carGuid)[keys[type]] = btn as 'ON';
    return {};
  },
  'Obd/gpsConfig': ({ carGuid, gps }, { user }) => {
    if (!findOwnVehicle(carGuid, user)) return refuse('设置失败');
    getOrCreateSwitches(carGuid).gps = gps as 'ON';
    return {};
  },
  'Obd/badDrive': ({ obd }, { user }) =>
    findOwnDevice(obd, user) && getRecentTrips(obd, 6).length
      ? scoreTrips(getRecentTrips(obd, 6))
      : refuse('暂无驾驶数据'),
  'Obd/badDrive_oneDay': ({ obd, date }, { user }) =>
    findOwnDevice(obd, user) && getTripsOn(obd, date).length
      ? scoreTrips(getTripsOn(obd, date))
      : refuse('当天没有驾驶数据'),
  'Obd/btnTelList': ({ carGuid }, { user }) => ({
    list: findOwnVehicle(carGuid, user)
      ? contacts.filter(({ car }) => car === carGuid).map(({ name, tel }) => ({ name, tel }))
      : [],
  }),
  'Obd/delBtnTel': ({ car_guid, tel }, { user }) => {
    const index = contacts.findIndex(one => one.car === car_guid && one.tel === tel);
    // The index test must come before the removal, since an index of -1 would remove the last
    // contact of the list.
    if (!findOwnVehicle(car_guid, user) || index < 0) return refuse('没有找到该联络人');
    contacts.splice(index, 1);
    return {};
  },
  'Obd/addBtnTel': ({ carGuid, tel, name, code }, { user }) => {
    if (!findOwnVehicle(carGuid, user)) return refuse('没有找到这辆车');
    if (!isSmsCodeCorrect(tel, code)) return refuse('验证码不正确');
    // A number may appear once per car, so it can still serve several cars.
    if (contacts.some(one => one.car === carGuid && one.tel === tel)) return refuse('该号码已经是紧急联络人');
    contacts.push({ car: carGuid, name, tel });
    return { msg: '添加成功' };
  },
} satisfies Partial<Handlers<UserService>>;
