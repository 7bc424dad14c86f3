import type { DashcamCloud } from '@/widget/script/url';
import { type Answers, refuse } from './answers';

export const dashcam = {
  'common/init': () => ({
    mqtt_config: { domain_name: 'localhost', tcp_port: 1883 }, device_config: { report_location_duration: 10 }, limit_speed: 200,
  }),
  'user/mqttClient': (_, { user }) => user ? { client_id: `phone-${user.guid}`, password: user.token } : refuse('请重新登录', 401),
  // Only the dashcam with this number has parked so far.
  'Device/lastParking': ({ eye_device_id }) => eye_device_id === '1' ? { long: 104.0712, lat: 30.5746 } : refuse('没有停车记录'),
} satisfies Partial<Answers<DashcamCloud>>;
