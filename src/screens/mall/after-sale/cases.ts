import { sendEvent } from '@/engine/events';
import { windows } from '@/engine/windows';
import { _getApi, isRefused } from '@/widget/script/url';
import { backTo, openInWin } from '@/widget/script/win';
import type { MallOrderItem } from '../orders/requests';
import type { AfterSaleInfo, AfterSaleStatus } from './requests';

export const applyForReturn = (item_guid: string, orderNum: string) => openInWin({ name: 'userReturn', page: 'user-return', title: '申请售后', data: { item_guid, orderNum } });

/** Goods that travel together are returned and reviewed one by one. */
export const chooseGoods = (type: 'afterSale' | 'evaluation', item_info: MallOrderItem[], orderNum: string) =>
  openInWin({ name: 'userMoreSe', page: 'user-more-se', title: type === 'afterSale' ? '申请售后' : '评价', data: { info: { item_info }, type, orderNum } });

const accepted = { name: 'userSuccessfulApplicationa', page: 'user-successful-applicationa', title: '售后申请成功' } as const;
export const waitingPage = { name: 'userSuccessfulApplicationd', page: 'user-successful-applicationd', title: '等待商家确认' } as const;
export const submittedPage = { name: 'userSuccessApplay', page: 'user-success-applay', title: '申请售后' } as const;
const pages = {
  WAIT: submittedPage,
  QUEUE: accepted, YES: accepted,
  UFH: waitingPage, SQUS: waitingPage,
  FAIL: { name: 'userSuccessfulApplicationb', page: 'user-successful-applicationb', title: '售后申请失败' },
  CLOSE: { name: 'userSuccessfulApplicatione', page: 'user-successful-applicatione', title: '退款成功' },
  ERR: { name: 'userSuccessfulApplicationf', page: 'user-successful-applicationf', title: '退款失败' },
} as const satisfies Record<AfterSaleStatus, unknown>;

/** The page of a case in this state; nothing when it is no case. */
export const casePage = (status?: AfterSaleStatus) => status && pages[status];

/** What the page of a case is opened with. */
export interface CaseData {
  item_guid: string;
  orderNum?: string;
  info?: Partial<AfterSaleInfo>;
  /** What the application was answered with. */
  returnApplayInfo?: AfterSaleInfo['order_info'] & { msg?: string; content?: string };
  type?: 'lookAfter' | 'applay';
}

/** Opens the page for the state of a return; without one it can be applied for. */
export async function openCase(item_guid: string, orderNum: string) {
  const info = await _getApi('', 'My/applyInfo', { itemGuid: item_guid }, 'YES');
  if (!info || isRefused(info)) return;
  const page = casePage(info.apply_status);
  if (!page || info.status !== 200) return applyForReturn(item_guid, orderNum);
  const data: CaseData = { item_guid, orderNum, info, ...page === submittedPage && { returnApplayInfo: info.order_info, type: 'lookAfter' } };
  openInWin({ ...page, data });
}

/** Each order window reads its order again on an event of its own. */
const orderWindows: Record<string, string> = { userOrderDetails: 'saleSuccess', userOrderDetail: 'moresaleSuccess' };
/** Goes back to the order, wherever it is open. */
export function backToOrder() {
  const open = windows.findLast(({ name }) => name in orderWindows)?.name ?? 'root';
  if (orderWindows[open]) sendEvent(orderWindows[open]);
  backTo(open);
}
