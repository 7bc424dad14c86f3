import { answerDialog, dialog } from './dialogs';
import { hasTouchScreen } from './phone';
import { isInApp, isImeInput } from './keys';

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
  addEventListener('keyup', event => {
    if (event.key === 'Enter' && (event.target as Element).matches('[enterkeyhint]')) closeKeyboard();
  });
}
