const MOBILE = /^(?:\+86|0086)?(1[3-9]\d{9})$/;

/** A phone fills in numbers as its contacts have them: "+86 138 0000 0001". A field for eleven digits would cut that, so it gets the number alone. */
export function followNumbers() {
  addEventListener('input', ({ target }) => {
    if (!(target instanceof HTMLInputElement) || target.type !== 'tel') return;
    const number = MOBILE.exec(target.value.replace(/[^\d+]/g, ''))?.[1];
    if (number && number !== target.value) target.value = number;
  }, true);
}
