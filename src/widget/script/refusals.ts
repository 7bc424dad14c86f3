import { OUTCOMES } from '@/engine/refusal';
import type { AnyPath } from './url';

/**
 * Most refusals come with 201, but so do an ordinary "no", an empty list and even answers that say all that was asked for.
 * What holds for a path holds wherever it is asked for, so it stands here and not at the pages.
 */

/** 201 and 202 say that there is none, or no more, unless they speak of trouble. */
const MAY_BE_NONE = new Set<AnyPath>([
  // shell
  'App/index_search', 'Custom/leader_is_bus', 'Custom/my_info', 'My/tjList', 'News/checkCollection', 'News/getNews', 'Repair/is_tip_srb',
  // account
  'Money/bamlist', 'Money/moneyAddList', 'Money/moneyGetList', 'Money/moneylist', 'Money/monthBamlist', 'Money/monthMoneylist',
  'money/new_pointlist', 'money/new_redPaperlist ', 'Money/redPaperGetList ', 'My/addrList', 'My/collectionListInfo', 'My/getCouponCount',
  'My/getCouponList', 'My/issetpwd', 'My/listBank', 'My/msgList', 'My/msgNum', 'My/myCoinPurseList', 'My/queryBank',
  // vehicles
  'App/moreServe', 'Car/allCarList', 'Car/carList', 'Car/proList2', 'Car/proList3', 'Cartrial/AnnualReview', 'Cxy/getInfo', 'Jisu/cityQuery',
  'Jisu/licenceQuery', 'Juhe/getUserCard', 'My/getTypeCouponList', 'My/myOrder', 'Nsas/getServiceList', 'Obd/badDrive', 'Obd/badDrive_oneDay',
  'Obd/btnTelList', 'Obd/getDriveInfo', 'Obd/getDriveLog', 'Obd/Info', 'Obd/obdMiles', 'Obd/shakeAlert',
  // dashcam
  'Custom/sel_img', 'Custom/vt_recharge', 'Repair/is_careye', 'REPAIR/wb_listall',
  // insurance
  'Bx/bxCenter', 'Bx/bxLogList', 'Bx/chooseCityBx', 'Bx/corluneInfo', 'Bx/findBxDetail', 'Bx/groupComList', 'Bx/jqxInfo', 'Bx/ownerInfo',
  // mutual-aid
  'Nrepair/index', 'Nrepair/problem', 'REPAIR/bankpub', 'REPAIR/car_numlist', 'REPAIR/cz_log', 'REPAIR/help_info', 'REPAIR/help_list',
  'REPAIR/helpother_lists', 'REPAIR/kousel', 'REPAIR/my', 'REPAIR/publicity', 'REPAIR/reloadImg', 'Repair/sign_query', 'Repair/user_data',
  // car-care
  'Custom/add_baoyao_info', 'Custom/info_baoyao', 'Custom/info_user', 'Custom/list_baoyao', 'Order/orderInfo', 'paint/all_order', 'paint/get_coupon',
  'Paint/getCar', 'Paint/is_select_normal', 'paint/order_info', 'Service/service_detail', 'Service/service_list', 'Yuwash/bus_list',
  'Yuwash/comment_list', 'Yuwash/comments', 'Yuwash/sel_comment',
  // mall
  'My/applyInfo', 'My/commentProInfo', 'My/getOrderInfo', 'Order/getLogisticsInfo', 'Shop/chooseBusiness', 'Shop/getCommentInfo', 'Shop/getCouponList',
  'Shop/getSearchWord', 'Shop/proScreen', 'Shop/searchByWord', 'Shop/shopCart', 'Shop/typeProInfo', 'Yangc/businessDetail', 'Yangc/checkOrder',
  'Yangc/getAllBusinessList', 'Yangc/getCouponList', 'Yangc/getJectList', 'Yangc/getOrderList', 'Yangc/lifeBusinessDetail', 'Yangc/lifeCheckOrder',
  'Yangc/lifeCircle', 'Yangc/lifeCircle_search', 'Yangc/lifeProjectOrderInfo', 'Yangc/projectInfo', 'Yangc/projectOrderInfo',
  // energy
  'Cdianapi/getStartChargeUrl', 'Cdianapi/queryStationSummaries', 'Jiayou/jiaYouKouKuan', 'Jiayou/latLngGasList',
  // partner
  'Bonus/bonusNum', 'Distributor/vt_apply_can', 'Distributor/vt_apply_list', 'Distributor/vt_get_list', 'Money/waitIncomeMonth',
  'my/cityHolderFixed', 'My/vt_apply_can', 'My/vt_apply_list',
  'Obdbindcount/teamFirst', 'Obdbindcount/teamSecond', 'Partner/holder_info', 'Partner/incomeList', 'Partner/index', 'Partner/monthIncome',
  'Partner/monthMoneyList', 'Partner/myEtcOrder', 'Partner/myIncome', 'Partner/myPoint', 'Partner/newMemList', 'Partner/noBindList',
  'Partner/shareGroup', 'Partner/shareList', 'Partner/shareSelect', 'Partner/shejiao', 'Partner/srbList', 'Partner/srbListmore',
  'Partner/teamFirst', 'Partner/teamSecond', 'Partner/totalIncome', 'Partner/userAuth', 'Partner/userList', 'Partner/vtagent_query',
  'Partner/waitIncomeLog', 'Partner/warInfoBack', 'Partner/yesterdayIncome', 'Yangc/social_consume_list', 'Yangc/socialNextLevel', 'Yangc/socialTree',
  // promotions
  'App/getBanner', 'Laboratory/getActiveInfo', 'Member/mealList', 'Member/memCenter', 'My/getInviteList', 'My/growthCenter', 'My/taskCenter',
  'Shop/checkOrdercp', 'Yangc/getSignList', 'Yangc/pointSignList',
]);

/** They give a list and may say in words that it is empty, as `PagedList` understands anyway. */
const LISTS = new Set<AnyPath>([
  // vehicles
  'Obd/driveList',
  // insurance
  'Bx/bxMoneyLog', 'Bx/myBx',
]);

/** Pages ask for these by themselves and can do without, so nobody hears why there is no answer. */
const UNASKED = new Set<AnyPath>([
  // shell
  'App/jiyou_tip', 'Custom/leader_is_bus', 'My/is_sharecode', 'Partner/vtagent_need_sign', 'Repair/is_tip_srb',
  // vehicles
  'Cartrial/getOrderInfo', 'Jzgu/getJzguInfo', 'My/getTypeCouponCount',
  // dashcam
  'App/etcBanner', 'App/getIni', 'POST Device/requestLive', 'Repair/is_careye',
  // insurance
  'Bx/autoQuotes',
  // mutual-aid
  'Nrepair/word', 'REPAIR/is_tip', 'repair/is_low_one',
  // mall
  'Shop/getScreenInfo', 'Shop/getSearchWord', 'Shop/getShopNum',
  // energy
  'Cdianapi/getUnfinishedOrderUrl', 'Jiayou/allowGas', 'Jiayou/getSecretCode',
  // partner
  'partner/partner_progress',
  // promotions
  'Service/img2',
]);
export const isUnasked = (path: AnyPath) => UNASKED.has(path);

/** The names under which servers say why. */
const REASONS = ['msg', 'error_msg', 'errormsg', 'errorMessage', 'reason'] as const;
const isRecord = (value: unknown): value is object => typeof value === 'object' && value !== null;
export const reasonOf = (reply: unknown) => String(REASONS.map(name => (reply as Record<string, unknown>)[name]).find(reason => reason && !isRecord(reason)) ?? '');

/** A text there tells how it went; some put a record there that was asked for. */
const TELLS_HOW: readonly string[] = [...OUTCOMES, ...REASONS];
/** Whether a reply has something beside how it went. */
const givesSome = (reply: object) => Object.entries(reply).some(([name, value]: [string, unknown]) =>
  isRecord(value) ? Object.keys(value).length > 0 : value !== '' && !TELLS_HOW.includes(name));

/** Not that it can't be told now (暂无法), or not to this user (暂无权限). */
const NONE = /^(暂无(?!法|权)|没有更多)/;
/** The server can't tell now, whatever it was asked. */
const BUSY = /繁忙|异常|错误|稍后|超时|维护/;
export const isBusy = (reply: unknown) => BUSY.test(reasonOf(reply));
/** Something went wrong, and nobody knows whether there is any: what couldn't be fetched (没有获取到) may be there. */
const TROUBLE = new RegExp(`${BUSY.source}|失败|权限|登录|没有获取`);
/** A list says so in more words. */
const EMPTY = /没有|无数据|是空的/;

/**
 * Whether this answer, which is no plain yes, tells all the same what was asked for, be it that there is none. That an article is collected comes with any number.
 * What a change brings back says nothing of how it went.
 */
export function saysNone(reply: object, path: AnyPath, { isList, isChange }: { isList?: boolean; isChange?: boolean } = {}) {
  const { status, error_code } = reply as Record<string, unknown>, reason = reasonOf(reply);
  if (![201, 202].includes(Number(status ?? error_code)) && (path !== 'News/checkCollection' || status !== undefined)) return false;
  const inWords = NONE.test(reason);
  if (TROUBLE.test(reason) && !inWords) return false;
  return MAY_BE_NONE.has(path) || !isChange && givesSome(reply) || (isList || LISTS.has(path)) && (inWords || EMPTY.test(reason));
}
