import { sendEvent } from '@/engine/events';
import { endScan } from '@/engine/modules/scanner';
import { closePhotos } from '@/engine/photo-viewer';
import { secrets, store } from '@/engine/store';
import { closeWinsAbove } from '@/engine/windows';
import type { Session } from '../requests';
import { _getApi, isRefused, type UserApiReply } from './url';
import { userGuid } from './user';

/**
 * Stores the logged-in user; a reply without `guid` is ignored. If another user is still stored, his windows close and
 * his session ends first.
 */
export function saveSession({ guid, tel, name, header, share_code, token }: Session) {
  if (!guid) return;
  if (userGuid() && userGuid() !== guid) {
    closeWinsAbove('root');
    endSession();
  }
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

/** Forgets the user, and what the next login may not replace: the merchant, and the name and picture for reviews. */
function endSession() {
  const hadMerchant = Boolean(store.get('bus_guid'));
  for (const key of ['userGuid', 'userTel', 'user_token', 'bus_guid', 'userInfo']) store.remove(key);
  if (hadMerchant) sendEvent('customer');
  sendEvent('LOGOUT');
}

/** Ends a login that has lapsed: the user counts as a guest. The WeChat picture is forgotten too. */
export function continueAsGuest() {
  // Pages ask again as guests, and the server may repeat that the login has lapsed.
  if (!userGuid()) return;
  store.remove('wxHeaderImg');
  endSession();
}

/** Stores the merchant that the server names, or that there is none. Returns whether this is a change. */
function updateMerchant({ leader_is_bus, bus_logo }: UserApiReply<'Custom/leader_is_bus'>) {
  const merchantGuid = leader_is_bus === 'YES' ? bus_logo?.guid : undefined;
  if (merchantGuid === store.get('bus_guid') || (!merchantGuid && leader_is_bus !== 'NO')) return false;
  if (merchantGuid) store.set('bus_guid', merchantGuid);
  else store.remove('bus_guid');
  sendEvent('customer');
  return true;
}

/**
 * Asks the server for the user's merchant. After a login (`isNewLogin`), the dashcam's frames on the map always open
 * again, otherwise only for another merchant. The login page may close meanwhile.
 */
export async function refreshMerchant({ isNewLogin = true } = {}) {
  const reply = await _getApi('Custom/leader_is_bus', { user_guid: userGuid() }, { loader: false });
  if (!reply) return;
  const hasChanged = !isRefused(reply) && updateMerchant(reply);
  if (isNewLogin || hasChanged) sendEvent('loadingvtl');
}

/**
 * Asks for what may have changed since the login: the phone number, the merchant, and the invitation code of a user who
 * had none.
 */
export function refreshUser() {
  const fields = { userGuid: userGuid() };
  const options = { loader: false, isSilent: true };
  void _getApi('My/mySet', fields, options).then(reply => {
    if (reply?.tel) updateUser({ tel: reply.tel });
  });
  void refreshMerchant({ isNewLogin: false });
  if (store.get('shareCode')) return;
  void _getApi('My/getInviteList', fields, options).then(reply => {
    if (reply?.share_code) store.set('shareCode', reply.share_code);
  });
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
