import { showToast } from '@/engine/dialogs';
import { recoverLostReply } from '@/widget/script/reply';
import { _getApi } from '@/widget/script/url';
import { openInWin, openWithHeader } from '@/widget/script/win';
import type { MallOrderDetail, OrderGoods, Shipment } from './requests';

/** Paths whose replies change when something is ordered, received, reviewed or returned. */
export const orderPaths = ['My/getOrderInfo', 'My/getOrderDetailInfo', 'My/taskCenter', 'My/myIndex'] as const;

/** Opens an order; several goods need another page. */
export function openOrder(orderNum: string, goods: OrderGoods[]) {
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

/** Confirms the receipt of goods without asking the user, and shows the result. True after a success. */
export async function confirmReceipt(orderNum: string, { order_ctnum: ctnum }: OrderGoods) {
  const reply = await _getApi('My/confirOrder', { ctnum }, { withoutReply: 'silent', changes: orderPaths });
  const checkedReply = await recoverLostReply(reply, '收货成功', async () => {
    const items = (await fetchOrderItems(orderNum)).filter(item => item.order_ctnum === ctnum);
    return items.length > 0 && items.every(({ status }) => status !== 'SUCCESS');
  });
  if (checkedReply) showToast(checkedReply.status === 200 ? '收货成功' : checkedReply.msg || '收货失败', 'middle');
  return checkedReply?.status === 200;
}
