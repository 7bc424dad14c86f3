import { onMounted } from 'vue';
import { type Events, subscribeTo, sendEvent } from '@/engine/events';
import * as push from '@/engine/modules/push';
import { endScan } from '@/engine/modules/scanner';
import { usePage } from '@/engine/page';
import { phone } from '@/engine/phone';
import { closePhotos } from '@/engine/photo-viewer';
import { store } from '@/engine/store';
import { userGuid } from './user';
import { openInWin } from './win';

/** Data of a push notice about a dashcam. */
interface PushNoticeExtra {
  type: 'parking_collision' | 'out_of_range';
  data: { request_id: string; eye_device_id: string; eye_device_uuid: string };
}
/** Stops listening to tapped notices. `startPush` calls it first, so that there is only one listener. */
let stopListening: (() => void) | undefined;

/** Registers the phone for push notices. Without a login they aren't delivered, and a tap only opens the app. */
export async function startPush() {
  push.setUnreadCount(0);
  stopListening?.();
  stopListening = undefined;
  if (store.get('userGuid'))
    stopListening = subscribeTo(phone.systemType === 'ios' ? 'noticeclicked' : 'appintent', systemmessage);
  push.sendStoredNoticeTap();
  push.setMessageListener(({ content, extra }) => {
    if (phone.systemType === 'ios') push.postLocalNotice('Mirelo养车', content, extra as object);
  });
  store.set('registrationId', await push.registrationId());
  if (!store.get('userGuid')) push.pushEnabled.value = false;
}

/** Receives push notices from now on, and again after each login. */
export function usePushNotices() {
  const page = usePage();
  onMounted(startPush);
  for (const event of ['eyedatalist', 'openjpushinit', 'loginggo', 'loginSuccess'])
    page.listen(event, async () => {
      await startPush();
      // `loginggo` also comes before a new user's login is complete.
      if (userGuid()) push.pushEnabled.value = true;
    });
  page.listen('closemqtt', () => {
    push.pushEnabled.value = false;
  });
}

/** Opens the page that a tapped notice is about. */
function systemmessage(tap: Partial<Events['appintent'] & Events['noticeclicked']>) {
  push.setUnreadCount(0);
  const extra = (tap.appParam?.notice?.extra ?? tap.value?.extra) as Partial<PushNoticeExtra> | undefined;
  // The user may have logged out since the notice came.
  if (!extra?.data || !userGuid()) return;
  closePhotos();
  endScan();
  const { request_id, eye_device_id, eye_device_uuid: uuid } = extra.data;
  if (extra.type === 'parking_collision') {
    openInWin({
      name: 'vtl-info-detail',
      page: 'vtl-info-detail',
      title: 'Vantrel详情',
      data: { request_id, eye_device_id },
    });
    sendEvent('indexuuid', { uuid });
  } else if (extra.type === 'out_of_range') {
    openInWin({
      name: 'vtl-beyond-dzwl',
      page: 'vtl-beyond-dzwl',
      title: '超出电子围栏',
      data: { request_id, eye_device_id, uuid },
    });
  }
}
