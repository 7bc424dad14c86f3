import { ref } from 'vue';
import { deviceId } from '../device';
import { sendEvent } from '../events';
import { showNoticeBanner } from '../notices';
import { phone } from '../phone';

/** A push message as it was sent. */
export interface PushMessage {
  content: string;
  extra: object;
}

let unreadCount = 0;
/** Shows the number of unread notices at the app's icon, where the browser can. */
export function setUnreadCount(count: number) {
  unreadCount = count;
  void (navigator as Partial<Navigator>).setAppBadge?.(count).catch(() => {
    /* Only for an app on the home screen. */
  });
}
/** Whether push notices are delivered. */
export const pushEnabled = ref(true);

export const registrationId = async () => deviceId().replaceAll('-', '').slice(0, 19);

type MessageListener = (message: { content: string; extra: object | string }) => void;
let messageListener: MessageListener | undefined;
/** Listener for messages while the app runs; on Android `extra` is JSON text. */
export const setMessageListener = (listener: MessageListener) => {
  messageListener = listener;
};

/** Sends the event for a tapped notice; its format depends on the system. */
export function sendNoticeTap(extra: object) {
  if (phone.systemType === 'ios') sendEvent('noticeclicked', { value: { extra } });
  else sendEvent('appintent', { appParam: { notice: { extra } } });
}

export const postLocalNotice = (title: string, content: string, extra: object) =>
  showNoticeBanner({ title, content, onTap: () => sendNoticeTap(extra) });

/** Simulates a push message to the open app, for the panel. */
export function simulatePush({ content, extra }: PushMessage) {
  if (!pushEnabled.value) return;
  setUnreadCount(unreadCount + 1);
  const isIos = phone.systemType === 'ios';
  messageListener?.({ content, extra: isIos ? extra : JSON.stringify(extra) });
  // Android shows notices itself.
  if (!isIos) postLocalNotice('Mirelo养车', content, extra);
}

const STORAGE_KEY = 'tapped-notice';
/**
 * Simulates starting the app by a tapped notice: stores the tap and restarts the app, where `sendStoredNoticeTap` sends
 * its event.
 */
export function simulateNoticeStart(extra: object) {
  sessionStorage.setItem(STORAGE_KEY, JSON.stringify(extra));
  location.assign('/');
}
export function sendStoredNoticeTap() {
  const storedExtra = sessionStorage.getItem(STORAGE_KEY);
  sessionStorage.removeItem(STORAGE_KEY);
  if (storedExtra) sendNoticeTap(JSON.parse(storedExtra) as object);
}
