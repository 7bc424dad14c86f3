import { dashcams } from '@/widget/script/dashcam';
import type { DashcamDeviceRecord } from '@/widget/script/dashcam/requests';
import { whenLoggedIn } from '@/widget/script/tk';
import { openInWin } from '@/widget/script/win';
import type { DeviceHubParam } from '../hub/requests';

/** Where the home panel leads for a dashcam, or from the slide that adds one. */

export const openCloudSettings = (device?: DashcamDeviceRecord) => whenLoggedIn(() => openInWin({
  name: 'my-love-car', page: 'vtl-my-love-car', title: '我的爱车',
  data: device ? { isbind: true, eye_device_id: device.eye_device_id, uuid: device.device_info.uuid, etc: device.etc } : { isbind: false },
}));

const openHub = (data: DeviceHubParam) => openInWin({ name: 'vtl-shebei-fun', page: 'vtl-shebei-fun', title: '我的设备', data });

export const openNewHub = () => whenLoggedIn(() => openHub({ car_id: dashcams.car?.car_id ?? '', shebeistatus: 'NO' }));

export function openDeviceHub({ eye_device_id, bind_token, etc, device_info: { imei, car_id, sim_number, car_info } }: DashcamDeviceRecord) {
  const { car_num: carNum, car_guid, car_pro } = car_info ?? {};
  openHub({
    id: eye_device_id, eye_device_id, imei, bind_token, etc, car_id, sim_number, carNum, car_guid, car_pro, shebeistatus: dashcams.connected === imei ? 'YES' : 'binding',
  });
}

export const openIntroduction = () => openInWin({ name: 'vtl-learn-more', page: 'vtl-learn-more', title: 'Vantrel介绍' });

export const openAllMessages = ({ eye_device_id, bind_token: token, device_info: { uuid } }: DashcamDeviceRecord) =>
  openInWin({ name: 'vtl-vt-info-list', page: 'vtl-vt-info-list', title: 'Vantrel消息列表', data: { eye_device_id, token, uuid } });
