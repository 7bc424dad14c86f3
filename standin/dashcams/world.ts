import type { DashcamEventRecord, DeviceCloudSetting } from '@/widget/script/dashcam/requests';
import type { CameraId, DeviceInfoReply, MediaItem } from '@/widget/script/dashcam/device';
import { emergencyMedia, knockClips, normalMedia } from './media';
import { accounts, table, type User } from '../world';

export type Recorder = Omit<DeviceInfoReply, 'imei' | 'imsi'>;

/** One dashcam: what its owner, its hotspot and the cloud know of it. */
export interface Dashcam {
  /** The cloud's `eye_device_id`. */
  id: string;
  uuid: string;
  imei: string;
  /** The name of its hotspot. */
  wifi: string;
  etc: 1 | 2;
  /** The number stands on the card; the cloud knows most cards by their IMSI. */
  sim: { imsi: string; number: string; known: boolean };
  /** Whose it is. A new one in its box is nobody's. */
  bound?: Bound;
  /** Until when its service is paid for, in milliseconds, whoever has it. 0: it was never bound, and its first year is free. */
  paidUntil: number;
  /** The users who have had the coupons that come with the ETC model. */
  gifted: string[];
  /** What "info" tells and the other commands change. */
  recorder: Recorder;
  /** Bytes a second that it may send over its SIM card. */
  limit: number;
  /** The camera of its live picture. */
  filming: CameraId;
  normal: MediaItem[];
  emergency: MediaItem[];
  setting: DeviceCloudSetting;
  place: { long: number; lat: number };
  /** Where it was when the ignition went off. */
  parked?: { long: number; lat: number };
  /** How it answers over its hotspot. */
  answers: 'usual' | 'refuses' | 'silent';
  /** Whether the cloud tells at once what the dashcam has reported, only has it in its list, or never hears of it. */
  confirms: 'at once' | 'list' | 'never';
}
export interface Bound {
  user: string;
  /** The id of the vehicle. */
  car: string;
  token: string;
  /** Since when it is bound, in milliseconds. */
  since: number;
}

export const DAY_MS = 86_400_000;
export const NORMAL_LIMIT = 200;
export const NO_FENCE = { electric_fence_status: 2, electric_fence_long: -200, electric_fence_lat: 0, electric_fence_radius: 0 } as const;
export const firstRecorder = (): Recorder => ({
  version: 'V3.2.18', volume: 8, adas: 1, lane: 1, car: 1, stopgo: 0, dogs: 1, monitor: 1, fcamera: 1, audio: 1, broadcast: 1, fm: 0, pon: 0, frequency: 8800, autoupgrade: 1,
  thst: 6, thspg: 40, thsps: 60,
});

type Given = Partial<Dashcam> & Pick<Dashcam, 'etc'>;
const dashcam = (number: number, { sim, setting, ...more }: Omit<Given, 'setting'> & { setting?: Partial<DeviceCloudSetting> }): Dashcam => ({
  id: `eye-${number}`, uuid: `VT2611000${number}`, imei: `86753026110001${number}`, wifi: `VT365-00${number}`,
  sim: sim ?? { imsi: `46004261100001${number}`, number: `1440261100${number}`, known: true },
  paidUntil: 0, gifted: more.bound ? [more.bound.user] : [], recorder: firstRecorder(), limit: NORMAL_LIMIT, filming: 0, normal: [], emergency: [],
  setting: { wifi_status: 1, wifi_password: `vantrel${number}00${number}`, voice_status: 1, stroke_status: 2, ...NO_FENCE, ...setting },
  place: { long: 104.0712, lat: 30.5746 }, answers: 'usual', confirms: 'at once', ...more,
});

const boundTo = (user: string, car: string, since: number, paidFor: number) =>
  ({ bound: { user, car, token: `bind-${user}-${car}`, since: Date.now() - since * DAY_MS }, paidUntil: Date.now() + paidFor * DAY_MS });

const guarded = { stroke_status: 1, electric_fence_status: 1, electric_fence_long: 104.0712, electric_fence_lat: 30.5746, electric_fence_radius: 600 };

/** The owner has one of each model and the merchant one; two are new in their box, and the cloud doesn't know the SIM card of the last. */
export const dashcams = table<Dashcam>(() => [
  dashcam(1, { etc: 1, ...boundTo(accounts.owner, '1', 360, 5), parked: { long: 104.0712, lat: 30.5746 }, normal: normalMedia(), emergency: emergencyMedia(), setting: guarded }),
  dashcam(2, { etc: 2, ...boundTo(accounts.owner, '2', 31, 334), place: { long: 104.0816, lat: 30.5661 } }),
  dashcam(3, { etc: 2, ...boundTo(accounts.merchant, '4', 420, 310), place: { long: 104.0623, lat: 30.5702 } }),
  dashcam(4, { etc: 1 }),
  dashcam(5, { etc: 2, sim: { imsi: '460042611000015', number: '14402611005', known: false } }),
]);

export const ownDashcams = (user: User | undefined) => dashcams.filter(({ bound }) => bound && bound.user === user?.guid);
/** The user's own dashcam with this `eye_device_id`. */
export const ownDashcam = (user: User | undefined, id: string) => ownDashcams(user).find(one => one.id === id);

/** What users asked the cloud for before they bind a dashcam: its token makes the dashcam take the command. */
export const bindRequests = table<{ token: string; user: string; car: string; /** Seconds. */ expires: number }>(() => []);
/** Stands in the cloud's message about a new SIM card, and in its answer to who asks for one. */
export const simHash = (number: string) => `sim-${number}`;

export interface KeptEvent extends DashcamEventRecord { read: boolean }
let lastEvent = 0;
export function event(eye_device_id: string, event_type: DashcamEventRecord['event_type'], minutesAgo: number, more: Partial<KeptEvent> = {}): KeptEvent {
  const create_time = Math.floor(Date.now() / 1000) - minutesAgo * 60;
  return {
    request_id: `event-${++lastEvent}`, eye_device_id, event_type, create_time, event_time: create_time, long: 104.0712, lat: 30.5746,
    resources_list: knockClips({ outside: false, inside: false }), read: false, ...more,
  };
}
const HOUR = 60;
/** The newest first: fourteen that nobody has read, and four more. The first knock is still fresh, and the position of one is unknown. */
export const events = table<KeptEvent>(() => {
  lastEvent = 0;
  const outside = { long: 104.0798, lat: 30.5812 };
  return [
    event('eye-1', 'parking_collision', 1),
    event('eye-1', 'out_of_range', 95, outside),
    event('eye-1', 'parking_collision', 26 * HOUR, { event_time: 0, resources_list: knockClips() }),
    event('eye-1', 'parking_collision', 50 * HOUR, { resources_list: knockClips({ outside: false }) }),
    event('eye-1', 'out_of_range', 75 * HOUR, outside),
    event('eye-1', 'parking_collision', 98 * HOUR, { long: 0, lat: 0 }),
    ...Array.from({ length: 12 }, (_, i) => event('eye-1', i % 3 ? 'parking_collision' : 'out_of_range', (120 + i * 31) * HOUR, { read: i >= 8, ...i % 3 ? { resources_list: knockClips() } : outside })),
  ];
});

export interface Toll { request_id: string; eye_device_id: string; /** Seconds. */ deduction_time: number; amount: number; long: number; lat: number }
const TOLLS = 12;
/** The newest first: to the airport and back. */
export const tolls = table<Toll>(() => Array.from({ length: TOLLS }, (_, i) => ({
  request_id: `toll-${i + 1}`, eye_device_id: 'eye-1', deduction_time: Math.floor(Date.now() / 1000) - (5 + i * 53) * HOUR * 60, amount: [12.5, 9, 35, 4.75][i % 4]!,
  ...i % 2 ? { long: 103.9587, lat: 30.5783 } : { long: 104.0543, lat: 30.5921 },
})));
