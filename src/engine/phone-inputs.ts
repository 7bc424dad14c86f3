const MOBILE = /^(?:\+?86|0086)?(1[3-9]\d{9})$/;
/** Area code and number. */
const LANDLINE = /^(0\d{2,3})\p{Pd}(\d{7,8})$/u;
const THOUSANDS_COMMA = /,(?=\d{3}(\D|$))/g;

/** What a field holds without the blanks, signs and words that come with pasted and autofilled numbers. */
function cleanNumber({ type, inputMode, placeholder, value }: HTMLInputElement) {
  const plain = value.normalize('NFKC');
  // Without its point, 50.00 would be 5000.
  if (inputMode === 'numeric') return plain.replace(type === 'tel' ? /\D/g : /[^\d.]/g, '');
  if (inputMode === 'decimal') return plain.replace(THOUSANDS_COMMA, '');
  if (type === 'tel') return MOBILE.exec(plain.replace(/[^\d+]/g, ''))?.[1] ?? plain.replace(LANDLINE, '$1$2');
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
