import { dropTap } from './long-press';

/** A hand doesn't hold a mouse quite still, in pixels. */
const STILL_PX = 6;
/** They know a mouse themselves. */
const OWN_WAYS = 'input, textarea, video, .map-ground';

/** The nearest row around it that holds more at its sides. */
function rowAround(target: Element) {
  let row: Element | null = target;
  while (row && (row.scrollWidth <= row.clientWidth || !/auto|scroll/.test(getComputedStyle(row).overflowX))) row = row.parentElement;
  return row;
}

type Touched = 'touchstart' | 'touchmove' | 'touchend' | 'touchcancel';
/** False when somebody took it. Not every browser has touch events, so this one only looks like them. */
function touch(target: Element, type: Touched, { clientX, clientY, pageX, pageY, screenX, screenY }: MouseEvent) {
  const finger = { identifier: 0, target, clientX, clientY, pageX, pageY, screenX, screenY };
  const touches = type === 'touchstart' || type === 'touchmove' ? [finger] : [];
  return target.dispatchEvent(Object.assign(new Event(type, { bubbles: true, cancelable: true }), { touches, targetTouches: touches, changedTouches: [finger] }));
}

/** The mouse is pressed in a finger's stead. */
let isPressed = false;
/** Somebody took the press itself, and the focus stays where it is. */
let isTaken = false;

/** What is swiped, pulled or turned hears fingers alone. So a mouse that is pressed tells its target what a finger would. */
function press(pressed: PointerEvent) {
  const target = pressed.target as Element;
  isPressed = pressed.pointerType === 'mouse' && pressed.button === 0 && !target.closest(OWN_WAYS);
  isTaken = false;
  if (!isPressed) return;
  isTaken = !touch(target, 'touchstart', pressed);
  let moves = false, isOthers = false, row: Element | null = null, left = 0;

  function move(event: PointerEvent) {
    const aside = event.clientX - pressed.clientX, down = event.clientY - pressed.clientY;
    moves ||= Math.hypot(aside, down) >= STILL_PX;
    if (!moves) return;
    if (!row) {
      isOthers = !touch(target, 'touchmove', event) || isOthers;
      if (isOthers || Math.abs(aside) <= Math.abs(down)) return;
      row = rowAround(target);
      if (!row) return;
      left = row.scrollLeft;
      // It scrolls, and that is no swipe.
      touch(target, 'touchcancel', event);
    }
    row.scrollLeft = left - aside;
  }
  function end(event: PointerEvent) {
    for (const [type, hear] of heard) removeEventListener(type, hear, true);
    isPressed = false;
    const isFree = row || touch(target, event.type === 'pointerup' ? 'touchend' : 'touchcancel', event);
    if (moves || isTaken || !isFree) dropTap();
  }
  const heard = [['pointermove', move], ['pointerup', end], ['pointercancel', end]] as const;
  for (const [type, hear] of heard) addEventListener(type, hear, true);
}

/** A picker turns by one row for each click of the wheel. A touchpad tells the same in many small steps. */
const ROW_PX = 44;
let turned = 0;
function turn(event: WheelEvent) {
  const column = (event.target as Element).closest('.van-picker-column');
  if (!column) return;
  event.preventDefault();
  turned += event.deltaY;
  if (Math.abs(turned) < ROW_PX) return;
  const chosen = column.querySelector('.van-picker-column__item--selected');
  (turned > 0 ? chosen?.nextElementSibling : chosen?.previousElementSibling)?.dispatchEvent(new MouseEvent('click', { bubbles: true }));
  turned = 0;
}

/** How often it was pressed in a row. Two clicks mark a word; who drags means the page. */
let clicks = 0;

/** What the app's screen does with a mouse. */
export const mouse = {
  pointerdown: press,
  mousedown(event: MouseEvent) {
    clicks = event.detail;
    if (isTaken) event.preventDefault();
  },
  selectstart(event: Event) { if (isPressed && clicks < 2) event.preventDefault(); },
  /** The browser would carry pictures and links away. */
  dragstart(event: Event) { if (isPressed) event.preventDefault(); },
  wheel: turn,
};
