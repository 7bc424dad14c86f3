import type { Directive } from 'vue';

/** Accessible labels for `<van-rate>`. A read-only rating is one picture and needs its own `aria-label`. */
export const vRateLabels: Directive<HTMLElement> = {
  mounted(rate) {
    const isReadOnly = rate.getAttribute('aria-readonly') === 'true';
    if (isReadOnly) rate.setAttribute('role', 'img');
    rate.querySelectorAll('[role=radio]').forEach((star, i) => {
      star.setAttribute('aria-label', `${i + 1}分`);
      star.toggleAttribute('inert', isReadOnly);
    });
  },
};
