import { sendEvent } from '@/engine/events';
import { windows } from '@/engine/windows';
import { _getApi, isRefused } from '@/widget/script/url';
import { goBackTo, openInWin } from '@/widget/script/win';
import type { MallOrderItem } from '../orders/requests';
import type { ReturnInfo, ReturnState } from './requests';

export const openReturnForm = (item_guid: string, orderNum: string) =>
  openInWin({ name: 'userReturn', page: 'user-return', title: '申请售后', data: { item_guid, orderNum } });

/** Lets the user choose the item to return or to review. */
export const openItemPicker = (type: 'afterSale' | 'evaluation', item_info: MallOrderItem[], orderNum: string) =>
  openInWin({
    name: 'userMoreSe',
    page: 'user-more-se',
    title: type === 'afterSale' ? '申请售后' : '评价',
    data: { info: { item_info }, type, orderNum },
  });

const acceptedPage = {
  name: 'userSuccessfulApplicationa',
  page: 'user-successful-applicationa',
  title: '售后申请成功',
} as const;
export const waitingPage = {
  name: 'userSuccessfulApplicationd',
  page: 'user-successful-applicationd',
  title: '等待商家确认',
} as const;
export const submittedPage = { name: 'userSuccessApplay', page: 'user-success-applay', title: '申请售后' } as const;
const pagesByState = {
  WAIT: submittedPage,
  QUEUE: acceptedPage,
  YES: acceptedPage,
  UFH: waitingPage,
  SQUS: waitingPage,
  FAIL: { name: 'userSuccessfulApplicationb', page: 'user-successful-applicationb', title: '售后申请失败' },
  CLOSE: { name: 'userSuccessfulApplicatione', page: 'user-successful-applicatione', title: '退款成功' },
  ERR: { name: 'userSuccessfulApplicationf', page: 'user-successful-applicationf', title: '退款失败' },
} as const satisfies Record<ReturnState, unknown>;

/** The page for a return's state; `undefined` without a state. */
export const getReturnPage = (status?: ReturnState) => status && pagesByState[status];

export interface ReturnPageData {
  item_guid: string;
  orderNum?: string;
  info?: Partial<ReturnInfo>;
  /** Summary of the return; right after the request for it, the server's whole reply. */
  submittedReturn?: ReturnInfo['order_info'] & { msg?: string; content?: string };
  type?: 'lookAfter' | 'applay';
}

/** Opens the page of an item's return, or the form to request one. */
export async function openReturn(item_guid: string, orderNum: string) {
  const info = await _getApi('My/applyInfo', { itemGuid: item_guid });
  if (!info || isRefused(info)) return;
  const page = getReturnPage(info.apply_status);
  if (!page || info.status !== 200) return openReturnForm(item_guid, orderNum);
  const data: ReturnPageData = {
    item_guid,
    orderNum,
    info,
    ...(page === submittedPage && { submittedReturn: info.order_info, type: 'lookAfter' }),
  };
  openInWin({ ...page, data });
}

/** Order windows, each with the event that reloads it. */
const reloadEvents: Record<string, string> = { userOrderDetails: 'saleSuccess', userOrderDetail: 'moresaleSuccess' };
/** Back to the open order or the start page. */
export function backToOrder() {
  const windowName = windows.findLast(({ name }) => name in reloadEvents)?.name ?? 'root';
  if (reloadEvents[windowName]) sendEvent(reloadEvents[windowName]);
  goBackTo(windowName);
}
