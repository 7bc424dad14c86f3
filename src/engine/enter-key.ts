import { answerDialog, dialog } from './dialogs';
import { isInApp, isImeInput } from './keys';
import { hasTouchScreen } from './phone';

/** Elements that handle Enter themselves. */
const HANDLES_ENTER = 'button, a[href], input, textarea, select, summary, .map-ground *';

/**
 * Enter closes a dialog with one button, or clicks the focused row. Below a dialog, Enter and Space are blocked. On
 * phones the keyboard closes once a form or field is sent: it would cover the results.
 */
export function listenForEnterKey() {
  addEventListener(
    'keydown',
    event => {
      const target = event.target as Element;
      if (!['Enter', ' '].includes(event.key) || !isInApp(event) || isImeInput(event)) return;
      if (!dialog.value) {
        if (event.key === 'Enter' && target.matches('[tabindex="0"]') && !target.matches(HANDLES_ENTER))
          (target as HTMLElement).click();
      } else if (!target.closest('.dialog-box button')) {
        event.preventDefault();
        event.stopPropagation();
        if (event.key === 'Enter' && !event.repeat && dialog.value.buttons.length === 1) answerDialog(0);
      }
    },
    true,
  );
  if (!hasTouchScreen) return;
  const closeKeyboard = () => (document.activeElement as HTMLElement).blur();
  addEventListener('submit', closeKeyboard, true);
  // Fields outside of a form, such as those of a route. While a word is being composed, Enter causes no `keypress`.
  addEventListener('keypress', ({ key, target }) => {
    if (key === 'Enter' && (target as Element).matches('[enterkeyhint]:not(form *)')) closeKeyboard();
  });
}
