import { expect, test, vi } from 'vitest';
import { dashcams, events } from './devices';
import { simulatedEvents } from './simulated-events';
import { tracks } from './tracks';

test('a drive out of the fence sends one alert and is saved as a track', async () => {
  vi.useFakeTimers();
  try {
    const dashcam = dashcams[0]!;
    const before = events.length;
    const notice = simulatedEvents['行驶一段']!(dashcam);
    await vi.advanceTimersByTimeAsync(11_000);
    expect(await notice).toMatchObject({
      content: '您的爱车驶出了电子围栏',
      extra: { type: 'out_of_range', data: { eye_device_id: 'eye-1' } },
    });
    expect(events).toHaveLength(before + 1);
    expect(tracks[0]).toMatchObject({ eye_device_id: 'eye-1', end_lat: dashcam.position.lat });
  } finally {
    vi.useRealTimers();
  }
});

test('a parked car that is reported out of its fence stands outside of it', async () => {
  const dashcam = dashcams[0]!;
  const { lat } = dashcam.position;
  await simulatedEvents['驶出围栏']!(dashcam);
  expect(events[0]).toMatchObject({ event_type: 'out_of_range', lat: lat + 0.01 });
  // It is outside already, so it stays where it is.
  await simulatedEvents['驶出围栏']!(dashcam);
  expect(dashcam.position.lat).toBe(lat + 0.01);
});
