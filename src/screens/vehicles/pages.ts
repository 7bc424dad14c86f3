import type { Examples } from '../examples';

export const vehicles = {
  'public/pb-addcar': () => import('../public/pb-addcar.vue'),
  'public/pb-common-status': () => import('../public/pb-common-status.vue'),
  'public/pb-add-carnum': () => import('../public/pb-add-carnum.vue'),
  'public/pb-add-carpro': () => import('../public/pb-add-carpro.vue'),
  'public/pb-car-chexi': () => import('../public/pb-car-chexi.vue'),
  'public/pb-choose': () => import('../public/pb-choose.vue'),
  'car-centra': () => import('./car-centra.vue'),
  'car-info': () => import('./car-info.vue'),
  'car-info-modify': () => import('./car-info-modify.vue'),
  'car-auth': () => import('./car-auth.vue'),
  'car-transfer': () => import('./car-transfer.vue'),
};

const asker = { winName: 'root', frameName: '' };
const car = {
  car_guid: 'car-1', car_num: '川A8Z66K', car_pro: '远途', car_model: '远途牌YT6470', owner: '林知夏', owner_idcard: '510104199203151220',
  engine_num: 'E4T15B20883', frame_num: 'LYT64708XN1006621', reg_time: '2022-05-18', fz_time: '2022-05-20', authimg: '', authimg2: '',
};

export const vehiclesExamples: Examples<typeof vehicles> = {
  'public/pb-addcar': { name: 'addCar', title: '添加车辆', data: asker },
  'public/pb-common-status': { name: 'commonStatus', title: '添加车辆', data: { title: '添加车辆', status: 'SUCCESS', winName: 'root' } },
  'public/pb-add-carnum': { name: 'addCarNum', title: '选择车牌号', data: asker },
  'public/pb-add-carpro': { name: 'addCarPro', title: '选择品牌型号', data: asker },
  'public/pb-car-chexi': { name: 'addCarChexi', title: '选择车系', data: { ...asker, brand: '远途' } },
  'public/pb-choose': { name: 'chooseCar', title: '选择车辆', data: { ...asker, type: 'WZCAR' } },
  'car-centra': { name: 'carCentra', title: '车辆中心' },
  'car-info': { name: 'carInfo', title: '车辆信息', data: 'car-1' },
  'car-info-modify': { name: 'carInfoModify', title: '编辑车辆信息', data: { ...car, ...asker } },
  'car-auth': { name: 'carAuth', title: '车辆认证', data: { car_num: '川B5K718', car_pro: '安行', car_guid: 'car-3' } },
  'car-transfer': { name: 'carTransfer', title: '转移车辆', data: { carGuid: 'car-1', carInfo: '远途川A8Z66K' } },
};
