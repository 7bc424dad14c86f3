import { nextTick } from 'vue';
import { dismissDialog, hideProgress, progress } from './dialogs';
import { isInApp, isImeInput } from './keys';
import { endScan } from './modules/scanner';
import { isIos } from './phone';
import { closePhotos } from './photo-viewer';
import { closeWin, type Pane, windows } from './windows';

/** Back-button handlers of each page, the newest last, so an open sheet closes before its page. */
const backHandlers = new WeakMap<Pane, Set<() => void>>();

/** The newest handler runs in place of closing the window. Returns a function to remove the handler. */
export function addBackHandler(pane: Pane, handler: () => void) {
  const handlers = backHandlers.get(pane) ?? new Set();
  backHandlers.set(pane, handlers);
  handlers.add(handler);
  return () => {
    handlers.delete(handler);
  };
}

const closeOverlay = () => dismissDialog() || closePhotos() || endScan();

/**
 * Back button: closes a dialog, photos or the scanner, else calls the uppermost handler in the top window, else closes
 * that window or, on the start page, the loader. False if there was none of these.
 */
export function pressBack() {
  if (closeOverlay()) return true;
  const top = windows.at(-1);
  if (!top) return false;
  const handler = [...top.frames.filter(frame => frame.shown).reverse(), top]
    .map(pane => [...(backHandlers.get(pane) ?? [])].at(-1))
    .find(Boolean);
  const canGoBack = handler !== undefined || windows.length > 1 || progress.shown;
  if (handler) handler();
  else if (windows.length > 1) closeWin(top);
  else hideProgress();
  return canGoBack;
}

/** The browser has led back to the spare entry, and nobody has tapped since. */
let isOnSpareAgain = false;

/** A swipe from the edge has already slid the page away: what closes now must not do so again. */
const skipLeaveAnimations = () => {
  for (const page of document.querySelectorAll<HTMLElement>('.come-leave-active')) page.dataset.enter = 'none';
};

/**
 * Handles the browser's back button and Escape. Browsers report the button only after leaving a history entry, so the
 * first tap adds a spare one. On the start page one press uses it up, and the next leaves the app.
 */
export function listenForBrowserBack() {
  const isOnSpareEntry = () => typeof history.state === 'number';
  addEventListener(
    'click',
    () => {
      isOnSpareAgain = false;
      if (isOnSpareEntry()) return;
      history.pushState(0, '');
      // Stores the entry's position (the last), so that `leaveIframeHistory` can find it.
      history.replaceState(history.length, '');
    },
    true,
  );
  addEventListener('popstate', event => {
    isOnSpareAgain = isOnSpareEntry();
    if (isOnSpareAgain || !pressBack()) return;
    history.forward();
    if (event.hasUAVisualTransition ?? isIos) void nextTick(skipLeaveAnimations);
  });
  addEventListener('keydown', event => {
    if (event.key !== 'Escape' || !isInApp(event) || isImeInput(event) || closeOverlay()) return;
    // An iframe that has followed links goes back first, and only the browser knows whether one has. If none has, this
    // leads to `popstate`.
    if (isOnSpareEntry() && document.querySelector(`#window-${windows.at(-1)?.id} iframe`)) history.back();
    else pressBack();
  });
}

/**
 * Goes back to the spare entry after an iframe has closed. Otherwise each link followed in it would cost one press of
 * the back button. The browser doesn't tell which entry is the current one, so `pushState` adds one whose place is
 * known: the last.
 *
 *     before      page  spare  link  [link]
 *     pushState   page  spare  link   link  [spare]
 *     go(-3)      page [spare] link   link   spare
 *
 * After the back button none may be added, and none is needed: Chrome would skip all entries of a page that adds one
 * without a tap, and leave the app at the next press.
 */
export function leaveIframeHistory(iframe: Element) {
  // The iframe may still be closing.
  if (iframe.isConnected) return void requestAnimationFrame(() => leaveIframeHistory(iframe));
  if (isOnSpareAgain) return;
  const sparePosition: unknown = history.state;
  if (typeof sparePosition !== 'number' || history.length <= sparePosition || document.querySelector('iframe')) return;
  history.pushState(sparePosition, '');
  history.go(sparePosition - history.length);
}
