import { sendEvent } from '@/engine/events';
import { closeWinsAbove, openWin } from '@/engine/windows';

/** Tab index of the member centre in the mutual-aid plan (互助). */
export const MUTUAL_AID_CENTRE_TAB = 2;

/**
 * Opens the member centre of the mutual-aid plan (互助) and closes the windows above it. `reloadEvent` makes an open plan
 * reload it: `publicity-centers` after a payment, `publicity-center` after uploading photos.
 */
export function goBackToMutualAidCentre(reloadEvent: 'publicity-centers' | 'publicity-center') {
  if (!closeWinsAbove('Srbindex')) {
    closeWinsAbove('root');
    openWin({ name: 'Srbindex', page: 'minor-repair-vehicle', param: { tab: MUTUAL_AID_CENTRE_TAB } });
  }
  sendEvent(reloadEvent);
}
