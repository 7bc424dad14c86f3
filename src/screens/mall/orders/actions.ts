import { showToast } from '@/engine/dialogs';
import { lookFirst } from '@/widget/script/answer';
import { _getApi } from '@/widget/script/url';
import { openInWin, openUnder } from '@/widget/script/win';
import type { MallOrderDetail, OrderGoods, Shipment } from './requests';

/** Where an order and its state are shown, and what buying and reviewing count for. */
export const orderPaths = ['My/getOrderInfo', 'My/getOrderDetailInfo', 'My/taskCenter', 'My/myIndex'] as const;

/** Orders of several goods have a page of their own. */
export function openOrder(orderNum: string, goods: OrderGoods[]) {
  const isSingle = goods.length === 1;
  openUnder('win-user', {
    name: isSingle ? 'userOrderDetails' : 'userOrderDetail', page: isSingle ? 'user-order-details' : 'user-order-detail', title: '订单详情', subtitle: '联系客服', data: { orderNum },
  });
}
export const openShipment = ({ shipping_name: logistName, shipping_code: logistCode }: Shipment) =>
  openInWin({ name: 'userShopLogistics', page: 'user-shop-logistics', title: '物流详情', data: { logistName, logistCode } });
export const openReview = (orderNum: string, item_guid: string) =>
  openInWin({ name: 'userfillevaluation', page: 'user-fill-evaluation', title: '评价', data: { orderNum, item_guid } });

export const linesIn = (detail?: MallOrderDetail) => (detail?.pro_info || []).flatMap(({ item_info }) => item_info || []);
/** What an order holds by now; nothing when the server doesn't tell. */
export const linesNow = async (orderNum: string) => linesIn((await _getApi('', 'My/getOrderDetailInfo', { orderNum }, 'YES', { offline: 'YES' }))?.data);

/** Tells the server that the goods are there, and the user how that went. */
export async function confirmReceipt(orderNum: string, { order_ctnum: ctnum }: OrderGoods) {
  const reply = await lookFirst(await _getApi('', 'My/confirOrder', { ctnum }, 'YES', { offline: 'YES', changes: orderPaths }), '收货成功', async () => {
    const lines = (await linesNow(orderNum)).filter(line => line.order_ctnum === ctnum);
    return lines.length > 0 && lines.every(({ status }) => status !== 'SUCCESS');
  });
  if (reply) showToast(reply.status === 200 ? '收货成功' : reply.msg || '收货失败', 'middle');
  return reply?.status === 200;
}
