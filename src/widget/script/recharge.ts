import { openInUserWin } from './win';

/** Lets the user put money into the wallet. `PAYOK` tells when it is there. */
export const openRecharge = () => openInUserWin('userCashRecharge', {
  page: 'user-cash-recharge', title: '充值', subtitle: '充值记录', subname: 'userCashRechargeRecorde', subpage: 'user-cash-recharge-recorde', data: { type: 'cash' },
});
