import { shallowRef } from 'vue';

/** A system notification, shown above all else. */
export interface SystemNotification { title: string; content: string; onTap: () => void }
export const shownNotification = shallowRef<SystemNotification>();

const SHOWN_MS = 6000;

export function showNotice(newNotice: SystemNotification) {
  shownNotification.value = newNotice;
  setTimeout(() => { if (shownNotification.value === newNotice) shownNotification.value = undefined; }, SHOWN_MS);
}

export function tapNotice() {
  const { onTap } = shownNotification.value!;
  shownNotification.value = undefined;
  onTap();
}
