import { closeDialog, hideProgress, progress } from './dialogs';
import { isForScreen, isWriting } from './keys';
import { endScan } from './modules/scanner';
import { closePhotos } from './photos';
import { closeWin, type Pane, windows } from './windows';

/** What takes the back key on a page, the newest last: an open sheet comes after the page itself. */
const takers = new WeakMap<Pane, (() => void)[]>();

/** Returns what gives the back key free again. */
export function takeBack(pane: Pane, taker: () => void) {
  const others = takers.get(pane) ?? [];
  takers.set(pane, others);
  others.push(taker);
  return () => { others.splice(others.indexOf(taker), 1); };
}

/** What lies over all pages goes first. */
const closeOver = () => closeDialog() || closePhotos() || endScan();

/** The back key: a dialog, photos or the scanner go first, then the topmost page that takes it, else the top window closes. False when there was nothing to go back from. */
export function pressBack() {
  if (closeOver()) return true;
  const top = windows.at(-1);
  if (!top) return false;
  const taker = [...top.frames.filter(frame => frame.shown).reverse(), top].map(pane => takers.get(pane)?.at(-1)).find(Boolean);
  const more = taker !== undefined || windows.length > 1 || progress.shown;
  if (taker) taker();
  else if (windows.length > 1) closeWin(top);
  // Elsewhere it goes with its page.
  else hideProgress();
  return more;
}

/**
 * Makes the browser's own back button and Escape the back key. The button only tells once the browser has gone back a step,
 * so a spare step lies on top as soon as the person has touched the app; at the start page the next one leaves.
 */
export function followBrowserBack() {
  const onSpare = () => typeof history.state === 'number';
  addEventListener('click', () => {
    if (onSpare()) return;
    history.pushState(0, '');
    // A new step is the last one: this is its number, by which it is found again.
    history.replaceState(history.length, '');
  }, true);
  addEventListener('popstate', () => { if (!onSpare() && pressBack()) history.forward(); });
  addEventListener('keydown', event => {
    if (event.key !== 'Escape' || !isForScreen(event) || isWriting(event) || closeOver()) return;
    // A web page that has led on goes back by itself first, as it does for the browser's button. One that hasn't leaves the step to us.
    if (onSpare() && document.querySelector(`#window-${windows.at(-1)?.id} iframe`)) history.back(); else pressBack();
  });
}

/** The pages that a frame leads on to are steps for the browser. Once the frame has gone, each would swallow a press of the back button. */
export function forgetSteps(frame: Element) {
  // It may still be on its way out.
  if (frame.isConnected) return void requestAnimationFrame(() => forgetSteps(frame));
  const spare: unknown = history.state;
  if (typeof spare !== 'number' || history.length <= spare || document.querySelector('iframe')) return;
  history.pushState(spare, '');
  history.go(spare - history.length);
}
