import { fireEvent, screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { photos } from '@/engine/photos';
import type { PageName } from '@/engine/windows';
import { startApp } from '../../../tests/phone';

/** Only later it is sure that no second tap follows. */
const TAPPED_MS = 400;

test.each<[PageName, boolean, string?]>([['photo-brower', true], ['goimg', false], ['car-info-comfirm', true, '行驶证副本']])('a tap on the photos of %s closes them: %s', async (page, closes, photo) => {
  startApp(page);
  if (photo) (await screen.findByAltText(photo)).click();
  const picture = await vi.waitUntil(() => document.querySelector('.van-image-preview__image'));
  const at = [{ clientX: 100, clientY: 100, target: picture }];
  await fireEvent.touchStart(picture, { touches: at });
  await fireEvent.touchEnd(picture, { touches: [], changedTouches: at });
  await new Promise(resolve => { setTimeout(resolve, TAPPED_MS); });
  expect(photos.value === undefined).toBe(closes);
});

test('the photos say which one of them was opened', async () => {
  startApp('photo-brower');
  await screen.findByText('2 / 2');
});
