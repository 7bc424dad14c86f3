/** The dashcam cloud: the user's dashcams with their positions, settings and messages. */
import type { DeviceCloudSetting } from '@/widget/script/dashcam/requests';
import type { DashcamCloud } from '@/widget/script/url';
import { type Handlers, refuse } from '../handlers';
import { getModelName, vehicles } from '../vehicles';
import { runLater, update, type User } from '../world';
import { createMqttLogin, publish } from './broker';
import { type Dashcam, events, findOwnDashcam, getOwnDashcams } from './devices';
import { createParkingPhotos } from './media';

const refuseGuest = () => refuse('请重新登录', 401);
const refuseUnknownDashcam = (user: User | undefined) => (user ? refuse('没有找到这台记录仪') : refuseGuest());

function toDeviceRecord({ id, uuid, imei, etc, binding, sim }: Dashcam) {
  const vehicle = vehicles.find(one => one.id === binding!.car);
  return {
    eye_device_id: id,
    bind_token: binding!.token,
    etc,
    device_info: {
      id,
      imei,
      uuid,
      car_id: binding!.car,
      sim_number: sim.number,
      car_info: {
        car_pro: vehicle ? getModelName(vehicle) : '',
        car_num: vehicle?.car_num ?? '',
        car_guid: vehicle?.car_guid ?? '',
      },
    },
  };
}

const REPORT_DELAY_MS = 500;
export const publishPosition = ({ uuid, position }: Dashcam) =>
  void publish(`device/${uuid}/location`, {
    type: 'report_location',
    ...position,
    time: Math.floor(Date.now() / 1000),
  });
/** Publishes the settings to the phones that show them. */
export const publishSettings = ({ uuid, cloudSettings }: Dashcam) =>
  void publish(`device/${uuid}/setting`, { type: 'sync_setting', data: cloudSettings });

const textFields = ['wifi_password'];

export const dashcamCloudHandlers = {
  'common/init': () => ({
    mqtt_config: { domain_name: 'localhost', tcp_port: 1883 },
    device_config: { report_location_duration: 10 },
    limit_speed: 200,
  }),
  'user/mqttClient': (_, { user }) => {
    if (!user) return refuseGuest();
    const { id, password } = createMqttLogin(user);
    return { client_id: id, password };
  },
  'user/device': (_, { user }) => (user ? getOwnDashcams(user).map(toDeviceRecord) : refuseGuest()),
  'Device/car': ({ eye_device_imei }, { user }) => {
    const cam = getOwnDashcams(user).find(({ imei }) => imei === eye_device_imei);
    return cam
      ? { car_num: vehicles.find(({ id }) => id === cam.binding!.car)?.car_num ?? '' }
      : refuse('这不是您的记录仪');
  },
  'Device/location': ({ eye_device_id }, { user }) => {
    const cam = findOwnDashcam(user, eye_device_id);
    if (!cam) return refuseUnknownDashcam(user);
    runLater(REPORT_DELAY_MS, () => publishPosition(cam));
    return {};
  },
  'Device/lastParking': ({ eye_device_id }, { user }) => {
    const cam = findOwnDashcam(user, eye_device_id);
    return cam
      ? cam.parkingPosition
        ? { ...cam.parkingPosition, resources_list: createParkingPhotos() }
        : null
      : refuseUnknownDashcam(user);
  },
  'Device/setting': ({ eye_device_id }, { user }) =>
    findOwnDashcam(user, eye_device_id)?.cloudSettings ?? refuseUnknownDashcam(user),
  'PATCH Device/setting': ({ eye_device_id, ...changed }, { user }) => {
    const cam = findOwnDashcam(user, eye_device_id);
    if (!cam) return refuseUnknownDashcam(user);
    const values = Object.entries(changed)
      .filter(([name]) => name in cam.cloudSettings)
      .map(([name, value]) => [name, textFields.includes(name) ? value : Number(value)]);
    update(cam.cloudSettings, Object.fromEntries(values) as Partial<DeviceCloudSetting>);
    runLater(REPORT_DELAY_MS, () => publishSettings(cam));
    return {};
  },
  'device/event': (fields, { user }) => {
    const ownEvents = events.filter(
      ({ eye_device_id }) => eye_device_id === fields.eye_device_id && findOwnDashcam(user, eye_device_id),
    );
    if ('request_id' in fields) {
      const found = ownEvents.find(({ request_id }) => request_id === fields.request_id);
      if (found) found.read = true;
      return found ?? null;
    }
    const rows = ownEvents.filter(({ read }) => read === (fields.have_read === '1'));
    return {
      total: rows.length,
      rows: rows.slice(Number(fields.offset), Number(fields.offset) + Number(fields.limit)),
    };
  },
} satisfies Partial<Handlers<DashcamCloud>>;
