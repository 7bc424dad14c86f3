import type { Examples } from '../examples';

const idState = () => import('./profile/user-id-state.vue');
const payPassword = () => import('./settings/user-set-pay-password.vue');
const messages = () => import('./messages/message-list.vue');
const balance = () => import('./wallet/balance.vue');
const withdrawal = () => import('./wallet/withdrawal.vue');
const moneyRecords = () => import('./wallet/records.vue');
const ledger = () => import('./wallet/ledger.vue');
const monthLedger = () => import('./wallet/ledger-month.vue');

export const account = {
  'index-frame4': () => import('./index-frame4.vue'),
  'user-personal-info': () => import('./profile/user-personal-info.vue'),
  'user-change': () => import('./profile/user-change.vue'),
  'user-change-phone': () => import('./profile/user-change-phone.vue'),
  'user-change-phones': () => import('./profile/user-change-phones.vue'),
  'user-id-card': () => import('./profile/user-id-card.vue'),
  'user-id-carda': idState,
  'user-id-cardb': idState,
  'user-id-cardc': idState,
  'user-my-addr': () => import('./address/user-my-addr.vue'),
  'user-my-addr-add': () => import('./address/user-my-addr-add.vue'),
  'public/addr-list': () => import('../public/addr-list.vue'),
  'user-setting': () => import('./settings/user-setting.vue'),
  'user-set-login-passwords': () => import('./settings/user-set-login-passwords.vue'),
  'user-set-login-password': () => import('./settings/user-set-login-password.vue'),
  'user-set-pay-password': payPassword,
  'user-set-pay-passwords': payPassword,
  'user-my-message': () => import('./messages/user-my-message.vue'),
  'user-system-message': messages,
  'user-redation-message': messages,
  'user-collectnew': () => import('./messages/user-collectnew.vue'),
  'user-feed-back': () => import('./messages/user-feed-back.vue'),
  'user-the-wallet': balance,
  'golden_bamboo': balance,
  'user-red-bag': balance,
  'user-cash-recharge': () => import('./wallet/user-cash-recharge.vue'),
  'user-cash-in': withdrawal,
  'red-paper-cash': withdrawal,
  'user-cash-recharge-recorde': moneyRecords,
  'red-paper-getlist': moneyRecords,
  'user-cash-recharge-progress': () => import('./wallet/user-cash-recharge-progress.vue'),
  'user-count-detail': ledger,
  'user-count-packet': ledger,
  'user-count-packet1': ledger,
  'user-count-detail-month': monthLedger,
  'user-red-packet': monthLedger,
  'coin-purse': () => import('./wallet/coin-purse.vue'),
  'revenue-list': () => import('./wallet/revenue-list.vue'),
  'user-gold-bamboo': () => import('./wallet/user-gold-bamboo.vue'),
  'user-bank-card-set': () => import('./bank/user-bank-card-set.vue'),
  'user-add-bank-card': () => import('./bank/user-add-bank-card.vue'),
  'user-delete-bank-card': () => import('./bank/user-delete-bank-card.vue'),
  'user-my-coupon': () => import('./coupons/user-my-coupon.vue'),
};

const identity = { identity: { auth_status: 'WAIT', name: '林知夏', card: '510104199203151220', img1: 'id-front.png', img2: 'id-back.png' } };
const withdrawn = {
  getmoney: '300.00', submittime: '2026-10-13 09:12:40', gettime: '2026-10-15 16:03:11', withdraw_num: '6214830288886666', about: '', isget: 'YES',
};
const asker = { winName: 'root', frmName: '' };

export const accountExamples: Examples<typeof account> = {
  'index-frame4': { name: '我的', frame: 'tab' },
  'user-personal-info': { name: 'userPersonalInfo', title: '个人信息' },
  'user-change': { name: 'userChange', title: '更换昵称', data: { username: '林知夏', type: 'username' } },
  'user-change-phone': { name: 'userChangePhone', title: '更换手机号', data: { tel: '13800000001', type: 'user' } },
  'user-change-phones': { name: 'userChangePhones', title: '更换手机号', data: { type: 'user' } },
  'user-id-card': { name: 'userIdCard', title: '身份证认证' },
  'user-id-carda': { name: 'userIdCarda', title: '身份证认证', data: identity },
  'user-id-cardb': { name: 'userIdCardb', title: '身份证认证', data: identity },
  'user-id-cardc': { name: 'userIdCardc', title: '身份证认证', data: identity },
  'user-my-addr': { name: 'userMyAddr', title: '地址管理' },
  'user-my-addr-add': { name: 'userMyAddrAdd', title: '添加地址', data: asker },
  'public/addr-list': { name: 'addrList', title: '选择地址', data: asker },
  'user-setting': { name: 'userSet', title: '设置' },
  'user-set-login-passwords': { name: 'userSetLoginPass', title: '设置登录密码', data: {} },
  'user-set-login-password': { title: '设置登录密码', as: 'newcomer' },
  'user-set-pay-password': { name: 'userSetPay', title: '设置支付密码', data: {}, as: 'newcomer' },
  'user-set-pay-passwords': { name: 'userSetPayPass', title: '设置支付密码', data: {} },
  'user-my-message': { name: 'userMyMessage', title: '我的消息' },
  'user-system-message': { name: 'userSystemMessage', title: '系统消息' },
  'user-redation-message': { name: 'userRedationMessage', title: '推荐消息' },
  'user-collectnew': { name: 'shopsc', param: {} },
  'user-feed-back': { name: 'userFeedBack', title: '意见反馈', data: { type: 'opinion' } },
  'golden_bamboo': { title: '钱包余额' },
  'user-the-wallet': { name: 'userTheWallet', title: '钱包余额' },
  'user-red-bag': { name: 'userRedBag', title: '红包余额', data: { type: 'wallet' } },
  'user-cash-recharge': { name: 'userCashRecharge', title: '充值', data: { type: 'cash' } },
  'user-cash-in': { name: 'userCashIn', title: '提现', data: { balance: '2718.40', type: 'withdrawal' } },
  'red-paper-cash': { name: 'userCashIn', title: '提现', data: { balance: '234.60', type: 'withdrawal' } },
  'user-cash-recharge-recorde': { name: 'userCashRechargeRecorde', title: '提现记录', data: { type: 'withdrawal' } },
  'red-paper-getlist': { name: 'redPaperGetList', title: '提现记录', data: { type: 'withdrawal' } },
  'user-cash-recharge-progress': { title: '提现记录', data: withdrawn },
  'user-count-detail': { name: 'userCountDetail', title: '明细', data: { type: 'wallet' } },
  'user-count-packet': { name: 'userCountPacket', title: '红包明细', data: { type: 'wallet' } },
  'user-count-packet1': { name: 'userCountPacket1', title: '积分明细', data: { type: 'wallet' } },
  'user-count-detail-month': { name: 'userCountDetailMonth', title: '月度明细', data: { type: 'wallet' } },
  'user-red-packet': { title: '月度明细', data: { type: 'bamboo' } },
  'coin-purse': { name: 'opencoinpurse', title: '零钱包', data: { type: 'wallet' } },
  'revenue-list': { name: 'openrevenuelist', title: '零钱包', data: { type: 'wallet' } },
  'user-gold-bamboo': { title: '我的红包' },
  'user-bank-card-set': { name: 'userBankCardSet', title: '银行卡设置' },
  'user-add-bank-card': { name: 'userAddBankCard', title: '添加银行卡' },
  'user-delete-bank-card': { name: 'userDeleteBank', title: '删除银行卡', data: { id: '1' } },
  'user-my-coupon': { name: 'userMyCoupon', title: '我的优惠券' },
};
