import type { Examples } from '../examples';

export const mutualAid = {
  'minor-repair-vehicle': () => import('./plan/minor-repair-vehicle.vue'),
  'srb-index': () => import('./plan/srb-index.vue'),
  'srb-my-center': () => import('./plan/srb-my-center.vue'),
  'srb-my-guarantee': () => import('./plan/srb-my-guarantee.vue'),
  'srb-join-we': () => import('./joining/srb-join-we.vue'),
  'srb-pay-meony': () => import('./joining/srb-pay-meony.vue'),
  'srb-recharge-record': () => import('./joining/srb-recharge-record.vue'),
  'sign-zhifubao': () => import('./joining/sign-zhifubao.vue'),
  'srb-uplode-img': () => import('./photos/srb-uplode-img.vue'),
  'srb-uplode-imgs': () => import('./photos/srb-uplode-imgs.vue'),
  'srb-uplode-audit-failure': () => import('./photos/srb-uplode-audit-failure.vue'),
  'srb-uplode-img-exhibition': () => import('./photos/srb-uplode-img-exhibition.vue'),
  'srb-common-problem': () => import('./guide/srb-common-problem.vue'),
  'srb-mutual-aid': () => import('./guide/srb-mutual-aid.vue'),
  'srb-contact-customer-service': () => import('./guide/srb-contact-customer-service.vue'),
  'srb-about': () => import('./guide/srb-about.vue'),
};

const ofCar = (car_guid: string) => ({ data: { car_guid } });
const retaken = { as: 'partner', title: '上传照片', ...ofCar('car-6') } as const;

export const mutualAidExamples: Examples<typeof mutualAid> = {
  'minor-repair-vehicle': { name: 'Srbindex', param: {} },
  'srb-index': { param: {} },
  'srb-my-center': { param: {} },
  'srb-my-guarantee': { title: '我的保障', data: {} },
  'srb-join-we': { title: '立即加入', data: { userguid: 'user-owner' } },
  'srb-pay-meony': {
    title: '在线支付',
    data: { car_data: { car_num: '川B5K718', car_guid: 'car-3', car_menoy: 0, province: '四川省', city: '成都市', is_kou: 'NO', is_first: 'YES' }, is_join: 'NO' },
  },
  'srb-recharge-record': { title: '充值记录' },
  'sign-zhifubao': { title: '支付宝签约', ...ofCar('car-1') },
  'srb-uplode-img': { title: '上传照片', ...ofCar('car-2') },
  'srb-uplode-imgs': retaken,
  'srb-uplode-audit-failure': { ...retaken, title: '上传失败' },
  'srb-uplode-img-exhibition': { title: '查看车辆照片', ...ofCar('car-1') },
  'srb-common-problem': { title: '常见问题' },
  'srb-mutual-aid': { title: '互助流程' },
  'srb-contact-customer-service': { title: '客服' },
  'srb-about': { title: '关于Sorbel', data: {} },
};
