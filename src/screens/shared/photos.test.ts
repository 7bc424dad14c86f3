import { fireEvent, screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { photoViewer } from '@/engine/photo-viewer';
import type { PageName } from '@/engine/windows';
import { startApp } from '../../../tests/start-app';

/** After this time a tap is no double tap. */
const DOUBLE_TAP_MS = 400;

test.each<[PageName, boolean, string?]>([
  ['photo-brower', true],
  ['goimg', false],
  ['car-info-comfirm', true, '行驶证副本'],
])('a tap on the photos of %s closes them: %s', async (page, closes, photo) => {
  startApp(page);
  if (photo) (await screen.findByAltText(photo)).click();
  const picture = await vi.waitUntil(() => document.querySelector('.van-image-preview__image'));
  const touches = [{ clientX: 100, clientY: 100, target: picture }];
  await fireEvent.touchStart(picture, { touches });
  await fireEvent.touchEnd(picture, { touches: [], changedTouches: touches });
  await new Promise(resolve => {
    setTimeout(resolve, DOUBLE_TAP_MS);
  });
  expect(photoViewer.value === undefined).toBe(closes);
});

test('the photo viewer shows the number of the opened photo', async () => {
  startApp('photo-brower');
  await screen.findByText('2 / 2');
});
