import type { Examples } from '../example-types';
import type { DashcamHubParam } from './hub/requests';
import type { dashcam } from './pages';

/** The hub's parameter for the owner's first dashcam. */
export const hubParam = {
  id: 'eye-1',
  eye_device_id: 'eye-1',
  imei: '867530261100011',
  bind_token: 'bind-user-owner-1',
  etc: 1,
  car_id: '1',
  sim_number: '14402611001',
  carNum: '川A8Z66K',
  car_guid: 'car-1',
  car_pro: '远途 M7',
  shebeistatus: 'binding',
} satisfies DashcamHubParam;
const token = hubParam.bind_token;
const hotspot = { wifi: 'VT365-001', token };
/** The owner's second dashcam: the plain model, with an empty card. */
const plainModel = { hotspot: { wifi: 'VT365-002', token: 'bind-user-owner-2' }, token: 'bind-user-owner-2' };
/** Parameter of the dashcam's settings page. */
const settings = { ...hubParam, token };
const messageParam = { eye_device_id: 'eye-1', token, uuid: 'VT26110001' };
const toll = { request_id: 'toll-1', consume: '12.5', lon: '104.0543', lats: '30.5921', deduction_time: '1798000000' };
const claimCar = { token, car_id: '1', carNum: '川A8Z66K', car_guid: 'car-1', car_pro: '远途 M7' };
const guide = { count: 3, list: ['guide/1-插入SIM卡.png', 'guide/2-接通电源.png', 'guide/3-连接热点.png'] };

export const dashcamExamples: Examples<typeof dashcam> = {
  'vtl-index-frame': {
    name: 'vtl-index-frame',
    frame: 'tab',
    param: { headerH: 0 },
    variants: { none: { as: 'newcomer' }, merchant: { as: 'merchant' } },
  },
  'vtl-gnlist': { name: 'vtl-gnlist', frame: 'tab', param: { name: 'test' } },
  'vtl-index-application': { name: 'vtl-index-application', frame: 'tab' },
  'vtl-shebei-fun': {
    title: '我的设备',
    data: hubParam,
    variants: {
      plain: { data: { ...hubParam, id: 'eye-2', eye_device_id: 'eye-2', etc: 2 } },
      new: { data: { car_id: '', shebeistatus: 'NO' } },
    },
  },
  'vtl-wifi-link': { title: '连接Vantrel', data: {} },
  'vtl-introduce': { title: '操作介绍', data: guide },
  'vtl-introduce-left': { name: 'vtl-introduce-left', frame: 'tab', param: guide },
  'vtl-introduce-right': { name: 'vtl-introduce-right', frame: 'tab', param: guide },
  'vtl-recorder': {
    title: '记录仪',
    hotspot,
    data: hubParam,
    variants: { plain: { hotspot: plainModel.hotspot, data: { ...hubParam, bind_token: plainModel.token, etc: 2 } } },
  },
  dasdasdasdasd: { title: '测试画面' },
  'vtl-recorder-setting': {
    title: '记录仪设置',
    hotspot,
    data: settings,
    variants: {
      far: { hotspot: undefined },
      plain: { hotspot: plainModel.hotspot, data: { ...settings, token: plainModel.token, etc: 2 } },
    },
  },
  'vtl-change-FM': { title: '修改FM频率', hotspot, data: { token }, variants: { far: { hotspot: undefined } } },
  'vtl-collision-sensitivity': {
    title: '碰撞灵敏度设置',
    hotspot,
    data: { token, etc: 1 },
    variants: { far: { hotspot: undefined } },
  },
  'vtl-change-sim': { title: '更换设备sim卡号', hotspot, data: settings },
  'vtl-album': {
    title: '相册',
    hotspot,
    data: { token, type: 1, etc: 1 },
    variants: {
      far: { hotspot: undefined },
      plain: { hotspot: plainModel.hotspot, data: { token: plainModel.token, type: 1, etc: 2 } },
    },
  },
  'vtl-edit-video': {
    title: '普通视频',
    hotspot,
    data: { token, type: 0 },
    variants: {
      none: { hotspot: plainModel.hotspot, data: { token: plainModel.token, type: 0 } },
      far: { hotspot: undefined },
    },
  },
  'vtl-edit-photo': {
    title: '普通照片',
    hotspot,
    data: { token, type: 0 },
    variants: { none: { hotspot: plainModel.hotspot, data: { token: plainModel.token, type: 0 } } },
  },
  'vtl-photo-detail': {
    title: '照片详情',
    hotspot,
    data: { id: '7', token },
    variants: { far: { hotspot: undefined } },
  },
  'vtl-video-detail': {
    title: '视频详情',
    hotspot,
    data: { id: '1', video: '1', token },
    variants: { far: { hotspot: undefined } },
  },
  'vtl-photo-list': { title: '照片列表', hotspot, data: { token } },
  'vtl-binding-device': { title: '绑定设备', data: { car_id: '3' } },
  'vtl-bangding-success': { title: '绑定成功', data: { etc: 1 }, variants: { plain: { data: {} } } },
  'vtl-emergency-contact1': {
    title: '紧急联系人列表',
    data: { eye_device_id: 'eye-1' },
    variants: { none: { data: { eye_device_id: 'eye-2' } } },
  },
  'vtl-emergency-contact': { title: '新增联系人', data: { eye_device_id: 'eye-1' } },
  'vtl-recent-parking-photos': {
    title: '最近停车照片',
    data: { eye_device_id: 'eye-1' },
    variants: { none: { data: { eye_device_id: 'eye-2' } } },
  },
  'vtl-electronic-fence-set': {
    title: '电子围栏设置',
    data: { eye_device_id: 'eye-1', uuid: 'VT26110001' },
    variants: { none: { data: { eye_device_id: 'eye-2', uuid: 'VT26110002' } } },
  },
  'vtl-electronic-fence-set-frame': {
    name: 'electronic-fence-set-frame',
    frame: 'tab',
    param: { eye_device_id: 'eye-1', uuid: 'VT26110001', lon: 104.0712, lat: 30.5746 },
  },
  'vtl-dttd': { name: 'vtl-dttd', frame: 'tab' },
  'vtl-run-track-list': {
    title: '行驶轨迹列表',
    data: { eye_device_id: 'eye-1', getTrackSwitch: true },
    variants: {
      off: { data: { eye_device_id: 'eye-2', getTrackSwitch: false } },
      none: { data: { eye_device_id: 'eye-2', getTrackSwitch: true } },
    },
  },
  'vtl-run-track1': { title: '未开启记录仪', data: {} },
  'vtl-run-track-detail': {
    title: '轨迹详情',
    data: { eye_device_id: 'eye-1', request_id: 'track-1' },
    variants: { endless: { data: { eye_device_id: 'eye-1', request_id: 'track-3' } } },
  },
  'vtl-run-track-frame': {
    name: 'runtrackframe',
    frame: 'tab',
    param: { eye_device_id: 'eye-1', request_id: 'track-1' },
  },
  'vtl-vt-info-list': {
    title: 'Vantrel消息列表',
    data: messageParam,
    variants: { none: { data: { ...messageParam, eye_device_id: 'eye-2' } } },
  },
  'vtl-beyond-dzwl': { title: '超出电子围栏', data: { ...messageParam, request_id: 'event-2' } },
  'vtl-beyond-dzwl-frame': {
    name: 'vtl-beyond-dzwl-frame',
    frame: 'tab',
    param: { con: '四川省成都市武侯区天府三街218号' },
  },
  'vtl-info-detail': {
    title: 'Vantrel消息详情',
    data: { ...messageParam, request_id: 'event-1' },
    variants: {
      clips: { data: { ...messageParam, request_id: 'event-3' } },
      inside: { data: { ...messageParam, request_id: 'event-4' } },
      nowhere: { data: { ...messageParam, request_id: 'event-6' } },
    },
  },
  'vtl-info-detail-camerachange': { name: 'vtl-info-detail-camerachange', frame: 'tab' },
  'vtl-message-video-detail': { title: '车外视频详情', data: { video: '/picture/dashcam/knock.mp4' } },
  'vtl-Recharge-shebei': { title: '服务费充值', data: hubParam },
  'vtl2-rechange-fw': { title: '服务费充值', data: { ...hubParam, id: 'eye-2', eye_device_id: 'eye-2', etc: 2 } },
  'vtl-Recharge-success': { title: '服务费充值', data: { etc: 1 }, variants: { plain: { data: { etc: 2 } } } },
  'vtl-etc': { title: 'ETC扣费记录', variants: { none: { as: 'newcomer' } } },
  'vtl-etc-consume-detail': { title: 'ETC扣费明细', data: toll },
  'vtl-etc-consume': { name: 'vtl-etc-consume', frame: 'tab', param: toll },
  'vtl-Activate-etc': { title: '激活ETC', data: {} },
  'etc-services': { title: 'ETC返现' },
  'vtl-index-mlfws': { name: 'vtl-index-mlfws', frame: 'tab', param: { status: '0' } },
  'vtl-index-stopcar': { name: 'vtl-index-stopcar', frame: 'tab', param: { status: '0' } },
  'vtl-index-openbig': { name: 'vtl-index-openbig', frame: 'tab' },
  'vtl-index-jrxx': { name: 'vtl-index-jrxx', frame: 'tab' },
  'vtl-index-openbigwin': { title: '地图', data: {} },
  'vtl-learn-more': { title: 'Vantrel介绍' },
  'vtl-uplode-video': {
    title: '上传视频',
    data: { ...claimCar, uplodearrys: '' },
    variants: { done: { data: { ...claimCar, uplodearrys: 'a.mp4,user-owner/b.mp4' } } },
  },
  'vtl-my-love-car': {
    name: 'my-love-car',
    title: '我的爱车',
    data: { isbind: true, eye_device_id: 'eye-1', uuid: 'VT26110001', etc: 1 },
    variants: { new: { data: { isbind: false } } },
  },
  'vtl-wifi-password': { title: '设置WIFI密码', data: { eye_device_id: 'eye-1' } },
};
