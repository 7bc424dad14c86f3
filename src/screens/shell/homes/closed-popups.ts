import { store } from '@/engine/store';

type Popup = 'planTip' | 'planGift';
const getKey = (popup: Popup) => `closedPopup/${popup}`;

/** Remembers that the user has closed a popup. It counts until the app starts again. */
export const rememberClosed = (popup: Popup) => store.set(getKey(popup), performance.timeOrigin);
export const wasClosed = (popup: Popup) => store.get<number>(getKey(popup)) === performance.timeOrigin;
