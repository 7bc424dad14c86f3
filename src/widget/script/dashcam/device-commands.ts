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

/** A dashcam's state and settings; 0 means off. */
export interface DeviceInfoReply {
  imei: string;
  /** Id of the SIM card. */
  imsi: string;
  version: string;
  /** 0 to 15. */
  volume: number;
  /** The master switch of the driver's assistance; `lane`, `car` and `stopgo` are its alerts. */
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
  /** Knock sensitivity for parking watch (1–15); `thspg` is for clip locking (1–99), `thsps` for rescue (1–99). */
  thst: number;
  thspg: number;
  thsps: number;
}

/** For all commands but "info": the dashcam's bind token, or the bind request's while binding. */
interface Token {
  token: string;
}
interface Switch extends Token {
  op: OnOff;
}

/** Commands over the dashcam's hotspot, with their fields and successful replies. */
export interface DeviceCommands {
  info(sent: object): DeviceInfoReply;
  code(sent: Token): object;
  bind(sent: Token & { account: string; car_id: string; expire: number | string }): object;
  unbind(sent: Token & { account: string; car_id: string }): object;
  csim(sent: Token & { account: string }): object;
  /** Lists photos and videos, the oldest first: with `type` 0 the normal ones, with 1 the emergency ones. */
  glmedia(sent: Token & { type: 0 | 1 }): { media: MediaItem[] };
  dlmedia(sent: Token & { id: string; type: MediaType }): object;
  bdlmedia(sent: Token & { idlist: string[]; type: MediaType }): object;
  photo(sent: Token & { camera_id: CameraId }): object;
  /** Live picture: frame size in bytes and pixels, and the socket's port. */
  camera(sent: Token & { camera_id: CameraId; verify: 1 }): {
    size: number;
    port: number;
    width: number;
    height: number;
  };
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
export type DeviceCommand = keyof DeviceCommands;
export type DeviceActRequest<Name extends DeviceCommand = DeviceCommand> = { act: Name } & Parameters<
  DeviceCommands[Name]
>[0];

/** 400: `error_msg` is for the user; -1: wrong token. Both fields are missing if no reply came. */
export interface DeviceRefusal {
  error_code?: 400 | -1 | 1;
  error_msg?: string;
}
export type DeviceCommandReply<Name extends DeviceCommand> =
  | ({ error_code: 0; error_msg?: string } & ReturnType<DeviceCommands[Name]>)
  | DeviceRefusal;
