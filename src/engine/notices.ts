import { shallowRef } from 'vue';

/** A system notification, shown above all else. */
export interface Notice {
  title: string;
  content: string;
  onTap: () => void;
}
export const shownNotice = shallowRef<Notice>();

const SHOWN_MS = 6000;

export function showNoticeBanner(newNotice: Notice) {
  shownNotice.value = newNotice;
  setTimeout(() => {
    if (shownNotice.value === newNotice) shownNotice.value = undefined;
  }, SHOWN_MS);
}

export function tapNotice() {
  const { onTap } = shownNotice.value!;
  shownNotice.value = undefined;
  onTap();
}
