/** Whether a key was pressed in the app's screen, not in the panel beside it. */
export const isInApp = ({ target }: KeyboardEvent) =>
  !(target instanceof Element) || target === document.body || Boolean(target.closest('.screen'));

/**
 * Key code of keys used by an input method (Chinese). Safari ends the composition first, so `isComposing` isn't enough.
 */
const IME_KEY_CODE = 229;
export const isImeInput = ({ isComposing, keyCode }: KeyboardEvent) => isComposing || keyCode === IME_KEY_CODE;
