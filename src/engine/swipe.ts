/** Far enough to the side, and not up or down: a swipe. */
const FAR = 60;

/** Listeners for an element whose neighbours come by swiping: 1 is the next, -1 the one before. */
export function followSwipe(go: (step: 1 | -1) => void) {
  let from: Touch | undefined;
  return {
    touchstart: (event: TouchEvent) => { from = event.touches.length === 1 ? event.touches[0] : undefined; },
    touchend: ({ changedTouches: [to] }: TouchEvent) => {
      if (!from || !to) return;
      const aside = to.clientX - from.clientX, down = to.clientY - from.clientY;
      if (Math.abs(aside) > FAR && Math.abs(aside) > 2 * Math.abs(down)) go(aside < 0 ? 1 : -1);
    },
  };
}
