import { openWithHeader } from './win';

/** Opens the wallet's top-up page. The event `PAYOK` follows a payment. */
export const openRecharge = () => openWithHeader('win-user', {
  name: 'userCashRecharge', page: 'user-cash-recharge', title: '充值', subtitle: '充值记录', subname: 'userCashRechargeRecorde', subpage: 'user-cash-recharge-recorde', data: { type: 'cash' },
});
