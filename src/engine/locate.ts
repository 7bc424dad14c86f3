import { locate } from './device';
import { beginProgress } from './dialogs';

/** `locate` with a loader, for users who wait for it: a phone may need 10 s to find its position. */
export async function locateWithLoader() {
  const endProgress = beginProgress('正在定位');
  const position = await locate();
  endProgress();
  return position;
}
