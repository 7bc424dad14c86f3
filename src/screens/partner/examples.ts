/*
 * Gives sample launches for the partner pages: the window's name and title, the user to act as,
 * and the data the page receives. The table is keyed by page name, and its variants state what
 * differs from the main example, such as another user or status. Values needed by several entries
 * are built first, so that figures shown on related pages agree. Importing `partner` as a type
 * keeps the table tied to the real page names without loading a page.
 */
import type { Examples } from '../example-types';
import type { partner } from './pages';

/**
 * Names the window that the promotion, check and sharing pages are told they were opened from. It
 * is the `name` of the 'oa-index' entry, so the two have to change together.
 */
const opener = { winName: 'oaCenterIndex', frameName: '' };
/**
 * Serves as the signed record for 'vtl-aggrement' and also lends its name, phone, address and
 * identity number to the city contracts below. The term is one year and starts on the day of
 * signing.
 */
const agent = { id: '6', name: '苏晴', idcard: '510106199004126021', tel: '13800000004', addr: '四川省成都市武侯区科华南路36号', valid_start: '2026-12-23', valid_end: '2027-12-23', sign_time: '2026-12-23' };
/**
 * Newest first. The campaign below shows the whole list as vips and a slice of it as partners.
 */
const invited = [{ name: '何静怡', date: '2026-12-21' }, { name: '阿依古丽·买买提', date: '2026-12-18' }, { name: '欧阳若琳', date: '2026-12-17' }];
/**
 * The figures have to agree with one another and with the rules in `tip`: 3 vips invited and 7 to
 * go make the 10 required, 1 partner and 4 to go make the 5. The lists match the counts too, since
 * `invited` has three rows and slice(1, 2) takes just the second. With end_day at 49, 41 of the 90
 * days have passed.
 */
const progress = {
  is_end: 'NO', end_day: 49, intr: '您的活动于2026-11-12开始，共90天，于2027-02-10结束。', vip: invited, partner: invited.slice(1, 2), is_complete: 'NO',
  vip_num: 3, vip_num_still: 7, partner_num: 1, partner_num_still: 4, partner_type: 'OLD', tip: ['活动期内邀请10位vip和5位合伙人，奖励现金2000元', '奖励在审核后7个工作日内转入钱包', '被邀请人退款的，不计入邀请人数'], html: '/web/company/saffrel.html',
};
/**
 * Wraps the campaign's figures in a complete window parameter. Overrides are spread last and so
 * win over `progress`: campaign({ is_end: 'YES' }) ends the campaign but keeps the 3 vips and the
 * texts. Without an argument it gives a campaign that is still running and not yet won.
 */
const campaign = (overrides: object = {}) => ({ name: 'sfl_detail', page: 'sfl_detail', title: 'Saffrel', data: { ...progress, ...overrides } });
/**
 * Used in two ways: 'win-cash' receives the whole object as its parameter, while 'oa-cash-partner'
 * spreads it, so that name, title and data become its own. `as const` keeps the page name a
 * literal type instead of widening it to string.
 */
const pool = { name: 'cashPool', page: 'oa-cash-partner' as const, title: '分红池', data: { userGuid: 'user-partner' } };
/**
 * `total` is the price of `num` shares at 22000 yuan, so 3 shares cost 66000; the two must change
 * together, as they do for 'oa-holder-contract' with 1 share and 22000. Out of zong_num 60, 3
 * shares make 5 percent. `as const` keeps `islook` the literal false, not a boolean.
 */
const cityContract = { islook: false as const, isautograph: false, name: agent.name, tel: agent.tel, addr: agent.addr, idcard: agent.idcard, num: 3, city: '德阳市', citytype: '三', zong_num: 60, total: '66000' };

/**
 * An entry passes either `data` next to a title or a `param` of its own. Variants cover states
 * that one user can't show: 'oa-check' runs as a merchant whose check is in progress, and its
 * variant as a partner who has passed. Several team and income pages repeat with the newcomer as
 * user. Pages that share a component still have separate entries, because their titles or data
 * differ.
 */
export const partnerExamples: Examples<typeof partner> = {
  'oa-index': { as: 'partner', name: 'oaCenterIndex', param: {}, variants: { member: { as: 'owner' }, newcomer: { as: 'newcomer' }, warrior: { as: 'merchant' }, guest: { as: 'guest' } } },
  'oa-promotion-partner': { name: 'promotionPartner', title: '晋升合伙人', data: opener },
  'oa-partner-pay': { name: 'obdPartnerPay', title: '在线支付' },
  'oa-pro-parter': { title: '合伙人类型' },
  'oa-promotion': { as: 'partner', name: 'promotion', title: '晋升勇士组', data: opener },
  'oa-pay': { as: 'partner', name: 'oaPay', title: '在线支付' },
  'oa-check': { as: 'merchant', name: 'promotionChecking', title: '考核中', data: { ...opener, checkStatus: 'checking' }, variants: { passed: { as: 'partner', title: '通过考核', data: { ...opener, checkStatus: 'success' } } } },
  'oa-nopass-check': { as: 'partner', name: 'promotionFail', title: '未通过考核', data: opener },
  'oa-perfect-data': { as: 'merchant', name: 'fullInfo', title: '完善勇士资料', data: { biyeStatus: 'weiwanshan' }, variants: { done: { as: 'partner', title: '勇士资料', data: { biyeStatus: 'yiwanshan' } } } },
  'oa-audit': { as: 'merchant', name: 'oaAudit', title: '审核中' },
  'oa-audit-failure': { as: 'merchant', name: 'shibai', title: '晋升勇士组' },
  'oa-share-item': { as: 'partner', name: 'share', title: '推广素材', data: opener },
  'oa-promote-material': { as: 'partner', name: 'promoteMaterial', title: '推广素材' },
  'oa-share': { as: 'partner', title: '分享至微信群' },
  'oa-share-mode': { as: 'partner', name: 'oaShareMode', title: '选择分享模式', data: { guid: 'group-1' }, variants: { text: { data: { guid: 'group-3' } } } },
  'oa-partner-signature': { name: 'oaPartnerSignature', title: '签名', data: { type: 'JSHHR', cityName: '成都市', cityCode: '510100' } },
  'sign': { title: '签名' },
  'vtl-aggrement': { as: 'partner', title: '电子合同', data: { info: agent } },
  'oa-contract': { name: 'hetong', as: 'merchant', title: '电子合同', data: { winName: 'root', frameName: '' } },
  'oa-holder-contract': { title: '电子合同', data: { ...cityContract, num: 1, total: '22000' } },
  'oa-operator-contract': { title: '电子合同', data: cityContract },
  'City-sponsor-index': { as: 'partner', title: '成为城市运营商首页' },
  'City-sponsor-choose': { name: 'city-sponsor-choose', as: 'partner', title: '城市发起人', data: { type: 'initiator' } },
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
  'oa-new-tree': { name: 'newTree', as: 'partner', param: {}, variants: { newcomer: { as: 'newcomer' } } },
  'oa-newtree-byjz': { name: 'openjz', as: 'partner', title: '本月矩阵累计消费', variants: { newcomer: { as: 'newcomer' } } },
  'oa-group-tree': { name: 'groupTree', as: 'partner', title: '社群树', data: { winName: 'newTree', frameName: '' }, variants: { newcomer: { as: 'newcomer' } } },
  'odb-sell-system': { name: 'odbTree', as: 'partner', title: '我的Mirelo', data: { level: 'purple+', level_name: '紫色Mirelo', lowNum: 13, teamNum: 86, other: 41 } },
  'oa-team-management': { as: 'partner', title: '团队管理', variants: { newcomer: { as: 'newcomer' } } },
  'oa-my-community': { name: 'myCommunity', as: 'partner', title: '我的社群', variants: { newcomer: { as: 'newcomer' } } },
  'oa-active-members': { name: 'activeMembers', as: 'partner', title: '最新会员', data: { type: 'new', userGuid: 'user-partner' }, variants: { partners: { title: '合伙人', data: { type: 'HHR', userGuid: 'user-partner' } } } },
  'srb-oa-active-members': { name: 'srb-activeMembers', as: 'partner', title: 'Sorbel', data: { userGuid: 'user-partner' } },
  'oa-member-info': { name: 'memberInfo', as: 'partner', title: '陈浩然的资料', data: { userGuid: 'team-3' } },
  'oa-month-income': { name: 'monthIncome', as: 'partner', title: '本月收入' },
  'oa-total-income': { name: 'totalIncome', as: 'partner', title: '累计收入' },
  'oa-yestoday-income': { name: 'yestodayIncome', as: 'partner', title: '昨日收入' },
  'oa-income-detail': { name: 'incomeDetail', as: 'partner', title: '明细', data: {}, variants: { none: { as: 'newcomer' } } },
  'oa-income-detail-month': { name: 'incomeDetailMonth', as: 'partner', title: '月度明细', data: { type: 'income' } },
  'oa-wait-income': { name: 'waitIncome', as: 'partner', title: '待收入明细' },
  'oa-wait-income-detail-month': { name: 'waitIncomeDetailMonth', as: 'partner', title: '月度明细', data: { type: 'wallet' } },
  'oa-withdrawal': { name: 'withdrawal', as: 'partner', title: '可转出' },
  'oa-roll-out': { name: 'oaRollOut', as: 'partner', title: '转出', data: {} },
  'oa-Operatorse': { name: 'Operatorse', as: 'partner', title: '城市总收益' },
  'win-cash': { name: 'cashPool', as: 'partner', param: pool, variants: { none: { as: 'newcomer' } } },
  'oa-cash-partner': { ...pool, as: 'partner' },
  'user_integral': { as: 'partner', title: '推广积分' },
  'intergral_guize': { title: '积分规则' },
  'ETC-fx-jl': { as: 'partner', title: 'ETC直推订单', data: {}, variants: { none: { as: 'newcomer' } } },
  'sfl_detail': {
    as: 'partner', param: campaign(),
    variants: { ended: { param: campaign({ is_end: 'YES' }) }, won: { param: campaign({ is_complete: 'YES' }) }, new: { param: campaign({ is_complete: 'YES', partner_type: 'NEW' }) } },
  },
};
