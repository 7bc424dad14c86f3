import type { DashcamCloud } from '@/widget/script/url';
import type { DeviceCloudSetting } from '@/widget/script/dashcam/requests';
import { type Answers, refuse } from '../answers';
import { modelOf, vehicles } from '../vehicles';
import { later, type User } from '../world';
import { newClient, publish } from './broker';
import { parkingPhotos } from './media';
import { type Dashcam, events, ownDashcam, ownDashcams } from './world';

const loggedOut = () => refuse('请重新登录', 401);
const notYours = (user: User | undefined) => user ? refuse('没有找到这台记录仪') : loggedOut();

function record({ id, uuid, imei, etc, bound, sim }: Dashcam) {
  const vehicle = vehicles.find(one => one.id === bound!.car);
  return {
    eye_device_id: id, bind_token: bound!.token, etc,
    device_info: {
      id, imei, uuid, car_id: bound!.car, sim_number: sim.number,
      car_info: { car_pro: vehicle ? modelOf(vehicle) : '', car_num: vehicle?.car_num ?? '', car_guid: vehicle?.car_guid ?? '' },
    },
  };
}

const REPORT_MS = 500;
export const reportPlace = ({ uuid, place }: Dashcam) => void publish(`device/${uuid}/location`, { type: 'report_location', ...place, time: Math.floor(Date.now() / 1000) });
/** Whoever shows the settings of this dashcam hears of a change. */
export const reportSetting = ({ uuid, setting }: Dashcam) => void publish(`device/${uuid}/setting`, { type: 'sync_setting', data: setting });

const texts = ['wifi_password'];

export const dashcamAnswers = {
  'common/init': () => ({
    mqtt_config: { domain_name: 'localhost', tcp_port: 1883 }, device_config: { report_location_duration: 10 }, limit_speed: 200,
  }),
  'user/mqttClient': (_, { user }) => {
    if (!user) return loggedOut();
    const { id, password } = newClient(user);
    return { client_id: id, password };
  },
  'user/device': (_, { user }) => user ? ownDashcams(user).map(record) : loggedOut(),
  'Device/car': ({ eye_device_imei }, { user }) => {
    const cam = ownDashcams(user).find(({ imei }) => imei === eye_device_imei);
    return cam ? { car_num: vehicles.find(({ id }) => id === cam.bound!.car)?.car_num ?? '' } : refuse('这不是您的记录仪');
  },
  'Device/location': ({ eye_device_id }, { user }) => {
    const cam = ownDashcam(user, eye_device_id);
    if (!cam) return notYours(user);
    later(REPORT_MS, () => reportPlace(cam));
    return {};
  },
  'Device/lastParking': ({ eye_device_id }, { user }) => {
    const cam = ownDashcam(user, eye_device_id);
    return cam ? cam.parked ? { ...cam.parked, resources_list: parkingPhotos() } : null : notYours(user);
  },
  'Device/setting': ({ eye_device_id }, { user }) => ownDashcam(user, eye_device_id)?.setting ?? notYours(user),
  'PATCH Device/setting': ({ eye_device_id, ...changed }, { user }) => {
    const cam = ownDashcam(user, eye_device_id);
    if (!cam) return notYours(user);
    const values = Object.entries(changed).filter(([name]) => name in cam.setting).map(([name, value]) => [name, texts.includes(name) ? value : Number(value)]);
    Object.assign(cam.setting, Object.fromEntries(values) as Partial<DeviceCloudSetting>);
    later(REPORT_MS, () => reportSetting(cam));
    return {};
  },
  'device/event': (asked, { user }) => {
    const own = events.filter(({ eye_device_id }) => eye_device_id === asked.eye_device_id && ownDashcam(user, eye_device_id));
    if ('request_id' in asked) {
      const found = own.find(({ request_id }) => request_id === asked.request_id);
      if (found) found.read = true;
      return found ?? null;
    }
    const rows = own.filter(({ read }) => read === (asked.have_read === '1'));
    return { total: rows.length, rows: rows.slice(Number(asked.offset), Number(asked.offset) + Number(asked.limit)) };
  },
} satisfies Partial<Answers<DashcamCloud>>;
