import { expect, test } from 'vitest';
import { sendEvent } from '@/engine/events';
import { pushEnabled, simulateNoticeStart, sendNoticeTap } from '@/engine/modules/push';
import { phone } from '@/engine/phone';
import { photoViewer, showPhotos } from '@/engine/photo-viewer';
import { store } from '@/engine/store';
import { windows } from '@/engine/windows';
import { joinWindowNames, waitForRequests } from '../../../tests/actions';
import { startApp } from '../../../tests/start-app';
import { startPush } from './ajpushs';

const notice = (type: string) => ({ type, data: { request_id: 'r1', eye_device_id: '7', eye_device_uuid: 'u1' } });

test.each([
  ['android', 'parking_collision', 'root vtl-info-detail'],
  ['ios', 'out_of_range', 'root vtl-beyond-dzwl'],
  ['ios', 'something_new', 'root'],
] as const)('on %s, tapping a %s notification leaves these windows open: %s', async (systemType, type, open) => {
  phone.systemType = systemType;
  startApp('gonew');
  windows.splice(1);
  await startPush();
  await startPush();
  sendNoticeTap(notice(type));
  expect(joinWindowNames()).toBe(open);
});

test('a notification that starts the app opens its page only if the user is logged in', async () => {
  startApp('gonew', { as: 'guest' });
  windows.splice(1);
  await waitForRequests();
  simulateNoticeStart(notice('parking_collision'));
  await startPush();
  store.set('userGuid', 'user-owner');
  await startPush();
  expect(joinWindowNames()).toBe('root');
  simulateNoticeStart(notice('parking_collision'));
  await startPush();
  expect(joinWindowNames()).toBe('root vtl-info-detail');
});

test('a notification opens its page over a photo, but nothing after a logout', async () => {
  startApp('gonew');
  windows.splice(1);
  await startPush();
  showPhotos({ urls: ['a.jpg'], index: 0 });
  sendNoticeTap(notice('parking_collision'));
  expect([joinWindowNames(), photoViewer.value]).toEqual(['root vtl-info-detail', undefined]);
  windows.splice(1);
  store.remove('userGuid');
  sendNoticeTap(notice('parking_collision'));
  expect(joinWindowNames()).toBe('root');
});

test('a guest gets no notifications, even after beginning to log in', async () => {
  startApp('gonew', { as: 'guest' });
  await waitForRequests();
  // WeChat knows the user, who has no account yet.
  sendEvent('loginggo', { key1: '' });
  await waitForRequests();
  expect(pushEnabled.value).toBe(false);
});
