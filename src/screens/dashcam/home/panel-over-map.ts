import { ref } from 'vue';
import { sendEvent } from '@/engine/events';
import { usePage } from '@/engine/page';

/** The panel below the home's map: scrolled, it covers the map; pulled down, it shows the map again. */
export function usePanelOverMap() {
  const page = usePage();
  const coversMap = ref(false);
  /** Pulling works only after the touch that covered the map has ended. */
  const canPull = ref(false);
  let isTouching = false;
  let scrollTop = 0;

  page.onScroll(newTop => {
    scrollTop = newTop;
    if (coversMap.value) return;
    coversMap.value = true;
    canPull.value = !isTouching;
    sendEvent('changevtlindex', { status: 0 });
  });
  page.listen('scrolltype', () => {
    coversMap.value = canPull.value = false;
  });

  function uncoverMap() {
    canPull.value = false;
    sendEvent('changevtlindex', { status: 1 });
  }
  return {
    canPull,
    uncoverMap,
    onTouchChange(isDown: boolean) {
      isTouching = isDown;
      if (!isDown) canPull.value = coversMap.value;
    },
    /** At the top, wheel up acts as a pull. */
    onWheel({ deltaY }: WheelEvent) {
      if (canPull.value && scrollTop <= 0 && deltaY < 0) uncoverMap();
    },
  };
}
