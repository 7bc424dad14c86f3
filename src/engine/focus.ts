import { nextTick, watch, type WatchSource } from 'vue';

/** The button that was tapped last: iPhones don't focus it. */
let tappedButton: HTMLElement | null = null;
/** Whether the user moves by keys, and not by touch. */
let usesKeys = false;
const isTyping = ({ key, target }: KeyboardEvent) =>
  key !== 'Tab' && target instanceof Element && target.matches('input, textarea');
const onPress = (event: Event) => {
  if (event instanceof KeyboardEvent && isTyping(event)) return;
  const { type, target } = event;
  usesKeys = type === 'keydown';
  if (type === 'click') tappedButton = (target as Element).closest('button, a, [tabindex="0"]');
};
for (const type of ['pointerdown', 'click', 'keydown']) addEventListener(type, onPress, true);

/** iPhones frame what the app focuses. Only keys need the frame. */
addEventListener('focusin', ({ target }) => {
  const element = target as HTMLElement;
  if (usesKeys || element.matches('input, textarea')) return;
  element.style.outline = 'none';
  element.addEventListener('blur', () => element.style.removeProperty('outline'), { once: true });
});

/** Whether the element is closed, or will be after its animation. */
const isClosed = (element: Element) => !element.isConnected || Boolean(element.closest('[class*="-leave-active"]'));

/**
 * Screen readers go on reading at the focus. So `opened`, the title of a page or a sheet, takes it as soon as it exists,
 * unless a field in it has it already. When it is gone, the button that was tapped before has the focus again.
 */
export function useFocusOnOpen(opened: WatchSource<HTMLElement | null | undefined>) {
  let opener: HTMLElement | null = null;
  watch(
    opened,
    (element, previous, onCleanup) => {
      // The title of a next step replaces the previous one.
      if (!previous) opener = tappedButton;
      if (!element || element.contains(document.activeElement)) return;
      element.tabIndex = -1;
      element.focus({ preventScroll: true });
      onCleanup(async () => {
        await nextTick();
        const { activeElement } = document;
        const isLost = !activeElement || activeElement === document.body || isClosed(activeElement);
        if (isLost && opener && !isClosed(opener)) opener.focus({ preventScroll: true });
      });
    },
    { flush: 'post' },
  );
}
