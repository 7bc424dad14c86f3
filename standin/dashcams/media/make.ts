import { execFileSync } from 'node:child_process';
import { fileURLToPath } from 'node:url';
import { film, type Scene } from '../street';

/** Makes the clips and photos in this folder anew: `npx tsx standin/dashcams/media/make.ts`, with ffmpeg installed. */
const WIDTH = 1280, HEIGHT = 960, A_SECOND = 15, SECONDS = 10;
const file = (name: string) => fileURLToPath(new URL(name, import.meta.url));
const make = (frames: Scene[], name: string, ...how: string[]) => execFileSync(
  'ffmpeg', ['-loglevel', 'error', '-y', '-f', 'rawvideo', '-pix_fmt', 'yuv420p', '-s', `${WIDTH}x${HEIGHT}`, '-r', String(A_SECOND), '-i', '-', ...how, file(name)],
  { input: Buffer.concat(frames.map(scene => film(WIDTH, HEIGHT, scene))) },
);

/** Drawn larger than they are kept, so that their edges are smooth. */
const clips: Record<string, (seconds: number) => Scene> = {
  day: seconds => ({ camera: 0, seconds }),
  evening: seconds => ({ camera: 0, seconds: seconds + 40, evening: true }),
  brake: seconds => ({ camera: 0, seconds: Math.min(seconds, 6 + (seconds - 6) * 0.1) + 80, gap: seconds < 3 ? undefined : Math.max(3.6, 13 - (seconds - 3) * 3) }),
  inside: seconds => ({ camera: 1, seconds }),
  // Somebody comes too near to the parked car and drives off again.
  knock: seconds => ({ camera: 0, seconds: 14, gap: 8 + 4.6 * Math.cos(seconds * Math.PI / 5) }),
};
for (const [name, scene] of Object.entries(clips)) {
  const frames = Array.from({ length: SECONDS * A_SECOND }, (_, i) => scene(i / A_SECOND));
  make(frames, `${name}.mp4`, '-vf', 'scale=640:480', '-c:v', 'libx264', '-profile:v', 'main', '-preset', 'veryslow', '-crf', '33', '-movflags', '+faststart');
  make([frames[SECONDS * A_SECOND / 2]!], `${name}.jpg`, '-vf', 'scale=240:180', '-q:v', '6');
}
// What the cloud sends live.
for (const name of ['knock', 'inside']) execFileSync('ffmpeg', ['-loglevel', 'error', '-y', '-i', file(`${name}.mp4`), '-c', 'copy', '-flvflags', 'no_metadata+no_sequence_end', file(`${name}.flv`)]);
const photos: Record<string, Scene> = { front: { camera: 0, seconds: 14.2 }, night: { camera: 0, seconds: 52, evening: true }, rear: { camera: 1, seconds: 4 } };
for (const [name, scene] of Object.entries(photos)) make([scene], `photo-${name}.jpg`, '-vf', 'scale=960:720', '-q:v', '7');
