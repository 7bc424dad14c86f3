import { findUnconfirmedOrders } from '@/widget/script/pay';
import { _getApi } from '@/widget/script/url';
import { userGuid } from '@/widget/script/user';

/**
 * Registers all purchases with the rescue service that it may not know of, and returns whether it accepts any. Normally
 * the result page does it, but that page never opened, its request failed, or the payment wasn't known yet.
 */
export async function registerPurchases() {
  const registrations = await Promise.all(
    findUnconfirmedOrders('JY').map(async ({ orderNum, remove }) => {
      const reply = await _getApi(
        'Nsas/orderPay',
        { user_guid: userGuid(), order_num: orderNum },
        { loader: false, isSilent: true, changes: ['Nsas/getServiceList'] },
      );
      const isRegistered = reply?.status === 200;
      if (isRegistered) remove();
      return isRegistered;
    }),
  );
  return registrations.includes(true);
}
