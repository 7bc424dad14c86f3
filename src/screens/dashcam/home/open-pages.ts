import { dashcams, refreshDashcams } from '@/widget/script/dashcam';
import type { DashcamDeviceRecord } from '@/widget/script/dashcam/requests';
import { _isLogin, whenLoggedIn, withLoader } from '@/widget/script/tk';
import { openInWin } from '@/widget/script/win';
import type { DashcamHubParam } from '../hub/requests';

/** Opens the pages behind the home page's dashcam panel. */

/** Calls `open` with the dashcam, if any. A guest logs in first, and may turn out to have one. */
function runWithDashcam(open: (dashcam?: DashcamDeviceRecord) => void, shownDashcam?: DashcamDeviceRecord) {
  if (_isLogin()) return open(shownDashcam);
  whenLoggedIn(async () => {
    await withLoader(() => refreshDashcams());
    if (dashcams.list) open(dashcams.list[0]);
  });
}

const createSettingsParam = (dashcam?: DashcamDeviceRecord) =>
  dashcam
    ? { isbind: true as const, eye_device_id: dashcam.eye_device_id, uuid: dashcam.device_info.uuid, etc: dashcam.etc }
    : { isbind: false as const };
const openSettingsOf = (dashcam?: DashcamDeviceRecord) =>
  openInWin({ name: 'my-love-car', page: 'vtl-my-love-car', title: '我的爱车', data: createSettingsParam(dashcam) });
export const openCloudSettings = (shownDashcam?: DashcamDeviceRecord) => runWithDashcam(openSettingsOf, shownDashcam);

const openHub = (data: DashcamHubParam) =>
  openInWin({ name: 'vtl-shebei-fun', page: 'vtl-shebei-fun', title: '我的设备', data });

export const openHubForNewDashcam = () =>
  runWithDashcam(dashcam =>
    dashcam ? openDashcamHub(dashcam) : openHub({ car_id: dashcams.carToBind?.car_id ?? '', shebeistatus: 'NO' }),
  );

export function openDashcamHub({
  eye_device_id,
  bind_token,
  etc,
  device_info: { imei, car_id, sim_number, car_info },
}: DashcamDeviceRecord) {
  const { car_num: carNum, car_guid, car_pro } = car_info ?? {};
  openHub({
    id: eye_device_id,
    eye_device_id,
    imei,
    bind_token,
    etc,
    car_id,
    sim_number,
    carNum,
    car_guid,
    car_pro,
    shebeistatus: dashcams.connectedImei === imei ? 'YES' : 'binding',
  });
}

export const openIntroduction = () =>
  openInWin({ name: 'vtl-learn-more', page: 'vtl-learn-more', title: 'Vantrel介绍' });

export const openAllMessages = ({ eye_device_id, bind_token: token, device_info: { uuid } }: DashcamDeviceRecord) =>
  openInWin({
    name: 'vtl-vt-info-list',
    page: 'vtl-vt-info-list',
    title: 'Vantrel消息列表',
    data: { eye_device_id, token, uuid },
  });
