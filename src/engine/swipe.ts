/** Shortest horizontal distance of a swipe, in pixels. */
const MIN_SWIPE_PX = 60;

/** Touch handlers that detect horizontal swipes: 1 is the next element, -1 the previous. */
export function createSwipeHandlers(onSwipe: (step: 1 | -1) => void) {
  let from: Touch | undefined;
  return {
    touchstart: (event: TouchEvent) => {
      from = event.touches.length === 1 ? event.touches[0] : undefined;
    },
    touchend: ({ changedTouches: [to] }: TouchEvent) => {
      if (!from || !to) return;
      const dx = to.clientX - from.clientX;
      const dy = to.clientY - from.clientY;
      if (Math.abs(dx) > MIN_SWIPE_PX && Math.abs(dx) > 2 * Math.abs(dy)) onSwipe(dx < 0 ? 1 : -1);
    },
  };
}
