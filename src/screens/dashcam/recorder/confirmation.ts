import { usePage } from '@/engine/page';
import { _hideLoader, _showLoader } from '@/widget/script/tk';

/** `told`: the event came. `listed`, `unchanged`, `unknown`: what the cloud's list said at the end. */
type Outcome = 'told' | 'listed' | 'unchanged' | 'unknown';

/** The dashcam has agreed, and now the cloud must hear of it: it says so with an event, which can get lost, and in its list. */
export function useConfirmation(event: string) {
  const page = usePage();
  let outcome: Outcome | undefined;
  page.listen(event, () => { outcome = 'told'; });

  /** Looks into the list after so many seconds each; the last look ends it. `look` tells whether the change is there, or nothing without an answer. */
  async function wait(title: string, looks: number[], look: () => Promise<boolean | undefined>) {
    const from = Date.now();
    const left = [...looks];
    page.whileOpen(_showLoader)(title);
    while (!outcome) {
      await page.pause(1000);
      if (outcome || Date.now() - from < left[0]! * 1000) continue;
      const found = look().then(changed => {
        if (changed) outcome ??= 'listed';
        return changed;
      });
      left.shift();
      if (left.length) continue;
      const changed = await found;
      outcome ??= changed === false ? 'unchanged' : 'unknown';
    }
    _hideLoader();
    return outcome;
  }
  return {
    /** A new attempt begins. */
    begin() { outcome = undefined; },
    wait,
  };
}
