import { sendEvent } from '@/engine/events';
import { closeWinsAbove, openWin } from '@/engine/windows';

/** Tab index of the member centre in the mutual-aid plan (互助). */
export const PLAN_CENTRE = 2;

/**
 * Opens the member centre of the mutual-aid plan (互助) and closes the windows above it. `event` makes an open plan reload it: `publicity-centers`
 * after a payment, `publicity-center` after uploading photos.
 */
export function openPlanCentre(event: 'publicity-centers' | 'publicity-center') {
  if (!closeWinsAbove('Srbindex')) {
    closeWinsAbove('root');
    openWin({ name: 'Srbindex', page: 'minor-repair-vehicle', param: { tab: PLAN_CENTRE } });
  }
  sendEvent(event);
}
