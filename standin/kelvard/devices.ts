/** The Kelvard devices, and which vehicle each is in. */
import { refuse } from '../handlers';
import { DAY_MS, getDateText, getTimeText } from '../times';
import { getVehicles, type Vehicle, vehicles } from '../vehicles';
import { createResettableRows, demoGuids, type User, users } from '../world';

/** A Kelvard device. `number` and `code` are printed on its box; the paid time is that of its data plan. */
export interface Device {
  number: string;
  code: string;
  user: string;
  order: string;
  boughtOn: string;
  /** Time of binding; empty while unbound. */
  boundAt: string;
  paidUntil: number;
  paidDays: number;
}
export const YEAR_DAYS = 365;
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
/** Devices that belong to no car yet, as printed on their boxes, with the name of their owner, if any. */
export const listUnboundDevices = () =>
  kelvardDevices
    .filter(({ number }) => !findVehicleByKelvard(number))
    .map(({ number, code, user }) => ({ number, code, owner: users.find(({ guid }) => guid === user)?.name }));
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
  const returned = kelvardDevices.filter(one => one.order === orderNumber);
  for (const one of returned) {
    const car = findVehicleByKelvard(one.number);
    if (car) car.obd = 'NO';
    kelvardDevices.splice(kelvardDevices.indexOf(one), 1);
  }
  return returned;
}
export const findVehicleByKelvard = (number: string) => vehicles.find(({ obd }) => obd === number);
/** Whether the device is the user's own, or has no existing owner. */
export const isAvailableTo = ({ user: owner }: Device, user: User) =>
  owner === user.guid || !users.some(({ guid }) => guid === owner);
export const findOwnDevice = (number: string, user?: User) =>
  kelvardDevices.find(one => one.number === number && one.user === user?.guid);
export const hasDevice = ({ obd }: Vehicle) => obd !== 'NO';
/** The car's `obd`: its device's number, YES if an unbound device is meant for it, else NO. */
export function getObdField(car: Vehicle) {
  if (hasDevice(car)) return car.obd;
  const unboundCount = unshippedDeviceCounters.reduce(
    (sum, count) => sum + count(car.user),
    kelvardDevices.filter(({ number, user }) => user === car.user && !findVehicleByKelvard(number)).length,
  );
  return getVehicles(car.user)
    .filter(one => !hasDevice(one))
    .indexOf(car) < unboundCount
    ? 'YES'
    : 'NO';
}
export const isDataPlanExpired = (number: string) =>
  (kelvardDevices.find(one => one.number === number)?.paidUntil ?? 0) < Date.now();
export const refuseUnknownDevice = () => refuse('没有找到该设备');
