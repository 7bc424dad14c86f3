import { ref, watch, type WatchSource } from 'vue';
import { isLandscape } from './device';

/** Pause for taps while a window or dialog opens or closes. */
const PAUSE_MS = 300;
/** Longer pause for taps, used where a stray tap couldn't be undone. */
export const LONG_PAUSE_MS = 1000;

/** While true, taps are ignored, because the content under the finger has just changed. Scrolling works. */
export const tapsPaused = ref(false);
let timer: ReturnType<typeof setTimeout> | undefined;
let pausedUntil = 0;
export function pauseTaps(ms = PAUSE_MS) {
  tapsPaused.value = true;
  pausedUntil = Math.max(pausedUntil, performance.now() + ms);
  clearTimeout(timer);
  timer = setTimeout(resumeTaps, pausedUntil - performance.now());
}
/** Ends the pause, also when the user scrolls: the new content has been seen then. */
export function resumeTaps() {
  clearTimeout(timer);
  pausedUntil = 0;
  tapsPaused.value = false;
}
/** Area of the back button, in pixels. */
const BACK_PX = { width: 60, height: 100 };
/** A tap during the pause adds up to 300 ms, except on the back button, which is in the same place on all pages. */
export function extendTapPause({ clientX, clientY, currentTarget }: PointerEvent) {
  if (!tapsPaused.value) return;
  const { left, top, right } = (currentTarget as HTMLElement).getBoundingClientRect();
  const [x, y] = isLandscape.value ? [clientY - top, right - clientX] : [clientX - left, clientY - top];
  if (x > BACK_PX.width || y > BACK_PX.height) pauseTaps();
}
/** An ignored tap must not close the keyboard either. */
export function keepFocusWhileTapsPaused(event: MouseEvent) {
  if (tapsPaused.value) event.preventDefault();
}
/** Pauses taps while an element opens or closes with an animation. */
export function pauseTapsDuringAnimation(moving: Element) {
  if ((moving as HTMLElement).dataset.enter !== 'none') pauseTaps();
}
/**
 * Pauses taps whenever `source` changes and new content takes the old one's place. Pass `LONG_PAUSE_MS` where a stray
 * tap can't be undone.
 */
export const pauseTapsOnChange = (source: WatchSource, ms?: number) =>
  watch(source, () => pauseTaps(ms), { flush: 'sync' });
