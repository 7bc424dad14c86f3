/*
 * Describes how to open each of the promotion pages on its own: the window's name and title, the
 * user to sign in as, and the data or parameters that the page would otherwise get from the page
 * before it. The keys are the page paths that tests hand to `startApp`, such as `redmoy` and
 * `hd-kanJia`, so a change here also changes where those tests begin. `variants` hold further
 * cases of the same page, with another user or other data.
 */
import type { Examples } from '../example-types';
import type { MemberPackage } from './membership/requests';
import type { promotions } from './pages';

/**
 * Spread into the data of the package, gift and payment pages, so all three agree on the place.
 * The last part of the name means "please choose": nothing is selected below the district.
 */
const city = { cityName: '四川省/成都市/武侯区/请选择', cityCode: '5101' };
const wash = { mealGuid: '7e06dec4ff0a179c5ed535d9e980dce2' };
/**
 * Needs a delivery address but no proof of identity. Its `meal_guid` is repeated as `mealGuid` in
 * the example of the gift page, so the two have to change together.
 */
const gift: MemberPackage = {
  meal_guid: 'meal-car',
  meal_name: '美车服务会员礼包',
  meal_price: '399',
  meal_imgpaths: 'goods/保养礼包.png',
  vip_meal_info: '机油和车载香薰到家，全年道路救援',
  is_trial: 'NO',
  is_addr: 'YES',
};
/**
 * The opposite case, with identity required and no address. It is used by the `identity` variant
 * of the payment page.
 */
const identityPackage: MemberPackage = {
  meal_guid: 'meal-safe',
  meal_name: '安心出行礼包',
  meal_price: '199',
  meal_imgpaths: 'goods/出行礼包.png',
  vip_meal_info: '代办年审一次，代缴违章免一次手续费，需实名认证',
  is_trial: 'YES',
  is_addr: 'NO',
};
/**
 * The three red packet pages take the user from their parameters, so the guid is passed here
 * explicitly.
 */
const owner = { user_guid: 'user-owner' };

/**
 * A variant lists only what differs: `imported` opens the bargain order as the partner, whose
 * goods need an identity, and keeps the name and title of the main example.
 */
export const promotionsExamples: Examples<typeof promotions> = {
  'user-activity': { as: 'newcomer', name: 'userActivity', title: '加入会员' },
  'user-mb-select-packages': { as: 'newcomer', name: 'userMbJoin', title: '选择会员套餐', data: city },
  'user-mb-gift': {
    as: 'newcomer',
    name: 'userMbGift',
    title: '礼包详情',
    data: { giftIndex: 0, mealGuid: 'meal-car', ...city },
  },
  'user-mb-298': { name: 'userMb298', title: '洗车服务礼包', data: wash },
  'user-mb-gift-share': { name: 'userMbGiftShare', title: '洗车服务礼包', data: wash },
  'user-mb-notice': { name: 'userMbNotice', title: '会员服务协议' },
  'user-mb-pay-order': {
    as: 'merchant',
    name: 'userMbPayOrder',
    title: '会员支付',
    data: { ...city, info: gift, giftIndex: 0 },
    variants: { identity: { data: { ...city, info: identityPackage } } },
  },
  'user-mb-center': { name: 'userMbCenter', param: {} },
  'user-grown-center': { name: 'userGrownCenter', title: '成长中心', variants: { newcomer: { as: 'newcomer' } } },
  'user-how-to-get': { name: 'userHowToGet', title: '如何获得成长值和积分' },
  'user-mission-center': { name: 'goToPromote', param: {}, variants: { newcomer: { as: 'newcomer' } } },
  redmoy: { name: '红包签到', frame: true, param: owner },
  redmoygz: { name: '红包明细', frame: true, param: owner },
  remoy0: { name: '红包明细', frame: true, param: owner },
  'user-recommend-courteous': {
    name: 'userRecomCourteous',
    title: '推荐有礼',
    variants: { newcomer: { as: 'newcomer' } },
  },
  'jy-new-people': { title: '加油省钱' },
  'jygm-fengxiang': { title: '养车攻略' },
  'member-month': { title: '本月推荐' },
  '298activity/index/index': { title: '298美车会员' },
  'menberIvitation/index/index': { title: '推新福利月' },
  '298activity/info/info': { name: 'info', title: '活动详情' },
  'menberIvitation/info/info': { name: 'info', title: '活动详情' },
  'menberIvitation/redeem/redeem': {
    name: 'redeem',
    title: '奖励兑换',
    variants: { early: { as: 'partner' }, late: { as: 'merchant' } },
  },
  'menberIvitation/record/record': { name: 'record', title: '兑换记录' },
  'menberIvitation/model/model': {
    name: 'model',
    frame: true,
    param: { data: { modelStuatus: 'exchange', rewardId: 'reward-3' } },
    variants: {
      dear: { param: { data: { modelStuatus: 'exchange', rewardId: 'reward-28' } } },
      receipt: { param: { data: { modelStuatus: 'goods', log_id: 'log-2' } } },
      track: { param: { data: { modelStuatus: 'logistics', logistName: '顺丰速运', logistCode: 'SF1234567890' } } },
    },
  },
  'hd-kanJia': { title: '好友砍价' },
  'hd-kanjia-order': { name: 'hdKanJiaOrder', title: '商品支付', data: {}, variants: { imported: { as: 'partner' } } },
  'tl-index': { as: 'merchant', name: 'tlIndex', title: 'Tolvane实验室', data: { userType: 4 } },
  'tl-center': { name: 'tlCenter', title: 'Tolvane实验室', data: { isJoin: 'YES' } },
};
