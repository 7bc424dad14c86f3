import { chooseButton, showToast } from '@/engine/dialogs';
import { isPaymentMissing } from './payments';
import { openWithHeader } from './win';

/** Opens the wallet's top-up page. The event `PAYOK` follows a payment. */
export const openRecharge = () =>
  openWithHeader('win-user', {
    name: 'userCashRecharge',
    page: 'user-cash-recharge',
    title: '充值',
    subtitle: '充值记录',
    subname: 'userCashRechargeRecorde',
    subpage: 'user-cash-recharge-recorde',
    data: { type: 'cash' },
  });

export const RECHARGE_PENDING_TEXT = '充值已支付，稍后到账';

/** For what only the wallet can pay: offers to recharge it, unless a recharge is on its way. */
export async function offerRecharge(balance?: string | number) {
  if (isPaymentMissing(['wallet balance'], balance)) return showToast(RECHARGE_PENDING_TEXT);
  if ((await chooseButton('您的余额不足,是否前往充值?', { title: '钱包充值', buttons: ['确认', '取消'] })) === 0)
    openRecharge();
}
