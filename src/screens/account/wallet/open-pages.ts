import { openInWin, openWithHeader } from '@/widget/script/win';

const withdrawals = {
  wallet: { page: 'user-cash-in', subname: 'userCashRechargeRecorde', subpage: 'user-cash-recharge-recorde' },
  red: { page: 'red-paper-cash', subname: 'redPaperGetList', subpage: 'red-paper-getlist' },
} as const;
/** Opens the withdrawal from wallet or red packets. */
export const openWithdrawal = (from: keyof typeof withdrawals) =>
  openWithHeader('win-user', {
    name: 'userCashIn',
    ...withdrawals[from],
    title: '提现',
    subtitle: '提现记录',
    data: { type: 'withdrawal' },
  });

export const openLedger = (type: 'wallet' | 'bamboo') =>
  openInWin({ name: 'userCountDetail', page: 'user-count-detail', title: '明细', data: { type } });
export const openRedLedger = () =>
  openInWin({ name: 'userCountPacket', page: 'user-count-packet', title: '红包明细', data: { type: 'wallet' } });
export const openRedPackets = () => openInWin({ name: 'userGoldBamboo', page: 'user-gold-bamboo', title: '我的红包' });
export const openCoinPurse = () => openInWin({ name: 'opencoinpurse', page: 'coin-purse', title: '零钱包' });
