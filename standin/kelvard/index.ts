/** Kelvard, the device that tells where a car is: binding, data plan, alarms and contacts. */
import type { AlarmSwitch, TravelCar } from '@/screens/vehicles/kelvard/requests';
import type { UserService } from '@/widget/script/url';
import { type Handlers, refuse } from '../handlers';
import { hashByte, md5 } from '../md5';
import { calculateBalance, prepareBill } from '../money';
import { DAY_MS, getTimeText } from '../times';
import { getVehicles, subscribeToTransfers, toVehicleRecord, type Vehicle } from '../vehicles';
import { createResettableRows, isSmsCodeCorrect, update, type User } from '../world';
import {
  findOwnDevice,
  findVehicleByKelvard,
  hasDevice,
  isAvailableTo,
  isDataPlanExpired,
  kelvardDevices,
  refuseUnknownDevice,
  YEAR_DAYS,
} from './devices';
import { getPositionAt, tripHandlers } from './trips';

/**
 * 'Obd/otherMoney' compares this text exactly with the amount the client sends, so the two
 * decimals matter: '120' is refused.
 */
const DATA_PLAN_YUAN = '120.00';
/**
 * Searches only the cars of this user, so an unknown guid and somebody else's car both give
 * undefined, which the handlers refuse.
 */
const findOwnVehicle = (guid: string, user?: User) => getVehicles(user?.guid).find(({ car_guid }) => car_guid === guid);
/**
 * The id serves as an angle in radians on the round of `getPositionAt`, so cars with the ids 1 and
 * 2 stand about 57 degrees apart.
 */
const getOffset = (car: Vehicle) => Number(car.id);

/**
 * A car without a device gets empty coordinates and never asks for a renewal. The position uses
 * the numeric id as offset, as 'Obd/location' does, so list and map agree.
 */
const toTravelCar = (vehicle: Vehicle): TravelCar => {
  const { picture, ...car } = toVehicleRecord(vehicle);
  const isBound = hasDevice(vehicle);
  return {
    ...car,
    car_logo: picture,
    isRenew: isBound && isDataPlanExpired(car.obd) ? 'YES' : 'NO',
    ...(isBound ? getPositionAt(Date.now(), Number(car.id)) : { lon: '', lat: '' }),
  };
};

/**
 * Starts empty. A car gets its row the first time its switches are read or set.
 */
const alarmSwitches = createResettableRows<{ car: string } & Record<AlarmSwitch, 'ON' | 'OFF'>>(() => []);
/** The car's alarm switches; adds them if it has none. */
function getOrCreateSwitches(car: string) {
  let switches = alarmSwitches.find(one => one.car === car);
  // The new row is stored and returned as the same object, because 'Obd/btnConfig' and
  // 'Obd/gpsConfig' write straight into the result.
  if (!switches)
    alarmSwitches.push((switches = { car, jar: 'ON', btn: 'ON', tow: 'OFF', gps: 'ON', shake: 'ON', alert: 'ON' }));
  return switches;
}
/**
 * `car` holds the guid of the car. A car may have several contacts, but 'Obd/addBtnTel' refuses a
 * number it already has.
 */
const contacts = createResettableRows(() => [{ car: 'car-1', name: '林先生', tel: '13800000009' }]);
/** Shock alarms of the last days, the newest first. */
const shockAlarms = createResettableRows(() =>
  [0.21, 0.93, 1.64].map(days => ({ ...getPositionAt(Date.now() - days * DAY_MS), alertTime: getTimeText(days) })),
);

// Cuts a transferred car off from its device and drops its contacts and switches, so they don't
// pass to the next owner.
subscribeToTransfers(car => {
  // Look up the device before `car.obd` is overwritten below, as that field is the only link to it
  // here.
  const boundDevice = kelvardDevices.find(({ number }) => number === car.obd);
  // An empty `boundAt` means not bound: `getTripsOn` then gives no trips and 'Obd/obdMiles'
  // refuses.
  if (boundDevice) boundDevice.boundAt = '';
  car.obd = 'NO';
  for (const rows of [contacts, alarmSwitches] as { car: string }[][])
    rows.splice(0, rows.length, ...rows.filter(one => one.car !== car.car_guid));
});

export const kelvardDeviceHandlers = {
  ...tripHandlers,
  'Car/allCarList': (_, { user }) => ({ list: getVehicles(user?.guid).map(toTravelCar) }),
  'Obd/obdCenter': (_, { user }) => {
    if (!user) return refuse('请先登录');
    const list = kelvardDevices
      .filter(one => one.user === user.guid)
      .map(({ number, order }) => {
        // Undefined for a device that is not in a car. It stays in the list, with the other status
        // and empty car fields.
        const car = findVehicleByKelvard(number);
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
    // The device has to belong to the user as well as the car. Without a car the lookup is skipped
    // and the refusal below covers both cases.
    const boundDevice = car && findOwnDevice(car.obd, user);
    if (!boundDevice) return refuse('该设备还没有绑定车辆');
    // Rounds up, so 36 hours left count as 2 days and the last hour still counts as 1. A plan that
    // has run out gives 0, not a negative number.
    const daysLeft = Math.max(0, Math.ceil((boundDevice.paidUntil - Date.now()) / DAY_MS));
    const toYesNo = (on: boolean) => (on ? ('YES' as const) : ('NO' as const));
    // `serverDate` and `restDate` add up to `allDate`: of 365 paid days with 100 left, 265 are
    // used.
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
    if (!user || !foundDevice || !isAvailableTo(foundDevice, user)) return refuseUnknownDevice();
    // `isPay` is 'YES' only for the type 'BXCD' and only while the data plan is expired.
    return {
      price: DATA_PLAN_YUAN,
      mJin: calculateBalance(user, 'wallet').toFixed(2),
      type,
      isPay: type === 'BXCD' && isDataPlanExpired(obd) ? 'YES' : 'NO',
      content: `该设备还没有开通流量，需先支付流量费${DATA_PLAN_YUAN}元/年。`,
    };
  },
  'Obd/otherMoney': ({ obd, money, encryptData }, { user }) => {
    const foundDevice = kelvardDevices.find(one => one.number === obd);
    if (!user || !foundDevice) return refuseUnknownDevice();
    // The hash covers the user's guid with the amount text appended. A matching hash is not
    // enough: the amount must also be the plan's price.
    if (encryptData !== md5(user.guid + money) || money !== DATA_PLAN_YUAN) return refuse('订单信息有误');
    return prepareBill(user, {
      amount: DATA_PLAN_YUAN,
      name: 'MireloKelvard流量费',
      goodsCode: 'KELVARD',
      onPaid() {
        // Counts from the later of now and the current end. With 10 days left, a renewal gives 10
        // days plus a year; after a lapse, the year starts now.
        foundDevice.paidUntil = Math.max(Date.now(), foundDevice.paidUntil) + YEAR_DAYS * DAY_MS;
        // Must grow along with `paidUntil`, or the days left could exceed the paid days and
        // `serverDate` in 'Obd/Info' would turn negative.
        foundDevice.paidDays += YEAR_DAYS;
      },
    });
  },
  'Obd/obdBind': ({ carGuid, obd, code }, { user }) => {
    const foundDevice = kelvardDevices.find(one => one.number === obd);
    const car = findOwnVehicle(carGuid, user);
    if (!user || !foundDevice || !isAvailableTo(foundDevice, user)) return refuseUnknownDevice();
    // A car holds one device number, so binding a second one would overwrite the first.
    if (!car || hasDevice(car)) return refuse('该车辆不能绑定设备');
    // Keeps a device in one car at most. `findVehicleByKelvard` returns a single car and relies on
    // this.
    if (findVehicleByKelvard(obd)) return refuse('该设备已绑定车辆');
    if (foundDevice.code !== code) return refuse('安全码不正确');
    if (isDataPlanExpired(obd)) return refuse('请先开通流量');
    // An existing order number stays. Otherwise it is made from the last eight characters of the
    // device number: one ending in 12345678 gives SC12345678.
    update(foundDevice, { user: user.guid, order: foundDevice.order || `SC${obd.slice(-8)}`, boundAt: getTimeText() });
    // The binding has two halves, `boundAt` on the device and `obd` on the car. Set and clear them
    // together, as the transfer callback does.
    car.obd = obd;
    return { msg: '绑定成功' };
  },
  'Obd/location': ({ carGuid }, { user }) => {
    const car = findOwnVehicle(carGuid, user);
    if (!car || !hasDevice(car)) return refuse('暂时没有车辆位置');
    // The remainder is 0 to 24, so the speed lies between 28 and 52: a hash byte of 60 gives 28 +
    // 10 = 38. It changes only when the time text does.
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
    // Undefined for a device that isn't the user's and empty for an unbound one; both give an
    // empty list. Otherwise only alarms after the binding count, and the car looked up below
    // exists because the device is bound.
    const since = findOwnDevice(obd, user)?.boundAt;
    return {
      list: since
        ? shockAlarms
            .filter(({ alertTime }) => alertTime > since)
            .map(shock => ({ ...shock, car_num: findVehicleByKelvard(obd)!.car_num }))
        : [],
    };
  },
  'Obd/obdBtn': ({ carGuid }, { user }) => {
    if (!findOwnVehicle(carGuid, user)) return refuse('没有找到这辆车');
    return { info: getOrCreateSwitches(carGuid) };
  },
  'Obd/btnConfig': ({ carGuid, type, btn }, { user }) => {
    // Maps the request's names to the fields of the row; 'SOS' is stored as `btn`. A type missing
    // here is refused, and `gps` has its own handler.
    const keys: Record<string, AlarmSwitch> = { JAR: 'jar', SOS: 'btn', TOW: 'tow', SHAKE: 'shake', ALERT: 'alert' };
    if (!findOwnVehicle(carGuid, user) || !keys[type]) return refuse('设置失败');
    // The SOS button needs an emergency contact.
    if (type === 'SOS' && btn === 'ON' && !contacts.some(({ car }) => car === carGuid))
      return refuse('请先添加紧急联络人');
    // The cast only satisfies the type checker; 'OFF' is stored the same way.
    getOrCreateSwitches(carGuid)[keys[type]] = btn as 'ON';
    return {};
  },
  'Obd/gpsConfig': ({ carGuid, gps }, { user }) => {
    if (!findOwnVehicle(carGuid, user)) return refuse('设置失败');
    getOrCreateSwitches(carGuid).gps = gps as 'ON';
    return {};
  },
  'Obd/btnTelList': ({ carGuid }, { user }) => ({
    list: findOwnVehicle(carGuid, user)
      ? contacts.filter(({ car }) => car === carGuid).map(({ name, tel }) => ({ name, tel }))
      : [],
  }),
  'Obd/delBtnTel': ({ car_guid, tel }, { user }) => {
    const index = contacts.findIndex(one => one.car === car_guid && one.tel === tel);
    // The index test must come before `splice`, which would take -1 as the last row and delete
    // another contact.
    if (!findOwnVehicle(car_guid, user) || index < 0) return refuse('没有找到该联络人');
    contacts.splice(index, 1);
    return {};
  },
  'Obd/addBtnTel': ({ carGuid, tel, name, code }, { user }) => {
    if (!findOwnVehicle(carGuid, user)) return refuse('没有找到这辆车');
    // The code is checked against the contact's number, not the user's.
    if (!isSmsCodeCorrect(tel, code)) return refuse('验证码不正确');
    if (contacts.some(one => one.car === carGuid && one.tel === tel)) return refuse('该号码已经是紧急联络人');
    contacts.push({ car: carGuid, name, tel });
    return { msg: '添加成功' };
  },
} satisfies Partial<Handlers<UserService>>;
