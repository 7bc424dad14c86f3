/*
 * Maps the names of the account pages to functions that load their components. A component is
 * imported when its function is called, so opening one page doesn't load the others. Several names
 * share a loader where one component serves them all, and requireLogin wraps the pages that need a
 * user who is logged in. Where a page takes parameters, the declared return type carries them.
 */
import type { Page } from '@/engine/windows';
import { requireLogin } from '@/widget/script/require-login';

/**
 * The import in the return type exists for the type checker and loads nothing. The one after the
 * arrow loads the component. Both paths have to name the same component, or callers are checked
 * against the wrong parameters.
 */
const idState = (): Page<import('./profile/user-id-state.vue').Param> => import('./profile/user-id-state.vue');
const payPassword = () => import('./settings/user-set-pay-password.vue');
const messages = () => import('./messages/message-list.vue');
/**
 * The import is an argument, so the component starts to load as requireLogin is called, not after
 * the login has been checked.
 */
const balance = () => requireLogin(import('./wallet/balance.vue'));
/**
 * Serves withdrawals from the wallet and from the red purse. The loader isn't told under which
 * name it was called.
 */
const withdrawal = () => import('./wallet/withdrawal.vue');
const moneyRecords = (): Page<import('./wallet/records.vue').Param> => import('./wallet/records.vue');
const ledger = (): Page<import('./wallet/ledger.vue').Param> => requireLogin(import('./wallet/ledger.vue'));
const monthLedger = (): Page<import('./wallet/ledger-month.vue').Param> => import('./wallet/ledger-month.vue');

/**
 * The keys are the names by which windows are opened, so changing one breaks its callers, while a
 * component can move if its paths here follow. The object has no declared type, which keeps the
 * exact keys and each page's parameters known to the type checker.
 */
export const account = {
  'index-frame4': () => import('./index-frame4.vue'),
  'user-personal-info': () => requireLogin(import('./profile/user-personal-info.vue')),
  'user-change': (): Page<import('./profile/user-change.vue').Param> => import('./profile/user-change.vue'),
  'user-change-phone': (): Page<import('./profile/user-change-phone.vue').Param> =>
    import('./profile/user-change-phone.vue'),
  'user-change-phones': (): Page<import('./profile/user-change-phones.vue').Param> =>
    import('./profile/user-change-phones.vue'),
  'user-id-card': () => import('./profile/user-id-card.vue'),
  'user-id-carda': idState,
  'user-id-cardb': idState,
  'user-id-cardc': idState,
  'user-my-addr': () => import('./address/user-my-addr.vue'),
  'user-my-addr-add': (): Page<import('./address/user-my-addr-add.vue').Param> =>
    import('./address/user-my-addr-add.vue'),
  'public/addr-list': (): Page<import('./address/addr-list.vue').Param> => import('./address/addr-list.vue'),
  'user-setting': () => import('./settings/user-setting.vue'),
  'user-set-login-passwords': () => import('./settings/user-set-login-passwords.vue'),
  'user-set-login-password': () => import('./settings/user-set-login-password.vue'),
  'user-set-pay-password': payPassword,
  'user-set-pay-passwords': payPassword,
  'user-my-message': () => requireLogin(import('./messages/user-my-message.vue')),
  'user-system-message': messages,
  'user-redation-message': messages,
  'user-collect': () => requireLogin(import('./messages/user-collect.vue')),
  'user-collectnew': () => requireLogin(import('./messages/user-collectnew.vue')),
  'user-feed-back': () => requireLogin(import('./messages/user-feed-back.vue')),
  'user-the-wallet': balance,
  golden_bamboo: balance,
  'user-red-bag': balance,
  'user-cash-recharge': () => import('./wallet/user-cash-recharge.vue'),
  'user-cash-in': withdrawal,
  'red-paper-cash': withdrawal,
  'user-cash-recharge-recorde': moneyRecords,
  'red-paper-getlist': moneyRecords,
  'user-cash-recharge-progress': (): Page<import('./wallet/user-cash-recharge-progress.vue').Param> =>
    import('./wallet/user-cash-recharge-progress.vue'),
  'user-count-detail': ledger,
  'user-count-packet': ledger,
  'user-count-packet1': ledger,
  'user-count-detail-month': monthLedger,
  'user-red-packet': monthLedger,
  'coin-purse': () => import('./wallet/coin-purse.vue'),
  'revenue-list': () => import('./wallet/revenue-list.vue'),
  'user-gold-bamboo': () => requireLogin(import('./wallet/user-gold-bamboo.vue')),
  'user-bank-card-set': () => import('./bank/user-bank-card-set.vue'),
  'user-add-bank-card': () => import('./bank/user-add-bank-card.vue'),
  'user-delete-bank-card': (): Page<import('./bank/user-delete-bank-card.vue').Param> =>
    import('./bank/user-delete-bank-card.vue'),
  'user-my-coupon': () => requireLogin(import('./coupons/user-my-coupon.vue')),
};
