import { ref } from 'vue';
import { deviceId } from '../device';
import { sendEvent } from '../events';
import { showNotice } from '../notices';
import { phone } from '../phone';

/** What the sender puts into a notice. */
export interface PushMessage { content: string; extra: object }

/** The number on the app's icon. */
export const badge = ref(0);
/** Notices are delivered to this phone. */
export const delivering = ref(true);

export const registrationId = async () => deviceId().replaceAll('-', '').slice(0, 19);

type Heard = (message: { content: string; extra: object | string }) => void;
let heard: Heard | undefined;
/** Messages that arrive while the app runs. Android brings their extra as JSON text. */
export const onMessage = (listener: Heard) => { heard = listener; };

/** A tap reaches the app as an event; each system wraps the notice in its own way. */
export function tapped(extra: object) {
  if (phone.systemType === 'ios') sendEvent('noticeclicked', { value: { extra } });
  else sendEvent('appintent', { appParam: { notice: { extra } } });
}

export const postLocalNotice = (title: string, content: string, extra: { extra: object }) =>
  showNotice({ title, content, tapped: () => sendEvent('noticeclicked', { value: extra }) });

/** Somebody sends a notice to this phone while the app is open. */
export function arrive({ content, extra }: PushMessage) {
  if (!delivering.value) return;
  badge.value++;
  heard?.({ content, extra: phone.systemType === 'ios' ? extra : JSON.stringify(extra) });
}

const KEPT = 'tapped-notice';
/** The app was closed and a tapped notice starts it. */
export function startFromNotice(extra: object) {
  sessionStorage.setItem(KEPT, JSON.stringify(extra));
  location.reload();
}
export function deliverStartNotice() {
  const kept = sessionStorage.getItem(KEPT);
  sessionStorage.removeItem(KEPT);
  if (kept) tapped(JSON.parse(kept) as object);
}
