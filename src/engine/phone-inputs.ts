const MOBILE = /^(?:\+86|0086)?(1[3-9]\d{9})$/;

/** What a field holds without the blanks and signs that come with pasted and autofilled numbers. */
function cleanNumber({ type, inputMode, placeholder, value }: HTMLInputElement) {
  const mobile = type === 'tel' && MOBILE.exec(value.replace(/[^\d+]/g, ''))?.[1];
  if (mobile) return mobile;
  if (inputMode === 'numeric') return value.normalize('NFKC').replace(/\D/g, '');
  return placeholder.includes('身份证') ? value.replace(/\s/g, '') : value;
}

/** Cleans numbers as they are entered, since the field would cut off their last digits. */
export function normalizePhoneInputs() {
  addEventListener(
    'input',
    event => {
      const { target } = event;
      if (!(target instanceof HTMLInputElement) || (event as InputEvent).isComposing) return;
      const number = cleanNumber(target);
      if (number !== target.value) target.value = number;
    },
    true,
  );
}
