import type { MadeOrder, PayWay } from '@/widget/script/pay';
import { _getApi } from '@/widget/script/url';
import { userGuid } from '@/widget/script/user';
import { orderPaths } from './kinds';
import type { OrderType } from './requests';

/** Has a waiting order signed for the way in which it is to be paid now. */
export function signAgain(type: OrderType, order_num: string, pay_type: PayWay, pay_ment: string): Promise<MadeOrder | undefined> {
  const more = { changes: orderPaths };
  const asked = { pay_type, user_guid: userGuid(), pay_ment, order_num };
  if (type === 'weizhang') return _getApi('', 'Cxy/userPay', { ...asked, coupon: '' }, 'YES', more);
  if (type === 'youka') return _getApi('', 'Juhe/userPay', asked, 'YES', more);
  return _getApi('', 'My/yearCheckInfo', { orderNum: order_num, pay_type }, 'YES', more) as Promise<MadeOrder | undefined>;
}
