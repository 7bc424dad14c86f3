import type { Duplex } from 'node:stream';
import { type Dashcam, dashcams } from './devices';
import { drawYuvFrame } from './street';

export const VIDEO_FRAME = { width: 640, height: 480, size: 640 * 480 * 1.5 };
const FRAME_MS = 125;
const FRAME_START = Buffer.from([0xaa, 0x55]);
const FRAME_END = Buffer.from([0x55, 0xaa]);

/** The time on the picture: 2026-12-08 09:05:00. */
const formatClock = (now: Date) =>
  new Date(now.getTime() - now.getTimezoneOffset() * 60_000).toISOString().slice(0, 19).replace('T', ' ');

const openStreams = new Map<Duplex, Dashcam>();
/** Breaks the phones' connections to the dashcam's live video over its hotspot. */
export const closeHotspotVideo = (cam: Dashcam) => {
  for (const [stream, dashcam] of openStreams) if (dashcam === cam) stream.destroy();
};

/** Sends live video of the dashcam whose hotspot is the URL's `wifi`. Skips frames while the connection is busy. */
export function sendHotspotVideo(stream: Duplex, { searchParams }: URL) {
  const cam = dashcams.find(({ wifi }) => wifi === searchParams.get('wifi'));
  if (!cam || cam.answers === 'silent') return stream.destroy();
  openStreams.set(stream, cam);
  const timer = setInterval(() => {
    if (cam.answers === 'silent') return stream.destroy();
    if (stream.writableNeedDrain) return;
    const now = new Date();
    const camera = cam.liveCamera;
    const frame = drawYuvFrame(VIDEO_FRAME.width, VIDEO_FRAME.height, {
      camera,
      seconds: (now.getTime() / 1000) % 86_400,
      label: `${camera ? 'REAR' : 'FRONT'} ${formatClock(now)}`,
    });
    stream.write(Buffer.concat([FRAME_START, frame, FRAME_END]));
  }, FRAME_MS);
  stream.on('close', () => {
    clearInterval(timer);
    openStreams.delete(stream);
  });
  stream.resume();
}
