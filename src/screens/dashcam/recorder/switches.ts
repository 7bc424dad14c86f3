import type { Act, DeviceActRequest, DeviceInfoReply } from '@/widget/script/dashcam/device';

type Info = DeviceInfoReply;
type Field = 'broadcast' | 'audio' | 'fcamera' | 'monitor' | 'adas' | 'lane' | 'car' | 'stopgo' | 'dogs' | 'pon' | 'fm';
export interface Switch {
  field: Field;
  label: string;
  /** What messages call it. */
  name: string;
  /** Only the ETC model has it. */
  etc?: true;
  /** The command that makes the dashcam as `wanted` says. */
  command: (wanted: Info, token: string) => DeviceActRequest;
}

const onOff = (value: number) => value ? 1 : 0;
const simple = (field: Field, act: Extract<Act, 'opbroadcast' | 'opaudio' | 'opmonitor' | 'opdogs'>, name: string, etc?: true): Switch =>
  ({ field, label: name, name, etc, command: (wanted, token) => ({ act, op: onOff(wanted[field]), token }) });
const assistance = (field: Field, label: string, name: string): Switch => ({
  field, label, name, etc: true,
  command: ({ adas, lane, car, stopgo }, token) => ({ act: 'opadas', op: onOff(adas), lane: onOff(lane), car: onOff(car), stopgo: onOff(stopgo), token }),
});
const radio = (field: Field, name: string): Switch =>
  ({ field, label: name, name, etc: true, command: ({ fm, pon, frequency }, token) => ({ act: 'opfm', op: onOff(fm), pon: onOff(pon), frequency, token }) });

export const aboutDevice: Switch[] = [simple('broadcast', 'opbroadcast', '开机播报'), simple('audio', 'opaudio', '录音')];
export const rearCamera: Switch = {
  field: 'fcamera', label: '后置摄像头', name: '后置摄像头', etc: true, command: ({ fcamera }, token) => ({ act: 'opcamera', op: onOff(fcamera), camera_id: 1, token }),
};
export const aboutDriving: Switch[] = [
  simple('monitor', 'opmonitor', '停车监控', true),
  assistance('adas', 'ADAS', 'ADAS'),
  assistance('lane', 'ADAS车道偏离提醒', 'ADAS车道偏离'),
  assistance('car', 'ADAS注意前车提醒', 'ADAS注意前车'),
  assistance('stopgo', 'ADAS前车起步提醒', 'ADAS前车起步'),
  simple('dogs', 'opdogs', '电子狗'),
  radio('pon', 'FM开机启动'),
  radio('fm', 'FM'),
];

export const ALERTS: Field[] = ['lane', 'car', 'stopgo'];
/** What a switch changes: the master of the driver's assistance takes its alerts along. */
export const changes = (field: Field, value: 0 | 1): Partial<Info> => field === 'adas' ? { adas: value, lane: value, car: value, stopgo: value } : { [field]: value };
export const resultOf = ({ field, name }: Switch, value: 0 | 1) =>
  field === 'fcamera' && !value ? '后置摄像头关闭将无法进行车内录像' : `${name}${value ? '已打开' : '已关闭'}`;
