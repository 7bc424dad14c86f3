import { sendEvent } from '@/engine/events';
import { endScan } from '@/engine/modules/scanner';
import { closePhotos } from '@/engine/photos';
import { secrets, store } from '@/engine/store';
import { closeToWin } from '@/engine/windows';
import type { Session } from '../requests';
import { _getApi, isRefused } from './url';

/** Keeps who has logged in. An answer that names nobody logs nobody in. */
export function saveSession({ guid, tel, name, header, share_code, token }: Session) {
  if (!guid) return;
  store.set('userGuid', guid);
  // Some servers write it as a number, which no broker takes for a name.
  store.set('userTel', String(tel));
  store.set('userName', name);
  store.set('userHeader', header);
  store.set('shareCode', share_code);
  if (token) store.set('user_token', token);
}

/** Other pages know the user from the store, so whatever a server says of them since the login goes there too. */
export function keepUser({ tel, name, header }: Partial<Pick<Session, 'tel' | 'name' | 'header'>>) {
  for (const [key, value] of Object.entries({ userTel: tel && String(tel), userName: name, userHeader: header })) if (value !== undefined) store.set(key, value);
}

/** Finds out whether the user belongs to a merchant, and no longer to that of who used the phone before. Runs on when the login page has closed. */
export async function checkMerchant() {
  const reply = await _getApi('', 'Custom/leader_is_bus', { user_guid: store.get('userGuid') ?? '' }, 'NO');
  if (!reply) return;
  if (reply.leader_is_bus === 'YES' && reply.bus_logo) {
    store.set('bus_guid', reply.bus_logo.guid);
    sendEvent('customer');
  } else if (reply.leader_is_bus !== 'YES' && !isRefused(reply) && store.get('bus_guid')) {
    store.remove('bus_guid');
    sendEvent('customer');
  }
  sendEvent('loadingvtl');
}

/** The logout's toast or alert is to be seen before the pages go. */
const LOGOUT_MS = 500;
let leaving = false;

/** Ends the login everywhere, once, however many ask for it at the same time. False when it ends already. Of a closed account the phone keeps nothing. */
export function loginout({ isClosed = false } = {}) {
  if (leaving) return false;
  leaving = true;
  const registrationId = store.get('registrationId');
  store.clear();
  secrets.clear();
  if (!isClosed) {
    store.set('isagree', 1);
    if (registrationId) store.set('registrationId', registrationId);
  }
  setTimeout(() => {
    leaving = false;
    closePhotos();
    endScan();
    closeToWin('root');
    sendEvent('closemqtt');
    sendEvent('LOGOUT');
    sendEvent('loadingvtl');
  }, LOGOUT_MS);
  return true;
}
