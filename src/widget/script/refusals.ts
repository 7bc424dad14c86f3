import { RESULT_FIELDS } from '@/engine/result-code';
import type { AnyPath } from './server-types';

/**
 * The meaning of `status` 201 depends on the path: a refusal, "no", an empty list or even a full reply. The tables
 * below say which.
 */

/** Here 202 means "no more", and 201 "none" unless the reason reports trouble. */
const NONE_PATHS = new Set<AnyPath>([
  // shell
  'App/index_search',
  'Custom/leader_is_bus',
  'Custom/my_info',
  'My/tjList',
  'News/checkCollection',
  'News/getNews',
  'Repair/is_tip_srb',
  // account
  'Money/bamlist',
  'Money/moneyAddList',
  'Money/moneyGetList',
  'Money/moneylist',
  'Money/monthBamlist',
  'Money/monthMoneylist',
  'money/new_pointlist',
  'money/new_redPaperlist ',
  'Money/redPaperGetList ',
  'My/addrList',
  'My/collectionListInfo',
  'My/getCouponCount',
  'My/getCouponList',
  'My/issetpwd',
  'My/listBank',
  'My/msgList',
  'My/msgNum',
  'My/myCoinPurseList',
  'My/queryBank',
  // vehicles
  'App/moreServe',
  'Car/allCarList',
  'Car/carList',
  'Car/proList2',
  'Car/proList3',
  'Cartrial/AnnualReview',
  'Cxy/getInfo',
  'Jisu/cityQuery',
  'Jisu/licenceQuery',
  'Juhe/getUserCard',
  'My/getTypeCouponList',
  'My/myOrder',
  'Nsas/getCarList',
  'Nsas/getServiceList',
  'Obd/badDrive',
  'Obd/badDrive_oneDay',
  'Obd/btnTelList',
  'Obd/getDriveInfo',
  'Obd/getDriveLog',
  'Obd/Info',
  'Obd/obdMiles',
  'Obd/shakeAlert',
  // dashcam
  'Custom/sel_img',
  'Custom/vt_recharge',
  'Repair/is_careye',
  'REPAIR/wb_listall',
  // insurance
  'Bx/bxCenter',
  'Bx/bxLogList',
  'Bx/chooseCityBx',
  'Bx/corluneInfo',
  'Bx/findBxDetail',
  'Bx/groupComList',
  'Bx/jqxInfo',
  'Bx/ownerInfo',
  // mutual-aid
  'Nrepair/index',
  'Nrepair/problem',
  'REPAIR/bankpub',
  'REPAIR/car_numlist',
  'REPAIR/cz_log',
  'REPAIR/help_info',
  'REPAIR/help_list',
  'REPAIR/helpother_lists',
  'REPAIR/kousel',
  'REPAIR/my',
  'REPAIR/publicity',
  'REPAIR/reloadImg',
  'Repair/sign_query',
  'Repair/user_data',
  // car-care
  'Custom/add_baoyao_info',
  'Custom/info_baoyao',
  'Custom/info_user',
  'Custom/list_baoyao',
  'Order/orderInfo',
  'paint/all_order',
  'paint/get_coupon',
  'Paint/getCar',
  'Paint/is_select_normal',
  'paint/order_info',
  'Service/service_detail',
  'Service/service_list',
  'Yuwash/bus_list',
  'Yuwash/comment_list',
  'Yuwash/comments',
  'Yuwash/sel_comment',
  'YUwash/before_write_off',
  // mall
  'My/applyInfo',
  'My/commentProInfo',
  'My/getOrderInfo',
  'Order/getLogisticsInfo',
  'Shop/chooseBusiness',
  'Shop/getCommentInfo',
  'Shop/getCouponList',
  'Shop/getSearchWord',
  'Shop/proScreen',
  'Shop/searchByWord',
  'Shop/shopCart',
  'Shop/typeProInfo',
  'Yangc/businessDetail',
  'Yangc/checkOrder',
  'Yangc/getAllBusinessList',
  'Yangc/getCouponList',
  'Yangc/getJectList',
  'Yangc/getOrderList',
  'Yangc/lifeBusinessDetail',
  'Yangc/lifeCheckOrder',
  'Yangc/lifeCircle',
  'Yangc/lifeCircle_search',
  'Yangc/lifeProjectOrderInfo',
  'Yangc/projectInfo',
  'Yangc/projectOrderInfo',
  // energy
  'Cdianapi/getStartChargeUrl',
  'Cdianapi/queryStationSummaries',
  'Jiayou/jiaYouKouKuan',
  'Jiayou/latLngGasList',
  // partner
  'Bonus/bonusNum',
  'Distributor/vt_apply_can',
  'Distributor/vt_apply_list',
  'Distributor/vt_get_list',
  'Money/waitIncomeMonth',
  'my/cityHolderFixed',
  'My/vt_apply_can',
  'My/vt_apply_list',
  'Obdbindcount/teamFirst',
  'Obdbindcount/teamSecond',
  'Partner/holder_info',
  'Partner/incomeList',
  'Partner/index',
  'Partner/monthIncome',
  'Partner/monthMoneyList',
  'Partner/myEtcOrder',
  'Partner/myIncome',
  'Partner/myPoint',
  'Partner/newMemList',
  'Partner/noBindList',
  'Partner/shareGroup',
  'Partner/shareList',
  'Partner/shareSelect',
  'Partner/shejiao',
  'Partner/srbList',
  'Partner/srbListmore',
  'Partner/teamFirst',
  'Partner/teamSecond',
  'Partner/totalIncome',
  'Partner/userAuth',
  'Partner/userList',
  'Partner/vtagent_query',
  'Partner/waitIncomeLog',
  'Partner/warInfoBack',
  'Partner/yesterdayIncome',
  'Yangc/social_consume_list',
  'Yangc/socialNextLevel',
  'Yangc/socialTree',
  // promotions
  'App/getBanner',
  'Laboratory/getActiveInfo',
  'Member/mealList',
  'Member/memCenter',
  'My/getInviteList',
  'My/growthCenter',
  'My/taskCenter',
  'Shop/checkOrdercp',
  'Yangc/getSignList',
  'Yangc/pointSignList',
]);

/** Of these, only a busy server is trouble: any other "no", such as 审核失败 or 没有获取到, leads the user on. */
const STEP_PATHS = new Set<AnyPath>(['My/applyInfo', 'Partner/userAuth', 'Shop/chooseBusiness']);

/** List paths whose 201 means an empty list only if it says so in words. New lists belong in `NONE_PATHS`. */
const LIST_PATHS = new Set<AnyPath>([
  // vehicles
  'Obd/driveList',
  // insurance
  'Bx/bxMoneyLog',
  'Bx/myBx',
]);

/** Optional requests that pages send by themselves: a refusal shows no message. */
const OPTIONAL_PATHS = new Set<AnyPath>([
  // shell
  'App/jiyou_tip',
  'Custom/leader_is_bus',
  'My/is_sharecode',
  'Partner/vtagent_need_sign',
  'Repair/is_tip_srb',
  // vehicles
  'Cartrial/getOrderInfo',
  'Jzgu/getJzguInfo',
  'My/getTypeCouponCount',
  // dashcam
  'App/etcBanner',
  'App/getIni',
  'POST Device/requestLive',
  'Repair/is_careye',
  // insurance
  'Bx/autoQuotes',
  // mutual-aid
  'Nrepair/word',
  'REPAIR/is_tip',
  'repair/is_low_one',
  // mall
  'Shop/getScreenInfo',
  'Shop/getSearchWord',
  'Shop/getShopNum',
  // energy
  'Cdianapi/getUnfinishedOrderUrl',
  'Jiayou/allowGas',
  'Jiayou/getSecretCode',
  // partner
  'partner/partner_progress',
  // promotions
  'Service/img2',
]);
export const isRefusalSilent = (path: AnyPath) => OPTIONAL_PATHS.has(path);

/** Fields that hold a server's reason. */
const REASON_FIELDS = ['msg', 'error_msg', 'errormsg', 'errorMessage', 'reason'] as const;
const isRecord = (value: unknown): value is object => typeof value === 'object' && value !== null;
export const getReplyMessage = (reply: unknown) =>
  String(
    REASON_FIELDS.map(name => (reply as Record<string, unknown>)[name]).find(reason => reason && !isRecord(reason)) ??
      '',
  );

/** Fields for the result, not for data, unless they hold an object. */
const RESULT_ONLY_FIELDS: readonly string[] = [...RESULT_FIELDS, ...REASON_FIELDS];
/** Whether a reply has data besides its result. */
const hasData = (reply: object) =>
  Object.entries(reply).some(([name, value]: [string, unknown]) =>
    isRecord(value) ? Object.keys(value).length > 0 : value !== '' && !RESULT_ONLY_FIELDS.includes(name),
  );

/** 暂无 means "none", but not in 暂无法 (unable) and 暂无权限 (no right). */
const NONE = /^(暂无(?!法|权)|没有更多)/;
const BUSY = /繁忙|异常|错误|稍后|超时|维护/;
/** Whether the reply says in words that the server is busy or has an error. */
export const isServerError = (reply: unknown) => BUSY.test(getReplyMessage(reply));
/** An error, so it is unknown whether there is data; 没有获取到 only means "not fetched". */
const TROUBLE = new RegExp(`${BUSY.source}|失败|权限|登[录陆]|没有获取`);
/** Whether a refusal says that the user has to log in again; WeChat's own login may lapse too. */
export const saysLoginLapsed = (reply: unknown) =>
  /^(?!.*微信).*((请先?|重新)登[录陆]|登[录陆].*(过期|失效))/.test(getReplyMessage(reply));
/** Whether a refusal says that what the page shows is no longer there. */
export const saysGone = (reply: object) => /不存在|没有找到|已删除|已下架/.test(getReplyMessage(reply));
/** Words for an empty list. */
const EMPTY = /没有|无数据|是空的/;

/**
 * Whether a reply with an error status answers the request all the same: a 201 or 202 may bring data or mean "there are
 * none", and `News/checkCollection` may send no `status`. For a change (`isChange`), data doesn't prove success.
 */
export function isUsableDespiteStatus(
  reply: object,
  path: AnyPath,
  { isList, isChange }: { isList?: boolean; isChange?: boolean } = {},
) {
  const { status, error_code } = reply as Record<string, unknown>;
  const reason = getReplyMessage(reply);
  if (![201, 202].includes(Number(status ?? error_code)) && (path !== 'News/checkCollection' || status !== undefined))
    return false;
  // A 202 ends a list, whatever its reason says.
  if (Number(status) === 202 && NONE_PATHS.has(path)) return true;
  const saysNoneInWords = NONE.test(reason);
  if ((STEP_PATHS.has(path) ? BUSY : TROUBLE).test(reason) && !saysNoneInWords) return false;
  return (
    NONE_PATHS.has(path) ||
    (!isChange && hasData(reply)) ||
    ((isList || LIST_PATHS.has(path)) && (saysNoneInWords || EMPTY.test(reason)))
  );
}
