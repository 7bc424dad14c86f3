import type { Examples } from '../examples';
import type { QuoteDraft } from './quote/requests';

const insurers = () => import('../public/bx-all-coms.vue');

export const insurance = {
  'bx-index': () => import('./centre/bx-index.vue'),
  'zizhuBx': () => import('./centre/zizhuBx.vue'),
  'car-info-comfirm': () => import('./quote/car-info-comfirm.vue'),
  'bx-bdinfo': () => import('./quote/bx-bdinfo.vue'),
  'bx-company-list': () => import('./quote/bx-company-list.vue'),
  'public/bx-all-coms': insurers,
  'public/bx-all-coms_new': insurers,
  'bx-type-list': () => import('./quote/bx-type-list.vue'),
  'bx-type-list_new': () => import('./quote/bx-type-list_new.vue'),
  'car-owner': () => import('./quote/car-owner.vue'),
  'bx-bj-complete': () => import('./quote/bx-bj-complete.vue'),
  'bx-log-list': () => import('./quote/bx-log-list.vue'),
  'bx-bj-list': () => import('./quote/bx-bj-list.vue'),
};

const asker = { winName: 'root', frameName: '', str: 'OLD' };
const car: QuoteDraft = {
  id: '1', car_guid: 'car-1', car_num: '川A8Z66K', car_pro: '远途', car_pro_sub: '远途 M7', pro_logo: 'brand/远途.png', car_model: '远途牌YT6470', car_auth: 'YES',
  obd: 'KV2026110823', route: '36', wz: '2', danger: '1', owner: '林知夏', owner_idcard: '510104199203151220', engine_num: 'E4T15B20883', frame_num: 'LYT64708XN1006621',
  reg_time: '2022-05-18', fz_time: '2022-05-20', authimg: 'card/licence-front.png', authimg2: 'card/licence-back.png',
};
const asked: QuoteDraft = {
  ...car, isMotion: 'YES', oldBx: '川盾财险', isTrans: 'NO', carType: 'PERSON', cityCode: '510100', comNum: 1, totalComNum: 5,
  comList: [{ id: '1', prvId: 'PRV001', bx_name: '安途财险', source: 25, is_top: 'YES' }],
};
const group = { carGuid: 'car-1', groupNum: '20260001' };
const policy = {
  jqx_ccs: 'YES', csx: 'YES', dqx: 'NO', szx: 'YES', szx_m: '100万', sjx: 'NO', sjx_m: '1万', ckx: 'NO', ckx_m: '1万', bjmp: 'NO',
  blx: 'YES', blx_m: '进口', hhx: 'NO', hhx_m: '0.2万', jjrfb: 'NO', zrx: 'NO', ssx: 'NO', tyx: 'NO', zxc: 'NO',
};

export const insuranceExamples: Examples<typeof insurance> = {
  'bx-index': { name: 'bxIndex', title: '在线报价' },
  'zizhuBx': { title: '自主报价' },
  'car-info-comfirm': { name: 'carInfoComfirm', title: '确认车辆信息', data: car },
  'bx-bdinfo': { name: 'bxBdInfo', title: '确认车辆信息', data: car },
  'bx-company-list': { name: 'bxCompanyList', title: '选择保险公司', data: asked },
  'public/bx-all-coms': { name: 'bxcom', title: '选择保险公司', data: asker },
  'public/bx-all-coms_new': { name: 'bxcom', title: '选择保险公司', data: asker },
  'bx-type-list': { name: 'bxTypeList', title: '选择险种', data: asked },
  'bx-type-list_new': { title: '选择险种', data: policy },
  'car-owner': { name: 'carOwner', title: '车辆所有人', data: group },
  'bx-bj-complete': { name: 'bxBjComplete', title: '车险报价', data: group },
  'bx-log-list': { name: 'bxLogList', title: '车险报价单' },
  'bx-bj-list': { name: 'bxBjList', title: '车险报价单', data: group },
};
