import { answerDialog, dialog } from './dialogs';
import { isForScreen, isWriting } from './keys';

/** What a browser taps by itself, and the map, which knows the key. */
const OWN_WAYS = 'button, a[href], input, textarea, select, summary, .map-ground *';

/** Enter answers a message and taps a row that has the focus. What lies below a dialog hears of no key that would tap it. */
export function followEnter() {
  addEventListener('keydown', event => {
    const target = event.target as Element;
    if (!['Enter', ' '].includes(event.key) || !isForScreen(event) || isWriting(event)) return;
    if (!dialog.value) {
      if (event.key === 'Enter' && target.matches('[tabindex="0"]') && !target.matches(OWN_WAYS)) (target as HTMLElement).click();
    } else if (!target.closest('.dialog-box button')) {
      event.preventDefault();
      event.stopPropagation();
      if (event.key === 'Enter' && !event.repeat && dialog.value.buttons.length === 1) answerDialog(0);
    }
  }, true);
}
