import { onScopeDispose, shallowReactive } from 'vue';

const payingChecks = shallowReactive(new Set<() => boolean>());

/** Whether any page is paying or has its password box open. Pages don't reload meanwhile. */
export const isPaymentRunning = () => [...payingChecks].some(isPagePaying => isPagePaying());

/** Counts the calling page as paying while `isPagePaying` returns true. */
export function trackPaying(isPagePaying: () => boolean) {
  payingChecks.add(isPagePaying);
  onScopeDispose(() => payingChecks.delete(isPagePaying));
}
