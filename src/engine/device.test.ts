import { expect, test, vi } from 'vitest';
import { sendEvent } from './events';

test('a picture that has failed loads again once by itself, and when the user or the network comes back', async () => {
  vi.useFakeTimers();
  const image = document.body.appendChild(document.createElement('img'));
  image.setAttribute('src', '/picture/shop.png');
  const setAttribute = vi.spyOn(image, 'setAttribute');
  const countLoads = () => setAttribute.mock.calls.filter(([name]) => name === 'src').length;
  const fail = () => image.dispatchEvent(new Event('error'));
  fail();
  await vi.advanceTimersByTimeAsync(6000);
  expect(countLoads()).toBe(1);
  fail();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(countLoads()).toBe(1);
  sendEvent('online');
  sendEvent('resume');
  expect(countLoads()).toBe(3);
  image.dispatchEvent(new Event('load'));
  sendEvent('resume');
  expect(countLoads()).toBe(3);
  image.remove();
});
