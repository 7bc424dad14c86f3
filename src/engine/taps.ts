import { ref } from 'vue';

/** How long a window, a sheet or a dialog needs to come or go. */
const MOVES_MS = 300;

/** The screen takes no tap: it was meant for what lay there when the finger came down. */
export const tapsRest = ref(false);
let over: ReturnType<typeof setTimeout> | undefined;
export function restTaps() {
  tapsRest.value = true;
  clearTimeout(over);
  over = setTimeout(() => { tapsRest.value = false; }, MOVES_MS);
}
/** The corner with the way back, in pixels. */
const BACK_PX = { width: 60, height: 100 };
/** Who goes on tapping still means what was there, until the finger pauses. Only the way back is there on the next page too. */
export function tapOn({ offsetX, offsetY }: PointerEvent) { if (offsetX > BACK_PX.width || offsetY > BACK_PX.height) restTaps(); }
/** The same for what comes or goes on screen, unless it does so at once. */
export function restWhile(moving: Element) { if ((moving as HTMLElement).dataset.enter !== 'none') restTaps(); }
