import type { Directive } from 'vue';

const HOLD_MS = 500;
/** How far the finger may move, in pixels. */
const MAX_MOVE_PX = 10;

/** Ignores the click that ends a long press or a drag; without such a click, the next press lifts the block. */
export function ignoreNextClick() {
  const cancelClick = (event: Event) => {
    event.stopPropagation();
    event.preventDefault();
  };
  addEventListener('click', cancelClick, { capture: true, once: true });
  addEventListener('pointerdown', () => removeEventListener('click', cancelClick, true), { capture: true, once: true });
}

const callbacks = new WeakMap<HTMLElement, () => unknown>();

/**
 * `<li v-long-press="() => remove(row)" @click="open(row)">` runs once while the finger is still down; no click
 * follows.
 */
export const vLongPress: Directive<HTMLElement, () => unknown> = {
  beforeMount(element, { value }) {
    callbacks.set(element, value);
    let timer: ReturnType<typeof setTimeout> | undefined;
    let start = { clientX: 0, clientY: 0 };
    const cancel = () => clearTimeout(timer);
    element.style.setProperty('-webkit-touch-callout', 'none');
    // iPhones know `user-select` only with this prefix.
    element.style.setProperty('-webkit-user-select', 'none');
    element.addEventListener('pointerdown', event => {
      cancel();
      start = event;
      if (event.isPrimary && event.button === 0)
        timer = setTimeout(() => {
          if (!element.isConnected) return;
          ignoreNextClick();
          callbacks.get(element)!();
        }, HOLD_MS);
    });
    element.addEventListener('pointermove', ({ clientX, clientY }) => {
      if (Math.hypot(clientX - start.clientX, clientY - start.clientY) > MAX_MOVE_PX) cancel();
    });
    for (const eventName of ['pointerup', 'pointercancel', 'pointerleave']) element.addEventListener(eventName, cancel);
    // The browser's context menu would end the press.
    element.addEventListener('contextmenu', event => event.preventDefault());
  },
  updated(element, { value }) {
    callbacks.set(element, value);
  },
};
