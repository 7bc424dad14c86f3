import { ignoreNextClick } from './long-press';

/** Smaller moves don't count as dragging, in pixels. */
const MIN_DRAG_PX = 6;
/** Elements with mouse support. */
const HANDLES_MOUSE = 'input, textarea, video, .map-ground';

/** The nearest ancestor that scrolls horizontally. */
function findScrollableRow(target: Element) {
  let row: Element | null = target;
  while (row && (row.scrollWidth <= row.clientWidth || !/auto|scroll/.test(getComputedStyle(row).overflowX)))
    row = row.parentElement;
  return row;
}

type TouchType = 'touchstart' | 'touchmove' | 'touchend' | 'touchcancel';
/** Sends a fake touch event, as some browsers have no `TouchEvent`. False if a listener cancelled it. */
function sendTouch(target: Element, type: TouchType, { clientX, clientY, pageX, pageY, screenX, screenY }: MouseEvent) {
  const finger = { identifier: 0, target, clientX, clientY, pageX, pageY, screenX, screenY };
  const touches = type === 'touchstart' || type === 'touchmove' ? [finger] : [];
  return target.dispatchEvent(
    Object.assign(new Event(type, { bubbles: true, cancelable: true }), {
      touches,
      targetTouches: touches,
      changedTouches: [finger],
    }),
  );
}

/** The mouse is being used as a finger. */
let isPressed = false;
/** A listener cancelled the press: the focus must not move. */
let isPressCancelled = false;

/** Swipes, pull-to-refresh and pickers listen to touch events only, so a mouse drag is sent as touches. */
function press(pressEvent: PointerEvent) {
  const target = pressEvent.target as Element;
  isPressed = pressEvent.pointerType === 'mouse' && pressEvent.button === 0 && !target.closest(HANDLES_MOUSE);
  isPressCancelled = false;
  if (!isPressed) return;
  isPressCancelled = !sendTouch(target, 'touchstart', pressEvent);
  let hasMoved = false;
  /** A listener of the touches handles the drag itself, so that no row scrolls. */
  let isHandled = false;
  let row: Element | null = null;
  let startScrollLeft = 0;

  function move(event: PointerEvent) {
    const dx = event.clientX - pressEvent.clientX;
    const dy = event.clientY - pressEvent.clientY;
    hasMoved ||= Math.hypot(dx, dy) >= MIN_DRAG_PX;
    if (!hasMoved) return;
    if (!row) {
      isHandled = !sendTouch(target, 'touchmove', event) || isHandled;
      if (isHandled || Math.abs(dx) <= Math.abs(dy)) return;
      row = findScrollableRow(target);
      if (!row) return;
      startScrollLeft = row.scrollLeft;
      // A scrolling row isn't a swipe.
      sendTouch(target, 'touchcancel', event);
    }
    row.scrollLeft = startScrollLeft - dx;
  }
  function end(event: PointerEvent) {
    for (const [type, listener] of listeners) removeEventListener(type, listener, true);
    isPressed = false;
    const allowsClick = row || sendTouch(target, event.type === 'pointerup' ? 'touchend' : 'touchcancel', event);
    if (hasMoved || isPressCancelled || !allowsClick) ignoreNextClick();
  }
  const listeners = [
    ['pointermove', move],
    ['pointerup', end],
    ['pointercancel', end],
  ] as const;
  for (const [type, listener] of listeners) addEventListener(type, listener, true);
}

/** Wheel distance that turns a picker by one row; touchpads send many small steps. */
const ROW_PX = 44;
let wheelDistance = 0;
function turnPicker(event: WheelEvent) {
  const column = (event.target as Element).closest('.van-picker-column');
  if (!column) return;
  event.preventDefault();
  wheelDistance += event.deltaY;
  if (Math.abs(wheelDistance) < ROW_PX) return;
  const chosen = column.querySelector('.van-picker-column__item--selected');
  (wheelDistance > 0 ? chosen?.nextElementSibling : chosen?.previousElementSibling)?.dispatchEvent(
    new MouseEvent('click', { bubbles: true }),
  );
  wheelDistance = 0;
}

/** Clicks in a row: a double click selects a word, a drag selects no text. */
let clicks = 0;

/** Mouse handlers of the app's screen. */
export const mouseHandlers = {
  pointerdown: press,
  mousedown(event: MouseEvent) {
    clicks = event.detail;
    if (isPressCancelled) event.preventDefault();
  },
  selectstart(event: Event) {
    if (isPressed && clicks < 2) event.preventDefault();
  },
  /** Prevents dragging pictures and links away. */
  dragstart(event: Event) {
    if (isPressed) event.preventDefault();
  },
  wheel: turnPicker,
};
