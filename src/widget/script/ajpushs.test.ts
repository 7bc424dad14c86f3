import { expect, test } from 'vitest';
import { startFromNotice, tapped } from '@/engine/modules/push';
import { phone } from '@/engine/phone';
import { store } from '@/engine/store';
import { windows } from '@/engine/windows';
import { names } from '../../../tests/hand';
import { startApp } from '../../../tests/phone';
import { quiet } from '../../../tests/pages';
import { openajpush } from './ajpushs';

const notice = (type: string) => ({ type, data: { request_id: 'r1', eye_device_id: '7', eye_device_uuid: 'u1' } });

test.each([
  ['android', 'parking_collision', 'root vtl-info-detail'],
  ['ios', 'out_of_range', 'root vtl-beyond-dzwl'],
  ['ios', 'something_new', 'root'],
] as const)('on %s a tapped notice of %s opens "%s", once', async (systemType, type, open) => {
  phone.systemType = systemType;
  startApp('gonew');
  windows.splice(1);
  await openajpush();
  await openajpush();
  tapped(notice(type));
  expect(names()).toBe(open);
});

test('a notice that was tapped while the app was closed opens its page at the start, for a user only', async () => {
  startApp('gonew', { as: 'guest' });
  windows.splice(1);
  await quiet();
  startFromNotice(notice('parking_collision'));
  await openajpush();
  expect(names()).toBe('root');
  store.set('userGuid', 'user-owner');
  await openajpush();
  expect(names()).toBe('root vtl-info-detail');
});
