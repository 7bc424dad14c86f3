import { sendEvent } from '@/engine/events';
import { windows } from '@/engine/windows';
import { _getApi, isRefused } from '@/widget/script/url';
import { goBackTo, openInWin } from '@/widget/script/win';
import type { MallOrderItem } from '../orders/requests';
import type { ReturnInfo, ReturnState, ReturnSummary } from './requests';

export const openReturnForm = (item_guid: string) =>
  openInWin({ name: 'userReturn', page: 'user-return', title: '申请售后', data: { item_guid } });

/** Lets the user choose the item to return or to review. */
export const openItemPicker = (type: 'afterSale' | 'evaluation', item_info: MallOrderItem[], orderNum: string) =>
  openInWin({
    name: 'userMoreSe',
    page: 'user-more-se',
    title: type === 'afterSale' ? '申请售后' : '评价',
    data: { info: { item_info }, type, orderNum },
  });

export const isExchange = (summary?: ReturnSummary) => summary?.type === '换货';
const returnTitles: Record<ReturnState, string> = {
  WAIT: '申请售后',
  QUEUE: '售后申请成功',
  YES: '售后申请成功',
  UFH: '等待商家确认',
  SQUS: '等待商家确认',
  FAIL: '售后申请失败',
  CLOSE: '退款成功',
  ERR: '退款失败',
};
/** Title of a return's page. After an exchange, only `content` says whether the user got goods or money. */
export function getReturnTitle(state: ReturnState, { content, order_info }: Partial<ReturnInfo> = {}) {
  if (state === 'CLOSE' && content) return content;
  return state === 'ERR' && isExchange(order_info) ? '换货失败' : returnTitles[state];
}
/** The return's state, if this version of the app knows it. */
export const getKnownReturnState = ({ apply_status: state }: Partial<ReturnInfo>) =>
  state && state in returnTitles ? state : undefined;
export const isOnWayBack = (state?: ReturnState) => state === 'UFH' || state === 'SQUS';

export interface ReturnPageData {
  item_guid: string;
  info?: Partial<ReturnInfo>;
  /** The server's reply to the request for the return. */
  submittedReturn?: ReturnSummary & { msg?: string; content?: string };
}
export const openReturnStatus = (state: ReturnState, data: ReturnPageData) =>
  openInWin({ name: 'userSuccessApplay', page: 'user-success-applay', title: getReturnTitle(state, data.info), data });

/** Opens the page of an item's return, or the form to request one. */
export async function openReturnOrForm(item_guid: string) {
  const info = await _getApi('My/applyInfo', { itemGuid: item_guid });
  if (!info || isRefused(info)) return;
  const state = getKnownReturnState(info);
  if (state && info.status === 200) openReturnStatus(state, { item_guid, info });
  else openReturnForm(item_guid);
}

/** Order windows, each with the event that reloads it. */
const reloadEvents: Record<string, string> = { userOrderDetails: 'saleSuccess', userOrderDetail: 'moresaleSuccess' };
/** Back to the open order or the start page. */
export function goBackToOrder() {
  const windowName = windows.findLast(({ name }) => name in reloadEvents)?.name ?? 'root';
  if (reloadEvents[windowName]) sendEvent(reloadEvents[windowName]);
  goBackTo(windowName);
}
