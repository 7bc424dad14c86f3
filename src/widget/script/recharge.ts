import { openUnder } from './win';

/** Lets the user put money into the wallet. `PAYOK` tells when it is there. */
export const openRecharge = () => openUnder('win-user', {
  name: 'userCashRecharge', page: 'user-cash-recharge', title: '充值', subtitle: '充值记录', subname: 'userCashRechargeRecorde', subpage: 'user-cash-recharge-recorde', data: { type: 'cash' },
});
