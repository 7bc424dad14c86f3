import { sendEvent } from '@/engine/events';
import { endScan } from '@/engine/modules/scanner';
import { closePhotos } from '@/engine/photo-viewer';
import { secrets, store } from '@/engine/store';
import { closeWinsAbove } from '@/engine/windows';
import type { Session } from '../requests';
import { _getApi } from './url';
import { userGuid } from './user';

/** Stores the logged-in user; a reply without `guid` is ignored. */
export function saveSession({ guid, tel, name, header, share_code, token }: Session) {
  if (!guid) return;
  store.set('userGuid', guid);
  // Some servers send a number, but the broker needs text as user name.
  store.set('userTel', String(tel));
  store.set('userName', name);
  store.set('userHeader', header);
  store.set('shareCode', share_code);
  if (token) store.set('user_token', token);
}

/** Updates the stored user, from which all pages read, with newer data from a server. */
export function updateUser({ tel, name, header }: Partial<Pick<Session, 'tel' | 'name' | 'header'>>) {
  for (const [key, value] of Object.entries({ userTel: tel && String(tel), userName: name, userHeader: header }))
    if (value !== undefined) store.set(key, value);
}

/**
 * Ends a login that has lapsed: the user counts as a guest. What the next login may not replace is forgotten too: the
 * merchant, the name and picture for reviews, and the WeChat picture.
 */
export function continueAsGuest() {
  // Pages ask again as guests, and the server may repeat that the login has lapsed.
  if (!userGuid()) return;
  const hadMerchant = Boolean(store.get('bus_guid'));
  for (const key of ['userGuid', 'userTel', 'user_token', 'bus_guid', 'userInfo', 'wxHeaderImg']) store.remove(key);
  if (hadMerchant) sendEvent('customer');
  sendEvent('LOGOUT');
}

/** Set until the server has said whether the user belongs to a merchant; the next start asks again. */
export const MERCHANT_UNKNOWN = 'merchantUnknown';
/** Asks the server for the user's merchant and stores it, if there is one. The login page may close meanwhile. */
export async function refreshMerchant() {
  store.set(MERCHANT_UNKNOWN, 1);
  const reply = await _getApi('Custom/leader_is_bus', { user_guid: userGuid() }, { loader: false });
  if (!reply) return;
  store.remove(MERCHANT_UNKNOWN);
  if (reply.leader_is_bus === 'YES' && reply.bus_logo) {
    store.set('bus_guid', reply.bus_logo.guid);
    sendEvent('customer');
  }
  sendEvent('loadingvtl');
}

/** Delay before the pages close. */
const LOGOUT_MS = 500;
let isLoggingOut = false;

/**
 * Logs the user out and goes back to the start page; false if a logout is already running. `isAccountClosed` also
 * forgets the accepted terms and the push id.
 */
export function logOut({ isAccountClosed = false } = {}) {
  if (isLoggingOut) return false;
  isLoggingOut = true;
  const registrationId = store.get('registrationId');
  store.clear();
  secrets.clear();
  if (!isAccountClosed) {
    store.set('isagree', 1);
    if (registrationId) store.set('registrationId', registrationId);
  }
  setTimeout(() => {
    isLoggingOut = false;
    closePhotos();
    endScan();
    closeWinsAbove('root');
    sendEvent('closemqtt');
    sendEvent('LOGOUT');
    sendEvent('loadingvtl');
  }, LOGOUT_MS);
  return true;
}
