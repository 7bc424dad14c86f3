import { ref } from 'vue';

/** How long a window, a sheet or a dialog needs to come or go. */
const MOVES_MS = 300;

/** The screen takes no tap: it was meant for what lay there when the finger came down. Who goes on tapping still means that, until the finger pauses. */
export const tapsRest = ref(false);
let over: ReturnType<typeof setTimeout> | undefined;
export function restTaps() {
  tapsRest.value = true;
  clearTimeout(over);
  over = setTimeout(() => { tapsRest.value = false; }, MOVES_MS);
}
/** The same for what comes or goes on screen, unless it does so at once. */
export function restWhile(moving: Element) { if ((moving as HTMLElement).dataset.enter !== 'none') restTaps(); }
