import type { Directive } from 'vue';

/** Accessible labels for the buttons of `<van-stepper>`. */
export const vStepperLabels: Directive<HTMLElement> = {
  mounted(stepper) {
    stepper.querySelector('.van-stepper__minus')!.setAttribute('aria-label', '减少');
    stepper.querySelector('.van-stepper__plus')!.setAttribute('aria-label', '增加');
  },
};
