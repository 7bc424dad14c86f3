import { sendEvent } from '@/engine/events';
import { closeToWin, openWin } from '@/engine/windows';

/** The place of the member's own page among the tabs of the mutual-aid plan. */
export const PLAN_CENTRE = 2;

/**
 * Brings the member to the centre of the mutual-aid plan and closes what lies above it. The event has an open plan load the centre anew.
 * `publicity-centers` follows a payment, `publicity-center` the photos of a vehicle.
 */
export function openPlanCentre(event: 'publicity-centers' | 'publicity-center') {
  if (!closeToWin('Srbindex')) {
    closeToWin('root');
    openWin({ name: 'Srbindex', page: 'minor-repair-vehicle', param: { tab: PLAN_CENTRE } });
  }
  sendEvent(event);
}
