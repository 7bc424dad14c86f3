import { expect, test, vi } from 'vitest';
import { downloadBlob } from './files';

test('a broken download from another server is repeated without headers, which that server would have to allow', async () => {
  const fetchMock = vi
    .mocked(fetch)
    .mockRejectedValueOnce(new TypeError('The connection broke'))
    .mockResolvedValueOnce(new Response('photo'));
  expect(await (await downloadBlob('https://photos.example/1.jpg'))?.text()).toBe('photo');
  expect(fetchMock.mock.calls.map(([, options]) => [...new Headers(options?.headers).keys()])).toEqual([[], []]);
});
