import { phone } from '@/engine/phone';
import { store } from '@/engine/store';
import { forTap, besideLoader, type LoaderMode, type More, send } from '../url';
import { _showToast } from '../tk';

type OnOff = 0 | 1;
/** 0 the front camera, 1 the rear one. */
export type CameraId = 0 | 1;
/** 0 a video, 1 a photo. */
export type MediaType = 0 | 1;
/** One photo or video on the dashcam. */
export interface MediaItem {
  id: string | number;
  type: MediaType;
  /** In milliseconds. */
  create_time: number;
  filename: string;
}

/** What a dashcam tells of itself. Every switch is off at 0. */
export interface DeviceInfoReply {
  imei: string;
  /** Names the SIM card. */
  imsi: string;
  version: string;
  /** 0 to 15. */
  volume: number;
  /** The master switch of the driver's assistance, and its three alerts. */
  adas: number;
  lane: number;
  car: number;
  stopgo: number;
  dogs: number;
  monitor: number;
  /** The rear camera. */
  fcamera: number;
  audio: number;
  broadcast: number;
  fm: number;
  pon: number;
  /** In MHz times 100. */
  frequency: number;
  autoupgrade: number;
  /** How easily the parked car, the vibration latch and the rescue take a knock for one: 1 to 15, 1 to 99, 1 to 99. */
  thst: number;
  thspg: number;
  thsps: number;
}

/** Carried by all commands but "info": the dashcam's bind token, or the bind request's own while it is being bound. */
interface Token { token: string }
interface Switch extends Token { op: OnOff }

/** What a dashcam does over its hotspot: what each command takes, and what it answers on success. */
export interface DeviceCommands {
  info(sent: object): DeviceInfoReply;
  code(sent: Token): object;
  bind(sent: Token & { account: string; car_id: string; expire: number | string }): object;
  unbind(sent: Token & { account: string; car_id: string }): object;
  csim(sent: Token & { account: string }): object;
  /** 0 the normal recordings, 1 the emergency ones; the oldest first. */
  glmedia(sent: Token & { type: 0 | 1 }): { media: MediaItem[] };
  dlmedia(sent: Token & { id: string; type: MediaType }): object;
  bdlmedia(sent: Token & { idlist: string[]; type: MediaType }): object;
  photo(sent: Token & { camera_id: CameraId }): object;
  /** Where the live frames come from: their size in bytes and in pixels, and the port of the socket. */
  camera(sent: Token & { camera_id: CameraId; verify: 1 }): { size: number; port: number; width: number; height: number };
  limit(sent: Token & { speed: number }): object;
  keep(sent: Token): object;
  opwifi(sent: Switch & { ssid: string; password: string }): object;
  opbroadcast(sent: Switch): object;
  opaudio(sent: Switch): object;
  opmonitor(sent: Switch): object;
  opdogs(sent: Switch): object;
  opcamera(sent: Switch & { camera_id: 1 }): object;
  opadas(sent: Switch & Record<'lane' | 'car' | 'stopgo', OnOff | '0' | '1'>): object;
  opvolume(sent: Token & { volume: number }): object;
  opfm(sent: Switch & { frequency: number | string; pon: OnOff }): object;
  collision(sent: Token & Record<'thst' | 'thspg' | 'thsps', number>): object;
  format(sent: Token): object;
  reset(sent: Token): object;
  autoupgrade(sent: Switch): object;
}
export type Act = keyof DeviceCommands;
export type DeviceActRequest<Name extends Act = Act> = { act: Name } & Parameters<DeviceCommands[Name]>[0];

/** 400 comes with a reason for the user, -1 says that the token is not this dashcam's. Without an answer both are missing. */
export interface DeviceRefusal { error_code?: 400 | -1 | 1; error_msg?: string }
export type DeviceActReply<Name extends Act> = { error_code: 0; error_msg?: string } & ReturnType<DeviceCommands[Name]> | DeviceRefusal;

export const NOT_CONNECTED = '请连接设备wifi';

/** Where the app finds what a dashcam's hotspot serves: "/file/image?id=3", or "/device/" for its commands. The host carries it there. */
export const deviceAddress = (path: string) => `/hotspot/${encodeURIComponent(phone.wifi || '-')}${path}`;

/** The line on which the dashcam sends its live picture. */
export const liveAddress = (port: number) => `/live?${new URLSearchParams({ wifi: phone.wifi, port: String(port) })}`;

/** Commands that carry the token of a bind request, which no hotspot is known by. */
const BINDING: Act[] = ['code', 'bind'];
const isForAnother = ({ act, token }: { act: Act; token?: string }) => Boolean(token) && !BINDING.includes(act) && store.get('imeitoken') !== token;

/** Some dashcams write their numbers as texts, and these, which only look like numbers, as numbers. */
const TEXTS = ['imei', 'imsi', 'version', 'error_msg'];
function setRight(reply: object) {
  for (const [name, value] of Object.entries(reply) as [string, unknown][]) {
    if (TEXTS.includes(name)) Object.assign(reply, { [name]: String(value) });
    else if (typeof value === 'string' && /^-?\d+$/.test(value)) Object.assign(reply, { [name]: Number(value) });
  }
}

const INFO_SECONDS = 5, SECONDS = 60;

/**
 * Sends a command to the dashcam whose hotspot the phone is on. The reply goes to `fun` and settles the request, a refusal and a missing answer too.
 * One that is meant for another dashcam doesn't go out.
 */
export async function _vtlj_Api<Name extends Act>(
  fun: ((reply: DeviceActReply<Name>) => unknown) | '', command: DeviceActRequest<Name>, text: LoaderMode = '', more: Omit<More, 'cache'> = {},
): Promise<DeviceActReply<Name>> {
  if (isForAnother(command)) {
    const refusal: DeviceRefusal = { error_code: 400, error_msg: NOT_CONNECTED };
    if (fun) fun(refusal);
    return refusal;
  }
  const tell = forTap(text, more);
  const reply = await send<DeviceActReply<Name>>(told => {
    setRight(told);
    if (fun) fun(told);
  }, {
    url: deviceAddress('/device/'), json: command, headers: { 'Content-Type': 'application/json' }, seconds: command.act === 'info' ? INFO_SECONDS : SECONDS, nearby: true,
  }, {
    path: command.act,
    ...besideLoader(text),
    failed() {
      if (fun) fun({});
      tell(NOT_CONNECTED);
      return {};
    },
  }, more);
  return reply ?? {};
}

/** Says why the dashcam did not do what a tap asked for. */
export const tellDeviceRefusal = ({ error_msg }: DeviceRefusal) => _showToast(error_msg || NOT_CONNECTED);
