/**
 * The user's photos and clips of a claim that he hasn't sent yet. The phone keeps them for a day, as it may end the app
 * meanwhile.
 */
import { store } from '@/engine/store';
import { userGuid } from '@/widget/script/user';
import { MAX_KEPT_MS } from '../kept-photos';

/** The names of the clips, joined by commas, and their car if it is known. */
export interface ClaimClips {
  uplodearry?: string;
  car_id?: string;
  carNum?: string;
  car_guid?: string;
  /** Token of the car's dashcam. */
  bind_token?: string;
}
const CLIPS_KEY = 'claimClips';
const isRecent = (time: unknown) => Date.now() - Number(time) < MAX_KEPT_MS;

/** Whether the page for the photos has stored any for this user within the last day. */
export const hasPhotos = () =>
  isRecent(store.get('timeUnix')) && Boolean(store.get('imgsrc')?.startsWith(`${userGuid()}/`));

export function readClips(): ClaimClips | undefined {
  const kept = store.get<ClaimClips & { user: string; keptAt: number }>(CLIPS_KEY);
  return kept?.user === userGuid() && isRecent(kept.keptAt) ? kept : undefined;
}
/** Replaces the clips that were kept before, also by none. */
export function keepClips(clips: ClaimClips) {
  if (clips.uplodearry) store.set(CLIPS_KEY, { ...clips, user: userGuid(), keptAt: Date.now() });
  else store.remove(CLIPS_KEY);
}

export function forgetUnsentFiles() {
  for (const key of ['imgsrc', 'timeUnix', CLIPS_KEY]) store.remove(key);
}
