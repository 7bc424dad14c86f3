import { chooseButton, showToast } from '@/engine/dialogs';
import { growthPaths } from '@/widget/script/growth';
import { recoverLostReply } from '@/widget/script/reply';
import { _getApi } from '@/widget/script/url';
import { openInWin, openWithHeader } from '@/widget/script/win';
import type { MallOrderDetail, MallOrderStatus, OrderGoods, Shipment } from './requests';

/** Paths whose replies change when something is ordered, received, reviewed or returned. */
export const orderPaths = ['My/getOrderInfo', 'My/getOrderDetailInfo', ...growthPaths, 'My/myIndex'] as const;

/** States of goods that weren't returned: in words, and how many of the five steps from 下单 to 完成 are done. */
export const orderStates: Partial<Record<MallOrderStatus, { label: string; doneSteps: number }>> = {
  NO: { label: '待发货', doneSteps: 2 },
  YES: { label: '待发货', doneSteps: 3 },
  SUCCESS: { label: '待收货', doneSteps: 4 },
  COUNT: { label: '待评价', doneSteps: 5 },
  END: { label: '已完成', doneSteps: 5 },
};

/** Opens an order; several goods need another page. */
export function openOrder(orderNum: string, goods: unknown[]) {
  const isSingle = goods.length === 1;
  openWithHeader('win-user', {
    name: isSingle ? 'userOrderDetails' : 'userOrderDetail',
    page: isSingle ? 'user-order-details' : 'user-order-detail',
    title: '订单详情',
    subtitle: '联系客服',
    data: { orderNum },
  });
}
export const openShipment = ({ shipping_name: logistName, shipping_code: logistCode }: Shipment) =>
  openInWin({
    name: 'userShopLogistics',
    page: 'user-shop-logistics',
    title: '物流详情',
    data: { logistName, logistCode },
  });
export const openReview = (orderNum: string, item_guid: string) =>
  openInWin({ name: 'userfillevaluation', page: 'user-fill-evaluation', title: '评价', data: { orderNum, item_guid } });

export const getOrderItems = (detail?: MallOrderDetail) =>
  (detail?.pro_info || []).flatMap(({ item_info }) => item_info || []);
/** The order's current items; empty without a reply. */
export const fetchOrderItems = async (orderNum: string) =>
  getOrderItems((await _getApi('My/getOrderDetailInfo', { orderNum }, { withoutReply: 'silent' }))?.data);

/** Asks the user, confirms the receipt of goods, and shows the result. True after a success. */
export async function confirmReceipt(orderNum: string, { order_ctnum: ctnum }: OrderGoods) {
  if ((await chooseButton('确认已收到商品？')) !== 0) return false;
  async function checkReceived() {
    const items = (await fetchOrderItems(orderNum)).filter(item => item.order_ctnum === ctnum);
    return items.some(({ status }) => status !== 'TUI') && items.every(({ status }) => status !== 'SUCCESS');
  }
  const reply = await _getApi('My/confirOrder', { ctnum }, { isSilent: true, changes: orderPaths });
  const checkedReply = await recoverLostReply(reply, '收货成功', checkReceived);
  if (!checkedReply) return false;
  // The server also refuses goods that were received on another phone.
  const isReceived = checkedReply.status === 200 || (await checkReceived());
  showToast(isReceived ? '收货成功' : checkedReply.msg || '收货失败', 'middle');
  return isReceived;
}
