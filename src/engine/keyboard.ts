/** Safari's own bars hide less of the page, a keyboard more. */
const MIN_KEYBOARD_PX = 100;

/**
 * Tells the styles which parts of the app an iPhone's keyboard hides: `--keyboard` at the lower edge, which it covers, and
 * `--above` at the upper one, as the iPhone pushes the page up. Other phones make the page smaller.
 */
export function measureKeyboard() {
  const view = globalThis.visualViewport;
  const root = document.documentElement;
  const measure = () => {
    // On some iPhones `innerHeight` shrinks with the view. Enlarging the page with two fingers makes the view smaller, too.
    const hidden = root.clientHeight - view!.height * view!.scale;
    const above = hidden < MIN_KEYBOARD_PX ? 0 : Math.max(0, view!.offsetTop);
    const covered = hidden < MIN_KEYBOARD_PX ? 0 : Math.max(0, hidden - above);
    root.style.setProperty('--above', `${Math.round(above)}px`);
    root.style.setProperty('--keyboard', `${Math.round(covered)}px`);
  };
  for (const change of ['resize', 'scroll']) view?.addEventListener(change, measure);
}
