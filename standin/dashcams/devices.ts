import type { CameraId, DeviceInfoReply, MediaItem } from '@/widget/script/dashcam/hotspot';
import type { DashcamEventRecord, DeviceCloudSetting } from '@/widget/script/dashcam/requests';
import { DAY_MS } from '../times';
import { demoGuids, createResettableRows, type User } from '../world';
import { createExampleEmergencyMedia, createCollisionClips, createExampleNormalMedia } from './media';

export type RecorderSettings = Omit<DeviceInfoReply, 'imei' | 'imsi'>;

/** A dashcam: its state, and what the cloud stores about it. */
export interface Dashcam {
  /** The cloud's `eye_device_id`. */
  id: string;
  uuid: string;
  imei: string;
  /** The name of its hotspot. */
  wifi: string;
  etc: 1 | 2;
  /** `known`: the cloud finds the card's number by its IMSI. */
  sim: { imsi: string; number: string; known: boolean };
  /** Owner and car; `undefined` while it is unbound. */
  binding?: DashcamBinding;
  /** When the paid service ends, as a timestamp; the next owner keeps it. 0: never bound, first year free. */
  paidUntil: number;
  /** Guids of users who get no more coupons for binding this dashcam. Only the ETC model gives any. */
  usersWithGift: string[];
  /** Settings that `info` returns and commands change. */
  recorderSettings: RecorderSettings;
  /** Data limit over the SIM card in bytes per second. */
  dataRateLimit: number;
  /** The camera of its live picture. */
  liveCamera: CameraId;
  normal: MediaItem[];
  emergency: MediaItem[];
  cloudSettings: DeviceCloudSetting;
  position: { long: number; lat: number };
  /** Position when the ignition was last turned off. */
  parkingPosition?: { long: number; lat: number };
  /** Reaction to commands over the hotspot, and to the cloud's requests for live video or the other camera. */
  answers: 'usual' | 'refuses' | 'silent';
  /** How the cloud confirms reports: by a message at once, only in its list, or never. */
  confirms: 'at once' | 'list' | 'never';
}
export interface DashcamBinding {
  user: string;
  /** The id of the vehicle. */
  car: string;
  token: string;
  /** Timestamp of the binding. */
  since: number;
}

export const DEFAULT_RATE_LIMIT = 200;
export const NO_FENCE = {
  electric_fence_status: 2,
  electric_fence_long: -200,
  electric_fence_lat: 0,
  electric_fence_radius: 0,
} as const;
export const createRecorderSettings = (): RecorderSettings => ({
  version: 'V3.2.18',
  volume: 8,
  adas: 1,
  lane: 1,
  car: 1,
  stopgo: 0,
  dogs: 1,
  monitor: 1,
  fcamera: 1,
  audio: 1,
  broadcast: 1,
  fm: 0,
  pon: 0,
  frequency: 8800,
  autoupgrade: 1,
  thst: 6,
  thspg: 40,
  thsps: 60,
});

type DashcamFields = Partial<Dashcam> & Pick<Dashcam, 'etc'>;
const createDashcam = (
  number: number,
  {
    sim,
    cloudSettings,
    ...more
  }: Omit<DashcamFields, 'cloudSettings'> & { cloudSettings?: Partial<DeviceCloudSetting> },
): Dashcam => ({
  id: `eye-${number}`,
  uuid: `VT2611000${number}`,
  imei: `86753026110001${number}`,
  wifi: `VT365-00${number}`,
  sim: sim ?? { imsi: `46004261100001${number}`, number: `1440261100${number}`, known: true },
  paidUntil: 0,
  usersWithGift: more.binding ? [more.binding.user] : [],
  recorderSettings: createRecorderSettings(),
  dataRateLimit: DEFAULT_RATE_LIMIT,
  liveCamera: 0,
  normal: [],
  emergency: [],
  cloudSettings: {
    wifi_status: 1,
    wifi_password: `vantrel${number}00${number}`,
    voice_status: 1,
    stroke_status: 2,
    ...NO_FENCE,
    ...cloudSettings,
  },
  position: { long: 104.0712, lat: 30.5746 },
  answers: 'usual',
  confirms: 'at once',
  ...more,
});

const createBindingFields = (user: string, car: string, daysAgo: number, paidDaysLeft: number) => ({
  binding: { user, car, token: `bind-${user}-${car}`, since: Date.now() - daysAgo * DAY_MS },
  paidUntil: Date.now() + paidDaysLeft * DAY_MS,
});

const FENCE_SETTINGS = {
  stroke_status: 1,
  electric_fence_status: 1,
  electric_fence_long: 104.0712,
  electric_fence_lat: 30.5746,
  electric_fence_radius: 600,
};

/**
 * The owner has one of each model and the merchant one; two are new in their box, and the cloud doesn't know the SIM
 * card of the last.
 */
export const dashcams = createResettableRows<Dashcam>(() => [
  createDashcam(1, {
    etc: 1,
    ...createBindingFields(demoGuids.owner, '1', 360, 5),
    parkingPosition: { long: 104.0712, lat: 30.5746 },
    normal: createExampleNormalMedia(),
    emergency: createExampleEmergencyMedia(),
    cloudSettings: FENCE_SETTINGS,
  }),
  createDashcam(2, {
    etc: 2,
    ...createBindingFields(demoGuids.owner, '2', 31, 334),
    position: { long: 104.0816, lat: 30.5661 },
  }),
  createDashcam(3, {
    etc: 2,
    ...createBindingFields(demoGuids.merchant, '4', 420, 310),
    position: { long: 104.0623, lat: 30.5702 },
  }),
  createDashcam(4, { etc: 1 }),
  createDashcam(5, { etc: 2, sim: { imsi: '460042611000015', number: '14402611005', known: false } }),
]);

export const getOwnDashcams = (user: User | undefined) =>
  dashcams.filter(({ binding }) => binding && binding.user === user?.guid);
/** The user's own dashcam with this `eye_device_id`. */
export const findOwnDashcam = (user: User | undefined, id: string) => getOwnDashcams(user).find(one => one.id === id);

/** Users' requests to bind a dashcam. It accepts `bind` only with the token of such a request. */
export const bindRequests = createResettableRows<{
  token: string;
  user: string;
  car: string;
  /** Timestamp in seconds. */
  expires: number;
}>(() => []);
/** The hash by which a phone recognises the cloud's message about a dashcam's new SIM card. */
export const hashSimNumber = (number: string) => `sim-${number}`;

export interface StoredEvent extends DashcamEventRecord {
  read: boolean;
}
let lastEvent = 0;
export function createEvent(
  eye_device_id: string,
  event_type: DashcamEventRecord['event_type'],
  minutesAgo: number,
  more: Partial<StoredEvent> = {},
): StoredEvent {
  const create_time = Math.floor(Date.now() / 1000) - minutesAgo * 60;
  return {
    request_id: `event-${++lastEvent}`,
    eye_device_id,
    event_type,
    create_time,
    event_time: create_time,
    long: 104.0712,
    lat: 30.5746,
    resources_list: createCollisionClips({ isOutsideUploaded: false, isInsideUploaded: false }),
    read: false,
    ...more,
  };
}
const HOUR_MINUTES = 60;
/** The newest first: 14 unread, 4 read. The first collision has no clips yet, another one no position. */
export const events = createResettableRows<StoredEvent>(() => {
  lastEvent = 0;
  const outsideFence = { long: 104.0798, lat: 30.5812 };
  return [
    createEvent('eye-1', 'parking_collision', 1),
    createEvent('eye-1', 'out_of_range', 95, outsideFence),
    createEvent('eye-1', 'parking_collision', 26 * HOUR_MINUTES, {
      event_time: 0,
      resources_list: createCollisionClips(),
    }),
    createEvent('eye-1', 'parking_collision', 50 * HOUR_MINUTES, {
      resources_list: createCollisionClips({ isOutsideUploaded: false }),
    }),
    createEvent('eye-1', 'out_of_range', 75 * HOUR_MINUTES, outsideFence),
    createEvent('eye-1', 'parking_collision', 98 * HOUR_MINUTES, { long: 0, lat: 0 }),
    ...Array.from({ length: 12 }, (_, i) =>
      createEvent('eye-1', i % 3 ? 'parking_collision' : 'out_of_range', (120 + i * 31) * HOUR_MINUTES, {
        read: i >= 8,
        ...(i % 3 ? { resources_list: createCollisionClips() } : outsideFence),
      }),
    ),
  ];
});

export interface Toll {
  request_id: string;
  eye_device_id: string;
  /** Timestamp in seconds. */
  deduction_time: number;
  amount: number;
  long: number;
  lat: number;
}
const TOLL_COUNT = 12;
/** Tolls to the airport and back, newest first. */
export const tolls = createResettableRows<Toll>(() =>
  Array.from({ length: TOLL_COUNT }, (_, i) => ({
    request_id: `toll-${i + 1}`,
    eye_device_id: 'eye-1',
    deduction_time: Math.floor(Date.now() / 1000) - (5 + i * 53) * HOUR_MINUTES * 60,
    amount: [12.5, 9, 35, 4.75][i % 4]!,
    ...(i % 2 ? { long: 103.9587, lat: 30.5783 } : { long: 104.0543, lat: 30.5921 }),
  })),
);
