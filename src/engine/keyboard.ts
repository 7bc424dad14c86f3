/**
 * Tells the styles how much of the app the phone's keyboard covers, as `--keyboard`. iPhones lay it over the page, while
 * others make the page smaller.
 */
export function measureKeyboard() {
  const view = globalThis.visualViewport;
  const measure = () => {
    // Enlarging the page with two fingers makes the view smaller, too.
    const covered = innerHeight - view!.height * view!.scale - view!.offsetTop;
    document.documentElement.style.setProperty('--keyboard', `${Math.max(0, Math.round(covered))}px`);
  };
  for (const change of ['resize', 'scroll']) view?.addEventListener(change, measure);
}
