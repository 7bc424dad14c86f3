import type { Examples } from '../example-types';
import type { SrbClaim, SrbPublicCase } from './claims/requests';
import type { mutualAid } from './pages';

const createCarData = (car_guid: string) => ({ data: { car_guid } });
const retakePage = { as: 'partner', title: '上传照片', ...createCarData('car-6') } as const;

const claim: SrbClaim = {
  guid: 'aid-106', id: 106, car_guid: 'car-1', car_num: '川A8Z66K', name: '林知夏', tel: '13800000001', danger_time: '2026-12-18 09:12:40', danger_addr: '成都市青羊区人民中路', status: 'LOSSED', fail_reason: '',
  user_image: 'member-106/17649000000001.jpg,member-106/17649000000012.jpg', money: '380.00', apply_money: '380.00', pay: { total_pay: '114.00', self: '114.00', over: '0.00', cz: '0.00', apply: '380.00', per: '30' },
};
const publicCase: SrbPublicCase = {
  id: 27, name: '阿依古丽·买买提', header: 'head/member-5.png', car_num: '川A29791', join_day: 411, status: 'END', dingmoney: '770.00', money: '770.00', one_money: '0.06', pay_money: '19.90',
  danger_time: '2026-11-27 18:40:12', user_detail: '小区里倒车没有看到花坛，后保险杠开裂掉漆。', user_image: 'member-27/17649000000001.jpg,member-27/17649000000012.jpg', loss_time: '2026-11-28 10:02:51', receive_name: '陈师傅',
  business_comname: '漆先生快喷', price_detail: '&lt;b&gt;定损项目：&lt;/b&gt;&lt;br&gt;后保险杠喷漆&amp;nbsp;420元&lt;br&gt;后保险杠修复&amp;nbsp;350元', business_cheqi: '后保险杠', business_banjin: '()', business_qian: 'NO', business_hou: 'YES',
  business_other_des: '倒车雷达校准', business_other_money: '90元', business_image: 'loss-27/17649000000001.jpg', buniness_complete_time: '2026-11-29 16:20:00', buniness_complete: '维修已完成，漆面无色差，质保一年。', complete_img: 'loss-27/17649000000012.jpg', buniness_end_time: '2026-11-30 09:30:00',
};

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
  'sign-zhifubao': { title: '支付宝签约', ...createCarData('car-1') },
  'srb-uplode-img': { title: '上传照片', ...createCarData('car-2') },
  'srb-uplode-imgs': retakePage,
  'srb-uplode-audit-failure': { ...retakePage, title: '上传失败' },
  'srb-uplode-img-exhibition': { title: '查看车辆照片', ...createCarData('car-1') },
  'srb-common-problem': { title: '常见问题' },
  'srb-mutual-aid': { title: '互助流程' },
  'srb-contact-customer-service': { title: '客服' },
  'srb-about': { title: '关于Sorbel', data: {} },
  'srb-mutual-aid-application': { title: '互助申请', data: { isvtlindex: true } },
  'srb-mutual-aid-img': { title: '照片上传', data: { imgsrc: '', timeUnix: '' } },
  'srb-mutual-aid-success': { title: '申请成功', data: { isvtlindex: true } },
  'srb-mutual-aid-apply': { title: '互助申请', data: claim, variants: { failed: { data: { ...claim, guid: 'aid-103' } } } },
  'srb-mutual-online-payment': { title: '在线支付', data: claim },
  'srb-mutual-aid-record': { title: '互助记录', data: {} },
  'srb-publicity': { param: {} },
  'srb-publicity-details': { title: '银行余额公示', data: {} },
  'srb-event-details': { title: '事件详情', data: publicCase },
  'srb-presentation': { title: 'Sorbel周报', data: {}, variants: { careful: { as: 'partner' } } },
  'share-srb': { title: '分享有礼', data: {} },
  'srb-la-tj': { title: '推荐Sorbel' },
};
