import type { Examples } from '../examples';

const cityContract = () => import('./contracts/city-contract.vue');
const operatorApplication = () => import('./operators/operator-application.vue');
const application = () => import('./applications/application-detail.vue');

export const partner = {
  'oa-index': () => import('./centre/oa-index.vue'),
  'oa-partner-signature': () => import('./signature/oa-partner-signature.vue'),
  'sign': () => import('./signature/sign.vue'),
  'vtl-aggrement': () => import('./contracts/vtl-aggrement.vue'),
  'oa-contract': () => import('./contracts/oa-contract.vue'),
  'oa-holder-contract': cityContract,
  'oa-operator-contract': cityContract,
  'City-sponsor-index': () => import('./city-shares/City-sponsor-index.vue'),
  'City-sponsor-choose': () => import('./city-shares/City-sponsor-choose.vue'),
  'City-sponsor-pay': () => import('./city-shares/City-sponsor-pay.vue'),
  'cityyys': () => import('./operators/cityyys.vue'),
  'yyssc': operatorApplication,
  'yysqx': operatorApplication,
  'yyssq': operatorApplication,
  'user-apply-agent': () => import('./applications/user-apply-agent.vue'),
  'user-apply-record': () => import('./applications/user-apply-record.vue'),
  'user-apply-wait': application,
  'user-apply-success': application,
  'user-apply-fail': application,
  'oa-new-tree': () => import('./team/oa-new-tree.vue'),
  'oa-newtree-byjz': () => import('./team/oa-newtree-byjz.vue'),
  'oa-group-tree': () => import('./team/oa-group-tree.vue'),
  'odb-sell-system': () => import('./team/odb-sell-system.vue'),
  'oa-team-management': () => import('./team/oa-team-management.vue'),
  'oa-my-community': () => import('./community/oa-my-community.vue'),
  'oa-active-members': () => import('./community/oa-active-members.vue'),
  'srb-oa-active-members': () => import('./community/srb-oa-active-members.vue'),
  'oa-member-info': () => import('./community/oa-member-info.vue'),
};

const agent = { id: '6', name: '苏晴', idcard: '510106199004126021', tel: '13800000004', addr: '四川省成都市武侯区科华南路36号', valid_start: '2026-12-23', valid_end: '2027-12-23', sign_time: '2026-12-23' };
const share = { islook: false, isautograph: false, name: agent.name, tel: agent.tel, addr: agent.addr, idcard: agent.idcard, num: 3, city: '德阳市', citytype: '三', zong_num: 60 };

export const partnerExamples: Examples<typeof partner> = {
  'oa-index': { as: 'partner', name: 'oaCenterIndex', param: {}, more: { member: { as: 'owner' }, newcomer: { as: 'newcomer' }, warrior: { as: 'merchant' }, guest: { as: 'guest' } } },
  'oa-partner-signature': { name: 'oaPartnerSignature', title: '签名', data: { type: 'JSHHR', cityName: '成都市', cityCode: '510100' } },
  'sign': { title: '签名' },
  'vtl-aggrement': { as: 'partner', title: '电子合同', data: { info: agent } },
  'oa-contract': { name: 'hetong', as: 'merchant', title: '电子合同', data: { winName: 'root', frameName: '' } },
  'oa-holder-contract': { title: '电子合同', data: { ...share, num: 1 } },
  'oa-operator-contract': { title: '电子合同', data: share },
  'City-sponsor-index': { as: 'partner', title: '成为城市运营商首页' },
  'City-sponsor-choose': { name: 'city-sponsor-choose', as: 'partner', title: '城市发起人', data: { type: 'initiator', num: 3 } },
  'City-sponsor-pay': { name: 'city-sponsor-pay', as: 'partner', title: '在线支付', data: { type: 'initiator', num: 3, city_code: '5106', city: '德阳市', fen_num: 9, zong_num: 60, meony: 22000, citytype: '三' } },
  'cityyys': { name: '运营商申请', param: {} },
  'yyssc': { name: '城市运营商申请', param: {} },
  'yysqx': { name: '区县运营商申请', param: {} },
  'yyssq': { name: '社区运营商申请', param: {} },
  'user-apply-agent': { as: 'partner', title: '申请代理' },
  'user-apply-record': { as: 'partner', title: '申请记录', data: { id: 'dls', type: '2' } },
  'user-apply-wait': { as: 'partner', title: '审核中', data: { id: 3, type: 2 } },
  'user-apply-success': { as: 'partner', title: '申请成功', data: { id: 4, type: 3 } },
  'user-apply-fail': { as: 'partner', title: '申请失败', data: { id: 1, type: 1 } },
  'oa-new-tree': { name: 'newTree', as: 'partner', param: {}, more: { newcomer: { as: 'newcomer' } } },
  'oa-newtree-byjz': { name: 'openjz', as: 'partner', title: '本月矩阵累计消费', more: { newcomer: { as: 'newcomer' } } },
  'oa-group-tree': { name: 'groupTree', as: 'partner', title: '社群树', data: { winName: 'newTree', frameName: '' }, more: { newcomer: { as: 'newcomer' } } },
  'odb-sell-system': { name: 'odbTree', as: 'partner', title: '我的Mirelo', data: { level: 'purple+', level_name: '紫色Mirelo', lowNum: 13, teamNum: 86, other: 41 } },
  'oa-team-management': { as: 'partner', title: '团队管理', more: { newcomer: { as: 'newcomer' } } },
  'oa-my-community': { name: 'myCommunity', as: 'partner', title: '我的社群', more: { newcomer: { as: 'newcomer' } } },
  'oa-active-members': { name: 'activeMembers', as: 'partner', title: '最新会员', data: { type: 'new', userGuid: 'user-partner' }, more: { partners: { title: '合伙人', data: { type: 'HHR', userGuid: 'user-partner' } } } },
  'srb-oa-active-members': { name: 'srb-activeMembers', as: 'partner', title: 'Sorbel', data: { userGuid: 'user-partner' } },
  'oa-member-info': { name: 'memberInfo', as: 'partner', title: '陈浩然的资料', data: { userGuid: 'team-3' } },
};
