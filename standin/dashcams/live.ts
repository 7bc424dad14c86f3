import type { Duplex } from 'node:stream';
import { type Dashcam, dashcams } from './world';
import { film } from './street';

export const FRAME = { width: 640, height: 480, size: 640 * 480 * 1.5 };
const FRAME_MS = 125;
const HEAD = Buffer.from([0xaa, 0x55]), TAIL = Buffer.from([0x55, 0xaa]);

/** As a dashcam writes it on its picture: 2026-12-08 09:05:00. */
const clock = (now: Date) => new Date(now.getTime() - now.getTimezoneOffset() * 60_000).toISOString().slice(0, 19).replace('T', ' ');

const lines = new Map<Duplex, Dashcam>();
/** The dashcam hangs up on whoever watches. */
export const hangUp = (cam: Dashcam) => { for (const [line, from] of lines) if (from === cam) line.destroy(); };

/** A phone's line to the live picture of the dashcam whose hotspot it is on. Frames that the line can't take in time are left out. */
export function sendLive(line: Duplex, { searchParams }: URL) {
  const cam = dashcams.find(({ wifi }) => wifi === searchParams.get('wifi'));
  if (!cam || cam.answers === 'silent') return line.destroy();
  lines.set(line, cam);
  const timer = setInterval(() => {
    if (cam.answers === 'silent') return line.destroy();
    if (line.writableNeedDrain) return;
    const now = new Date(), camera = cam.filming;
    const frame = film(FRAME.width, FRAME.height, { camera, seconds: now.getTime() / 1000 % 86_400, label: `${camera ? 'REAR' : 'FRONT'} ${clock(now)}` });
    line.write(Buffer.concat([HEAD, frame, TAIL]));
  }, FRAME_MS);
  line.on('close', () => {
    clearInterval(timer);
    lines.delete(line);
  });
  line.resume();
}
