import { locate } from './device';
import { hideProgressUnlessHeld, holdProgress, showProgress } from './dialogs';
import { getPageContext } from './page-context';

/** `locate` with a loader, for users who wait for it: a phone may need 10 s to find its position. */
export async function locateWithLoader() {
  const context = getPageContext();
  showProgress('正在定位', '请稍候');
  const releaseProgress = holdProgress(context);
  const position = await locate();
  releaseProgress();
  hideProgressUnlessHeld(context.win);
  return position;
}
