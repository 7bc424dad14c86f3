import { usePage } from '@/engine/page';
import { _hideLoader, _showLoader } from '@/widget/script/tk';

/** `reported`: the event came. `listed`, `unchanged`, `unknown`: what the cloud's list said at the end. */
type Outcome = 'reported' | 'listed' | 'unchanged' | 'unknown';

/** Waits until the cloud confirms what the dashcam has done: by `event`, which can get lost, or in its list. */
export function useCloudConfirmation(event: string) {
  const page = usePage();
  let outcome: Outcome | undefined;
  page.listen(event, () => {
    outcome = 'reported';
  });

  /**
   * Checks the cloud's list after each number of seconds in `checkSeconds`; the last check decides. `checkCloud` gives
   * `undefined` without an answer.
   */
  async function waitForCloud(title: string, checkSeconds: number[], checkCloud: () => Promise<boolean | undefined>) {
    const startTime = Date.now();
    let lastCheck: Promise<boolean | undefined> | undefined;
    page.bindCallback(_showLoader)(title);
    for (const seconds of checkSeconds) {
      while (!outcome) {
        await page.pause(1000);
        if (Date.now() - startTime >= seconds * 1000) break;
      }
      if (outcome) break;
      lastCheck = checkCloud().then(hasChanged => {
        if (hasChanged) outcome ??= 'listed';
        return hasChanged;
      });
    }
    if (!outcome) {
      const hasChanged = await lastCheck;
      outcome ??= hasChanged === false ? 'unchanged' : 'unknown';
    }
    _hideLoader();
    return outcome;
  }
  return {
    /** Starts a new attempt. */
    reset() {
      outcome = undefined;
    },
    waitForCloud,
  };
}
