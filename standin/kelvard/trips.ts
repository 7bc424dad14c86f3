/** The cars' trips as a Kelvard device reports them: made up, but always the same. */
import type {
  DriveBehaviourReport,
  DrivingScore,
  HarshDriving,
  ObdPosition,
  ObdTripRecord,
} from '@/screens/vehicles/kelvard/requests';
import type { UserService } from '@/widget/script/url';
import { type Handlers, refuse } from '../handlers';
import { hashByte } from '../md5';
import { DAY_MS, formatDate, getDateText, MINUTE_MS } from '../times';
import { registerVehicleFigures } from '../vehicles';
import { createResettableRows } from '../world';
import { findOwnDevice, getObdField, kelvardDevices, refuseUnknownDevice } from './devices';

/** Kilometres between two services of a car. */
const SERVICE_INTERVAL_KM = 5000;

/**
 * Middle of the round on which `getPositionAt` places cars and trip points.
 */
const CENTRE = { lat: 30.572, lon: 104.066 };
/**
 * Time for one full round; positions repeat after it.
 */
const CIRCLE_MS = 12 * MINUTE_MS;
const CIRCLE_DEGREES = 0.012;
/** Position on a round through the city at this time. */
export function getPositionAt(time: number, offset = 0): ObdPosition {
  // Depends on nothing but the arguments, so a trip drawn again has the same track. Three minutes
  // into a round without offset is a quarter turn: latitude 30.572 + 0.012 = 30.584, longitude
  // 104.066. The round is 1.3 times as wide in degrees of longitude as in latitude.
  const angle = ((time % CIRCLE_MS) / CIRCLE_MS) * 2 * Math.PI + offset;
  return {
    lat: Number((CENTRE.lat + CIRCLE_DEGREES * Math.sin(angle)).toFixed(6)),
    lon: Number((CENTRE.lon + 1.3 * CIRCLE_DEGREES * Math.cos(angle)).toFixed(6)),
  };
}

/** Ids of deleted trips. */
const deletedTrips = createResettableRows<string>(() => []);
/**
 * Turns minutes since midnight into hours and minutes: 485 becomes 08:05. It doesn't wrap at 24
 * hours, which the trips here never reach: the latest ends by minute 1147, 19:07.
 */
const formatMinutes = (minutes: number) =>
  `${String(Math.floor(minutes / 60)).padStart(2, '0')}:${String(minutes % 60).padStart(2, '0')}`;
/**
 * Gives 18 to 42 minutes. For day 20000 the first trip takes 18 and the second 25. `createReport`
 * calls it again to get a trip's length from its id alone.
 */
const getTripMinutes = (day: number, i = 0) => 18 + ((day + i * 7) % 25);
/**
 * Every trip has the same average speed, 36.6 km/h.
 */
const METRES_A_MINUTE = 610;
/**
 * `pointCount` is for 'Obd/getDriveLog' only; 'Obd/driveList' takes it out of its answer.
 */
type Trip = ObdTripRecord & { pointCount: number };
/** Trips on a date: made up, but always the same. None three days ago. */
function getTripsOn(number: string, date: string): Trip[] {
  const since = kelvardDevices.find(one => one.number === number)?.boundAt;
  // Local midnight. An invalid date gives NaN, which passes into `ago` and is caught below.
  const start = new Date(date).setHours(0, 0, 0, 0);
  // Rounded because two midnights are not a whole number of 24-hour days apart when the clock
  // changes in between.
  const ago = Math.round((new Date().setHours(0, 0, 0, 0) - start) / DAY_MS);
  if (!since || Number.isNaN(ago) || ago < 0 || ago === 3) return [];
  // This day number decides how many trips there are and how long they take, so a date gives the
  // same trips on each call.
  const day = Math.floor(start / DAY_MS);
  // Start minutes: 00:15, 08:00, 12:25 and 18:25. Odd days leave out the last. The filter at the
  // end drops trips that are deleted, began before the binding or are not over yet.
  return [15, 480, 745, 1105]
    .slice(0, 4 - (day % 2))
    .map((minute, i) => {
      const tripLength = getTripMinutes(day, i);
      const [from, to] = [start + minute * 60_000, start + (minute + tripLength) * 60_000];
      // `createReport` splits the id at its dashes, so a device number must not contain one.
      // `miles` is in metres: 30 minutes give 18300. The fourth trip has a single point; the
      // others have six a minute.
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
 * Adds up metres and rounds once at the end, so the rounding errors of single trips don't pile up.
 */
const sumKilometres = (trips: Trip[]) => roundToTenth(trips.reduce((sum, { miles }) => sum + miles, 0) / 1000);

/**
 * Works from the route id alone, without looking the trip up, so the same id gives the same
 * report.
 */
function createReport(route: string): DriveBehaviourReport {
  const seed = hashByte(route);
  const ji = getHarshEvents(route);
  // Skips the device number and reads the day and the trip's place in the day.
  const [, day, i] = route.split('-').map(Number);
  const slow = 4 + (seed % 3);
  const fast = seed % 4;
  // `zhongsu_km` is what remains, so that the four distances add up to the trip. An 18-minute trip
  // has 10.98 km; less 6 slow and 1 fast that leaves 4.0 after rounding. Even the shortest trip
  // leaves more than 0. Without fast kilometres `gaosu_time` is 0 too.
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
 * The place in this list picks the bits of the hash, so a new order changes the events of existing
 * trips. A kind counts if its bit and the next are both set: byte 12 (binary 1100) gives only
 * 'zhuanwan', at index 2.
 */
const harshKinds: HarshDriving[] = ['jiasu', 'jiansu', 'zhuanwan', 'biandao', 'youmen', 'chaosu'];
const countByKind = (count: (kind: HarshDriving, index: number) => number) =>
  Object.fromEntries(harshKinds.map((kind, index) => [kind, count(kind, index)])) as Record<HarshDriving, number>;
/** Harsh events on a trip: 0 or 1 of each. */
const getHarshEvents = (route: string) =>
  countByKind((_, index) => (hashByte(route) >> index) & (hashByte(route) >> (index + 1)) & 1);
function scoreTrips(trips: Trip[]): DrivingScore {
  const eventsByTrip = trips.map(({ route_id }) => getHarshEvents(route_id));
  const info = countByKind(kind => eventsByTrip.reduce((sum, one) => sum + one[kind], 0));
  const total = Object.values(info).reduce((sum, one) => sum + one, 0);
  // Without trips the divisor is 1, which avoids 0 / 0 and gives the full score of 100.
  const perTrip = total / (trips.length || 1);
  // Each event per trip costs 20 points. 3 events on 2 trips make 1.5, so the score is 70 and the
  // level 3.5, rounded to 4. Six events on each trip would go below 0, hence the limit.
  const standardScore = Math.max(0, Math.round(100 - 20 * perTrip));
  return {
    miles: sumKilometres(trips),
    total,
    standardScore,
    standardLevel: Math.round(standardScore / 20),
    info,
  };
}
// Counts today's trips only. A car whose `obd` matches no device has no trips and gets '0' for
// both.
registerVehicleFigures(car => {
  const { miles, total } = scoreTrips(getRecentTrips(car.obd));
  return { route: String(miles), danger: String(total), obd: getObdField(car) };
});

export const tripHandlers = {
  'Obd/obdMiles': ({ obd }, { user }) => {
    const boundAt = findOwnDevice(obd, user)?.boundAt;
    if (!boundAt) return refuseUnknownDevice();
    // Full 24-hour days, not calendar dates.
    const cha_day = Math.floor((Date.now() - Date.parse(boundAt)) / DAY_MS);
    // One day more, as the time since binding can touch an extra date: 34 hours from 22:00 to
    // 08:00 are 1 full day but three dates. Trips before the binding are filtered out anyway.
    const miles = Math.round(sumKilometres(getRecentTrips(obd, cha_day + 1)));
    // The next multiple of the interval above the mileage: 4200 gives 5000, and exactly 5000 gives
    // 10000.
    return { cha_day, miles, jy_miles: (Math.floor(miles / SERVICE_INTERVAL_KM) + 1) * SERVICE_INTERVAL_KM };
  },
  'Obd/driveList': ({ obd, date }, { user }) => {
    if (!findOwnDevice(obd, user)) return refuseUnknownDevice();
    const list = getTripsOn(obd, date);
    return { total_miles: sumKilometres(list), list: list.map(({ pointCount: _points, ...trip }) => trip) };
  },
  'Obd/delroute': ({ obd, route_id }, { user }) => {
    if (!findOwnDevice(obd, user)) return refuseUnknownDevice();
    // Trips are computed, not stored, so only the id is kept. `getTripsOn` leaves it out from then
    // on, which also changes sums and scores.
    deletedTrips.push(route_id);
    return {};
  },
  'Obd/getDriveLog': ({ obd, st, et }, { user }) => {
    // The start time serves twice: it gives the date to search and must match the trip's
    // `fir_time` exactly.
    const trip = findOwnDevice(obd, user) && getTripsOn(obd, formatDate(Number(st))).find(one => one.fir_time === st);
    if (!trip) return refuseUnknownDevice();
    // Speeds in km/h, with a stretch of speeding.
    const speeds = [26, 38, 55, 72, 95, 110, 128, 60];
    // Spreads the points evenly from `st`, the last one falling just before `et`. The fraction
    // stays below 1, so the speed index never passes the end of the list: point 96 of 192 gets
    // index 4, 95 km/h.
    const poi = Array.from({ length: trip.pointCount }, (_, i) => ({
      ...getPositionAt(Number(st) + ((Number(et) - Number(st)) * i) / trip.pointCount),
      speed: speeds[Math.floor((i / trip.pointCount) * speeds.length)]!,
    }));
    return { poi, count: poi.length };
  },
  'Obd/getDriveInfo': ({ obd, route }, { user }) =>
    findOwnDevice(obd, user) ? createReport(route) : refuseUnknownDevice(),
  'Obd/badDrive': ({ obd }, { user }) =>
    findOwnDevice(obd, user) && getRecentTrips(obd, 6).length
      ? scoreTrips(getRecentTrips(obd, 6))
      : refuse('暂无驾驶数据'),
  'Obd/badDrive_oneDay': ({ obd, date }, { user }) =>
    findOwnDevice(obd, user) && getTripsOn(obd, date).length
      ? scoreTrips(getTripsOn(obd, date))
      : refuse('当天没有驾驶数据'),
} satisfies Partial<Handlers<UserService>>;
