import type { Directive } from 'vue';

/** Accessible labels for `<van-stepper>`; the value names what it counts. */
export const vStepperLabels: Directive<HTMLElement, string> = {
  mounted(stepper, { value }) {
    stepper.querySelector('input')!.setAttribute('aria-label', value);
    stepper.querySelector('.van-stepper__minus')!.setAttribute('aria-label', '减少');
    stepper.querySelector('.van-stepper__plus')!.setAttribute('aria-label', '增加');
  },
};
