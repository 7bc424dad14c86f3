import { shallowRef } from 'vue';

interface Photos {
  urls: string[];
  index: number;
  /** A tap closes the photos too, not just the ✕ or pulling down. */
  closesOnTap?: boolean;
  /** Shown to be saved by a long press. */
  isForSaving?: boolean;
  /** Opens the share sheet, which can save pictures too. */
  share?: () => void;
  onClose?: () => void;
}
/** The photos shown in full screen. */
export const photoViewer = shallowRef<Photos>();

export const showPhotos = (options: Photos) => {
  photoViewer.value = options;
};

/** False when none are shown. */
export function closePhotos() {
  const viewer = photoViewer.value;
  photoViewer.value = undefined;
  viewer?.onClose?.();
  return viewer !== undefined;
}
