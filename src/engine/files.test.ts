import { expect, test, vi } from 'vitest';
import { downloadBlob } from './files';
import { upload } from './upload';

test('a broken download from another server is repeated without headers, which that server would have to allow', async () => {
  const fetchMock = vi
    .mocked(fetch)
    .mockRejectedValueOnce(new TypeError('The connection broke'))
    .mockResolvedValueOnce(new Response('photo'));
  expect(await (await downloadBlob('https://photos.example/1.jpg'))?.text()).toBe('photo');
  expect(fetchMock.mock.calls.map(([, options]) => [...new Headers(options?.headers).keys()])).toEqual([[], []]);
});

/** Simulates that the phone locks its screen, or wakes up. */
function setHidden(isHidden: boolean) {
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(isHidden);
  document.dispatchEvent(new Event('visibilitychange'));
}

test.each([
  ['download', 300_000, async () => Boolean(await downloadBlob('/clip.mp4'))],
  ['upload', 20_000, () => upload(new Blob(['film']), 'PIC/1.mp4', {})],
])('the screen stays on during a %s, which is repeated after the phone has slept %i ms', async (_, ms, transfer) => {
  vi.useFakeTimers();
  const release = vi.fn();
  const request = vi.fn(async () => ({ release }));
  vi.stubGlobal('navigator', Object.assign(navigator, { wakeLock: { request } }));
  const fetchMock = vi
    .mocked(fetch)
    .mockImplementationOnce(
      (__, options) =>
        new Promise((___, reject) => {
          options!.signal!.addEventListener('abort', () => reject(new DOMException('', 'AbortError')));
        }),
    )
    .mockResolvedValue(new Response('film'));
  const transferred = transfer();
  await vi.advanceTimersByTimeAsync(1000);
  expect(request).toHaveBeenCalledTimes(1);
  setHidden(true);
  await vi.advanceTimersByTimeAsync(ms);
  expect(fetchMock).toHaveBeenCalledTimes(1);
  setHidden(false);
  await vi.advanceTimersByTimeAsync(11_000);
  expect(await transferred).toBe(true);
  expect([request, release].map(({ mock }) => mock.calls.length)).toEqual([2, 1]);
});
