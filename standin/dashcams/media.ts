import { fstatSync, openSync } from 'node:fs';
import { join } from 'node:path';
import type { Context } from 'hono';
import type { CameraId, MediaItem } from '@/widget/script/dashcam/device';
import { sendFile } from '../send-file';

type Clip = 'day' | 'evening' | 'brake' | 'inside' | 'knock';
type Photo = 'photo-front' | 'photo-night' | 'photo-rear';

/** Creates a recording; `mediaName` is the file in `media/` that is played for it. */
const createRecording = (type: MediaItem['type'], create_time: number, mediaName: Clip | Photo): MediaItem =>
  ({ id: String(create_time), type, create_time, filename: `${create_time}_${mediaName}.${type ? 'jpg' : 'mp4'}` });
export const createPhoto = (camera: CameraId) => createRecording(1, Date.now(), camera ? 'photo-rear' : 'photo-front');

/** Timestamp of a minute of the day, some days ago. */
const timeOf = (daysAgo: number, minute: number) => new Date(new Date().setHours(0, minute, 0, 0) - daysAgo * 86_400_000).getTime();
/** Gives short ids, which examples can name: normal recordings from 1, emergency ones from 101. */
const withShortIds = (items: MediaItem[], before = 0) => items.map((one, i) => ({ ...one, id: String(before + i + 1) }));
const repeat = <Value>(count: number, make: (index: number) => Value) => Array.from({ length: count }, (_, i) => make(i));

/** Recordings of two days' drives to work and back, and photos, the oldest first. */
export const createNormalMedia = () => withShortIds([2, 1].flatMap(day => [
  ...repeat(6, i => createRecording(0, timeOf(day, 8 * 60 + 5 + i), i % 3 === 2 ? 'inside' : 'day')),
  createRecording(1, timeOf(day, 8 * 60 + 20), day === 1 ? 'photo-rear' : 'photo-front'),
  ...repeat(day === 1 ? 7 : 6, i => createRecording(0, timeOf(day, 17 * 60 + 50 + i), i % 3 === 2 ? 'inside' : 'evening')),
  createRecording(1, timeOf(day, 18 * 60 + 10), 'photo-night'),
]));
/** Emergency recordings, from both cameras in turn. */
export const createEmergencyMedia = () => withShortIds([
  ...repeat(24, i => createRecording(0, timeOf(6 - Math.floor(i / 4), 8 * 60 + 11 + i % 4 * 240), i % 2 ? 'inside' : 'brake')),
  createRecording(1, timeOf(1, 21 * 60), 'photo-front'),
], 100);

const openFiles = new Map<string, number>();
function openMedia(name: string) {
  const file = openFiles.get(name) ?? openSync(join(import.meta.dirname, 'media', name), 'r');
  openFiles.set(name, file);
  return file;
}

/** Files that dashcams have uploaded. The picture host serves them under `dashcam/`. */
const uploadedNames = ['photo-front.jpg', 'photo-rear.jpg', 'knock.mp4', 'inside.mp4'];
export const findUploadedFile = (name: string) => uploadedNames.includes(name) ? { type: name.endsWith('.jpg') ? 'image/jpeg' : 'video/mp4', fileDescriptor: openMedia(name) } : undefined;
const createSignedUrl = (file: string) => `/picture/dashcam/${file}?signed=${Date.now()}`;
/** Photos from both cameras when the car was parked. */
export const parkingPhotos = () => ['photo-front.jpg', 'photo-rear.jpg'].map(file => ({ access_signed_url: createSignedUrl(file) }));
/** Clips of a collision; `false` for one not uploaded yet. */
export const createCollisionClips = ({ outside = true, inside = true } = {}) => [['knock.mp4', outside], ['inside.mp4', inside]].map(([file, isThere]) =>
  ({ is_upload: isThere ? 1 : 2, access_signed_url: isThere ? createSignedUrl(String(file)) : '' }));

const clips: Clip[] = ['day', 'evening', 'brake', 'inside', 'knock'];
/** Preview picture of an uploaded video, found by its file size; `knock.jpg` for unknown ones. */
export const openPreview = (video?: { size: number }) => openMedia(`${clips.find(clip => fstatSync(openMedia(`${clip}.mp4`)).size === video?.size) ?? 'knock'}.jpg`);

/** Serves a recording from the memory card, or its thumbnail. */
export const createMediaHandler = (kind: 'image' | 'thumbnail' | 'video') => (cam: { normal: MediaItem[]; emergency: MediaItem[] }, c: Context) => {
  const found = [...cam.normal, ...cam.emergency].find(({ id }) => String(id) === c.req.query('id'));
  const file = found?.filename.split('_')[1];
  if (!file || (found.type === 0) === (kind === 'image')) return c.notFound();
  return kind === 'video' ? sendFile(c, openMedia(file), 'video/mp4') : sendFile(c, openMedia(file.replace('.mp4', '.jpg')), 'image/jpeg');
};
