/*
 * Describes the dashcam's switchable settings as data, tying a field of the device info to its
 * texts and to a function that builds the matching command. That function reads the new value out
 * of the complete info instead of receiving it alone, because some commands carry several settings
 * at once. The info passed in must therefore already contain the change, which
 * `getChangedSettings` supplies as a partial to merge.
 */
import type { DeviceCommand, DeviceActRequest, DeviceInfoReply } from '@/widget/script/dashcam/hotspot';

type Info = DeviceInfoReply;
type Field = 'broadcast' | 'audio' | 'fcamera' | 'monitor' | 'adas' | 'lane' | 'car' | 'stopgo' | 'dogs' | 'pon' | 'fm';
export interface Switch {
  field: Field;
  label: string;
  /** Name in messages. */
  name: string;
  /** Only the ETC model has it. */
  isEtcOnly?: true;
  /** The command that sends the settings in `newInfo` to the dashcam. */
  createCommand: (newInfo: Info, token: string) => DeviceActRequest;
}

/**
 * Any number other than 0 counts as on, so 2 is sent as 1; a missing value is sent as 0.
 */
const toFlag = (value: number) => (value ? 1 : 0);
const createSwitch = (
  field: Field,
  act: Extract<DeviceCommand, 'opbroadcast' | 'opaudio' | 'opmonitor' | 'opdogs'>,
  name: string,
  isEtcOnly?: true,
): Switch => ({
  field,
  label: name,
  name,
  isEtcOnly,
  createCommand: (newInfo, token) => ({ act, op: toFlag(newInfo[field]), token }),
});
/**
 * The ADAS switches share one command that carries all four flags. Turning on `lane` while `adas`
 * and `car` are 1 and `stopgo` is 0 sends op 1, lane 1, car 1, stopgo 0. Stale values for the
 * other three would overwrite them on the dashcam.
 */
const createAdasSwitch = (field: Field, label: string, name: string): Switch => ({
  field,
  label,
  name,
  isEtcOnly: true,
  createCommand: ({ adas, lane, car, stopgo }, token) => ({
    act: 'opadas',
    op: toFlag(adas),
    lane: toFlag(lane),
    car: toFlag(car),
    stopgo: toFlag(stopgo),
    token,
  }),
});
const createFmSwitch = (field: Field, name: string): Switch => ({
  field,
  label: name,
  name,
  isEtcOnly: true,
  // `frequency` isn't switched here but goes along with both flags, so it has to come from the
  // current info.
  createCommand: ({ fm, pon, frequency }, token) => ({
    act: 'opfm',
    op: toFlag(fm),
    pon: toFlag(pon),
    frequency,
    token,
  }),
});

export const deviceSwitches: Switch[] = [
  createSwitch('broadcast', 'opbroadcast', '开机播报'),
  createSwitch('audio', 'opaudio', '录音'),
];
export const rearCameraSwitch: Switch = {
  field: 'fcamera',
  label: '后置摄像头',
  name: '后置摄像头',
  isEtcOnly: true,
  createCommand: ({ fcamera }, token) => ({ act: 'opcamera', op: toFlag(fcamera), camera_id: 1, token }),
};
export const drivingSwitches: Switch[] = [
  createSwitch('monitor', 'opmonitor', '停车监控', true),
  createAdasSwitch('adas', 'ADAS', 'ADAS'),
  createAdasSwitch('lane', 'ADAS车道偏离提醒', 'ADAS车道偏离'),
  createAdasSwitch('car', 'ADAS注意前车提醒', 'ADAS注意前车'),
  createAdasSwitch('stopgo', 'ADAS前车起步提醒', 'ADAS前车起步'),
  createSwitch('dogs', 'opdogs', '电子狗'),
  createFmSwitch('pon', 'FM开机启动'),
  createFmSwitch('fm', 'FM'),
];

/**
 * `getChangedSettings` spells out the same three fields, so a further alert has to be added in
 * both places.
 */
export const ADAS_ALERTS: Field[] = ['lane', 'car', 'stopgo'];
/** Settings that a switch changes. `adas` also switches its three alerts. */
export const getChangedSettings = (field: Field, value: 0 | 1): Partial<Info> =>
  field === 'adas' ? { adas: value, lane: value, car: value, stopgo: value } : { [field]: value };
export const getResultText = ({ field, name }: Switch, value: 0 | 1) =>
  field === 'fcamera' && !value ? '后置摄像头关闭将无法进行车内录像' : `${name}${value ? '已打开' : '已关闭'}`;
