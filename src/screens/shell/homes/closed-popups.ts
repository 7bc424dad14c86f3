import { userGuid } from '@/widget/script/user';

type Popup = 'planTip' | 'planGift';
const getKey = (popup: Popup) => `closedPopup/${popup}/${userGuid()}`;

/**
 * Remembers that the user has closed this popup. It stays closed if the phone restarts the app, but not if the user
 * opens the app anew.
 */
export const rememberClosed = (popup: Popup) => sessionStorage.setItem(getKey(popup), 'yes');
export const wasClosed = (popup: Popup) => sessionStorage.getItem(getKey(popup)) !== null;
