import type { Directive } from 'vue';

/** `<van-rate v-stars>` gives each star a name for who doesn't see it. Those that only show a score are one picture, which needs an `aria-label`. */
export const vStars: Directive<HTMLElement> = {
  mounted(rate) {
    const isShown = rate.getAttribute('aria-readonly') === 'true';
    if (isShown) rate.setAttribute('role', 'img');
    rate.querySelectorAll('[role=radio]').forEach((star, i) => {
      star.setAttribute('aria-label', `${i + 1}分`);
      star.toggleAttribute('inert', isShown);
    });
  },
};
