import { usePage } from '@/engine/page';
import { _hideLoader, _showLoader } from '@/widget/script/tk';

/** `told`: the event came. `listed`, `unchanged`, `unknown`: what the cloud's list said at the end. */
type Outcome = 'told' | 'listed' | 'unchanged' | 'unknown';

/** Waits until the cloud confirms what the dashcam has done: by `event`, which can get lost, or in its list. */
export function useCloudConfirmation(event: string) {
  const page = usePage();
  let outcome: Outcome | undefined;
  page.listen(event, () => { outcome = 'told'; });

  /** Checks the cloud's list after each number of seconds in `checkSeconds`; the last check decides. `checkCloud` gives `undefined` without an answer. */
  async function waitForCloud(title: string, checkSeconds: number[], checkCloud: () => Promise<boolean | undefined>) {
    const startTime = Date.now();
    const nextChecks = [...checkSeconds];
    page.bindCallback(_showLoader)(title);
    while (!outcome) {
      await page.pause(1000);
      if (outcome || Date.now() - startTime < nextChecks[0]! * 1000) continue;
      const runningCheck = checkCloud().then(changed => {
        if (changed) outcome ??= 'listed';
        return changed;
      });
      nextChecks.shift();
      if (nextChecks.length) continue;
      const changed = await runningCheck;
      outcome ??= changed === false ? 'unchanged' : 'unknown';
    }
    _hideLoader();
    return outcome;
  }
  return {
    /** Starts a new attempt. */
    reset() { outcome = undefined; },
    waitForCloud,
  };
}
