import { shallowRef } from 'vue';

interface Photos {
  addresses: string[];
  index: number;
  /** A tap closes them; otherwise only a pull downwards does. */
  tapCloses?: boolean;
  /** They lie there to be kept with a long press. */
  toKeep?: boolean;
  closed?: () => void;
}
/** The photos that lie over the whole screen. */
export const photos = shallowRef<Photos>();

export const showPhotos = (shown: Photos) => { photos.value = shown; };

/** False when none are shown. */
export function closePhotos() {
  const shown = photos.value;
  photos.value = undefined;
  shown?.closed?.();
  return shown !== undefined;
}
