import { onScopeDispose, shallowReactive } from 'vue';

const pages = shallowReactive(new Set<() => boolean>());

/** Whether a payment runs or a password box is open on any page. Pages don't read themselves again meanwhile. */
export const isPaying = () => [...pages].some(pays => pays());

/** Counts the page that calls it as paying while this is so. */
export function noteAsPaying(pays: () => boolean) {
  pages.add(pays);
  onScopeDispose(() => pages.delete(pays));
}
