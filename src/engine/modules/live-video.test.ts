import { render } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import LiveVideo from './LiveVideo.vue';

vi.mock('mpegts.js', () => {
  throw new Error('No network');
});

test('live video counts as failed if its player cannot be loaded', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const { emitted } = render(LiveVideo, { props: { url: 'https://live.example/1.flv' } });
  await vi.waitFor(() => expect(emitted()).toHaveProperty('failed'));
});
