/** Makes the clips and photos in this folder anew: `npx tsx standin/dashcams/media/make.ts`, with ffmpeg installed. */
import { execFileSync } from 'node:child_process';
import { fileURLToPath } from 'node:url';
import { drawYuvFrame, type Scene } from '../street';

const WIDTH = 1280;
const HEIGHT = 960;
const FRAMES_PER_SECOND = 15;
const SECONDS = 10;
const filePath = (name: string) => fileURLToPath(new URL(name, import.meta.url));
const toList = (options: string) => options.split(' ');
const QUIET = '-loglevel error -y';
const RAW_FRAMES = `${QUIET} -f rawvideo -pix_fmt yuv420p -s ${WIDTH}x${HEIGHT} -r ${FRAMES_PER_SECOND} -i -`;
/** The options are those of ffmpeg. */
const encodeFrames = (frames: Scene[], name: string, options: string) =>
  execFileSync('ffmpeg', [...toList(RAW_FRAMES), ...toList(options), filePath(name)], {
    input: Buffer.concat(frames.map(scene => drawYuvFrame(WIDTH, HEIGHT, scene))),
  });

/** Scenes of the clips, drawn larger than saved for smooth edges. */
const clips: Record<string, (seconds: number) => Scene> = {
  day: seconds => ({ camera: 0, seconds }),
  evening: seconds => ({ camera: 0, seconds: seconds + 40, evening: true }),
  brake: seconds => ({
    camera: 0,
    seconds: Math.min(seconds, 6 + (seconds - 6) * 0.1) + 80,
    gap: seconds < 3 ? undefined : Math.max(3.6, 13 - (seconds - 3) * 3),
  }),
  inside: seconds => ({ camera: 1, seconds }),
  // Another car comes close to the parked one and drives off.
  knock: seconds => ({ camera: 0, seconds: 14, gap: 8 + 4.6 * Math.cos((seconds * Math.PI) / 5) }),
};
for (const [name, scene] of Object.entries(clips)) {
  const frames = Array.from({ length: SECONDS * FRAMES_PER_SECOND }, (_, i) => scene(i / FRAMES_PER_SECOND));
  encodeFrames(
    frames,
    `${name}.mp4`,
    '-vf scale=640:480 -c:v libx264 -profile:v main -preset veryslow -crf 33 -movflags +faststart',
  );
  encodeFrames([frames[(SECONDS * FRAMES_PER_SECOND) / 2]!], `${name}.jpg`, '-vf scale=240:180 -q:v 6');
}
// FLV files for live streams.
for (const name of ['knock', 'inside'])
  execFileSync('ffmpeg', [
    ...toList(QUIET),
    '-i',
    filePath(`${name}.mp4`),
    ...toList('-c copy -flvflags no_metadata+no_sequence_end'),
    filePath(`${name}.flv`),
  ]);
const photos: Record<string, Scene> = {
  front: { camera: 0, seconds: 14.2 },
  night: { camera: 0, seconds: 52, evening: true },
  rear: { camera: 1, seconds: 4 },
};
for (const [name, scene] of Object.entries(photos))
  encodeFrames([scene], `photo-${name}.jpg`, '-vf scale=960:720 -q:v 7');
