import { fstatSync, openSync } from 'node:fs';
import { join } from 'node:path';
import type { Context } from 'hono';
import type { CameraId, MediaItem } from '@/widget/script/dashcam/hotspot';
import { sendFile } from '../send-file';
import { DAY_MS } from '../times';

type Clip = 'day' | 'evening' | 'brake' | 'inside' | 'knock';
type Photo = 'photo-front' | 'photo-night' | 'photo-rear';

/** Creates a recording (type 0) or a photo (1); `mediaName` is the file in `media/` that is shown for it. */
const createMediaItem = (type: MediaItem['type'], create_time: number, mediaName: Clip | Photo): MediaItem => ({
  id: String(create_time),
  type,
  create_time,
  filename: `${create_time}_${mediaName}.${type ? 'jpg' : 'mp4'}`,
});
export const createPhoto = (camera: CameraId) => createMediaItem(1, Date.now(), camera ? 'photo-rear' : 'photo-front');

/** Timestamp of a minute of the day, some days ago. */
const getTimestamp = (daysAgo: number, minute: number) =>
  new Date(new Date().setHours(0, minute, 0, 0) - daysAgo * DAY_MS).getTime();
/** Gives short ids, which examples can name: normal recordings from 1, emergency ones from 101. */
const assignShortIds = (items: MediaItem[], offset = 0) =>
  items.map((one, i) => ({ ...one, id: String(offset + i + 1) }));
const repeat = <Value>(count: number, make: (index: number) => Value) =>
  Array.from({ length: count }, (_, i) => make(i));

/** Example recordings of two days' drives to work and back, and photos, the oldest first. */
export const createExampleNormalMedia = () =>
  assignShortIds(
    [2, 1].flatMap(day => [
      ...repeat(6, i => createMediaItem(0, getTimestamp(day, 8 * 60 + 5 + i), i % 3 === 2 ? 'inside' : 'day')),
      createMediaItem(1, getTimestamp(day, 8 * 60 + 20), day === 1 ? 'photo-rear' : 'photo-front'),
      ...repeat(day === 1 ? 7 : 6, i =>
        createMediaItem(0, getTimestamp(day, 17 * 60 + 50 + i), i % 3 === 2 ? 'inside' : 'evening'),
      ),
      createMediaItem(1, getTimestamp(day, 18 * 60 + 10), 'photo-night'),
    ]),
  );
/** Example emergency recordings, from both cameras in turn, and a photo. */
export const createExampleEmergencyMedia = () =>
  assignShortIds(
    [
      ...repeat(24, i =>
        createMediaItem(
          0,
          getTimestamp(6 - Math.floor(i / 4), 8 * 60 + 11 + (i % 4) * 240),
          i % 2 ? 'inside' : 'brake',
        ),
      ),
      createMediaItem(1, getTimestamp(1, 21 * 60), 'photo-front'),
    ],
    100,
  );

const openFiles = new Map<string, number>();
function openMedia(name: string) {
  const file = openFiles.get(name) ?? openSync(join(import.meta.dirname, 'media', name), 'r');
  openFiles.set(name, file);
  return file;
}

/** Files that dashcams have uploaded. The picture host serves them under `dashcam/`. */
const uploadedNames = ['photo-front.jpg', 'photo-rear.jpg', 'knock.mp4', 'inside.mp4'];
export const openDashcamUpload = (name: string) =>
  uploadedNames.includes(name)
    ? { type: name.endsWith('.jpg') ? 'image/jpeg' : 'video/mp4', fileDescriptor: openMedia(name) }
    : undefined;
const createSignedUrl = (file: string) => `/picture/dashcam/${file}?signed=${Date.now()}`;
/** The cloud's photos from both cameras when the car was parked. */
export const createParkingPhotos = () =>
  ['photo-front.jpg', 'photo-rear.jpg'].map(file => ({ access_signed_url: createSignedUrl(file) }));
/** The cloud's clips of a collision, always both: one that isn't uploaded yet has no URL. */
export const createCollisionClips = ({ isOutsideUploaded = true, isInsideUploaded = true } = {}) =>
  [
    ['knock.mp4', isOutsideUploaded],
    ['inside.mp4', isInsideUploaded],
  ].map(([file, isUploaded]) => ({
    is_upload: isUploaded ? 1 : 2,
    access_signed_url: isUploaded ? createSignedUrl(String(file)) : '',
  }));

const clips: Clip[] = ['day', 'evening', 'brake', 'inside', 'knock'];
/**
 * Opens the thumbnail of an uploaded video, which is recognised by its size; `knock.jpg` for others. Returns the
 * descriptor.
 */
export const openThumbnailFile = (video?: { size: number }) =>
  openMedia(`${clips.find(clip => fstatSync(openMedia(`${clip}.mp4`)).size === video?.size) ?? 'knock'}.jpg`);

/** Creates a handler that serves photos, videos or thumbnails from the dashcam's memory card. */
export const createMediaHandler =
  (kind: 'image' | 'thumbnail' | 'video') => (cam: { normal: MediaItem[]; emergency: MediaItem[] }, c: Context) => {
    const found = [...cam.normal, ...cam.emergency].find(({ id }) => String(id) === c.req.query('id'));
    const file = found?.filename.split('_')[1];
    if (!file || (found.type === 0) === (kind === 'image')) return c.notFound();
    return kind === 'video'
      ? sendFile(c, openMedia(file), 'video/mp4')
      : sendFile(c, openMedia(file.replace('.mp4', '.jpg')), 'image/jpeg');
  };
