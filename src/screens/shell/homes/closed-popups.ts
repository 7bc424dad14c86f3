import { userGuid } from '@/widget/script/user';

type Popup = 'planTip' | 'planGift';
const getKey = (popup: Popup) => `closedPopup/${popup}/${userGuid()}`;

/** Remembers that the user has closed a popup, until he opens the app anew. The phone may restart it before. */
export const rememberClosed = (popup: Popup) => sessionStorage.setItem(getKey(popup), 'yes');
export const wasClosed = (popup: Popup) => sessionStorage.getItem(getKey(popup)) !== null;
