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
  // Nothing is left to open if the banner is tapped while it fades out.
  const notice = shownNotice.value;
  shownNotice.value = undefined;
  notice?.onTap();
}
