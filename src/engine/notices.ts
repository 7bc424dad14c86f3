import { shallowRef } from 'vue';

/** A notice of the system, shown above whatever is on screen. */
export interface Notice { title: string; content: string; tapped: () => void }
export const notice = shallowRef<Notice>();

const SHOWN_MS = 6000;

export function showNotice(shown: Notice) {
  notice.value = shown;
  setTimeout(() => { if (notice.value === shown) notice.value = undefined; }, SHOWN_MS);
}

export function tapNotice() {
  const { tapped } = notice.value!;
  notice.value = undefined;
  tapped();
}
