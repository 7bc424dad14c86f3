const MOBILE = /^(?:\+86|0086)?(1[3-9]\d{9})$/;

/** Turns autofilled numbers such as "+86 138 0000 0001" into 11 digits, since the field would cut them off. */
export function normalizePhoneInputs() {
  addEventListener(
    'input',
    ({ target }) => {
      if (!(target instanceof HTMLInputElement) || target.type !== 'tel') return;
      const number = MOBILE.exec(target.value.replace(/[^\d+]/g, ''))?.[1];
      if (number && number !== target.value) target.value = number;
    },
    true,
  );
}
