import type { Directive } from 'vue';

const HOLD_MS = 500;
/** A finger never lies quite still, in pixels. */
const STILL_PX = 10;

/** The tap that ends a long press is none. A browser may also send no tap; then the next one counts. */
export function dropTap() {
  const drop = (event: Event) => { event.stopPropagation(); event.preventDefault(); };
  addEventListener('click', drop, { capture: true, once: true });
  addEventListener('pointerdown', () => removeEventListener('click', drop, true), { capture: true, once: true });
}

const works = new WeakMap<HTMLElement, () => unknown>();

/** `<li v-long-press="() => remove(row)" @click="open(row)">` runs once while the finger still lies there, and no tap follows. */
export const vLongPress: Directive<HTMLElement, () => unknown> = {
  beforeMount(element, { value }) {
    works.set(element, value);
    let timer: ReturnType<typeof setTimeout> | undefined;
    let from = { clientX: 0, clientY: 0 };
    const end = () => clearTimeout(timer);
    element.style.setProperty('-webkit-touch-callout', 'none');
    element.style.userSelect = 'none';
    element.addEventListener('pointerdown', event => {
      end();
      from = event;
      if (event.isPrimary && event.button === 0) timer = setTimeout(() => {
        if (!element.isConnected) return;
        dropTap();
        works.get(element)!();
      }, HOLD_MS);
    });
    element.addEventListener('pointermove', ({ clientX, clientY }) => { if (Math.hypot(clientX - from.clientX, clientY - from.clientY) > STILL_PX) end(); });
    for (const over of ['pointerup', 'pointercancel', 'pointerleave']) element.addEventListener(over, end);
    // The browser's own menu would take the finger away.
    element.addEventListener('contextmenu', event => event.preventDefault());
  },
  updated(element, { value }) { works.set(element, value); },
};
