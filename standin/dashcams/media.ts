import { fstatSync, openSync } from 'node:fs';
import { join } from 'node:path';
import type { Context } from 'hono';
import type { CameraId, MediaItem } from '@/widget/script/dashcam/device';
import { answerFile } from '../ranges';
import type { Dashcam } from './world';

type Clip = 'day' | 'evening' | 'brake' | 'inside' | 'knock';
type Photo = 'photo-front' | 'photo-night' | 'photo-rear';

/** The name says which file of the folder `media` shows what was filmed. */
const item = (type: MediaItem['type'], create_time: number, shows: Clip | Photo): MediaItem =>
  ({ id: String(create_time), type, create_time, filename: `${create_time}_${shows}.${type ? 'jpg' : 'mp4'}` });
export const newPhoto = (camera: CameraId) => item(1, Date.now(), camera ? 'photo-rear' : 'photo-front');

/** So many days ago, at this minute of the day. */
const at = (daysAgo: number, minute: number) => new Date(new Date().setHours(0, minute, 0, 0) - daysAgo * 86_400_000).getTime();
/** Short ids, so that examples can name them: from 1 on among the normal recordings, from 101 on among the emergency ones. */
const numbered = (items: MediaItem[], before = 0) => items.map((one, i) => ({ ...one, id: String(before + i + 1) }));
const times = <Value>(count: number, make: (index: number) => Value) => Array.from({ length: count }, (_, i) => make(i));

/** Two days with a way to work and back, and some photos. The oldest first, as a dashcam lists them. */
export const normalMedia = () => numbered([2, 1].flatMap(day => [
  ...times(6, i => item(0, at(day, 8 * 60 + 5 + i), i % 3 === 2 ? 'inside' : 'day')),
  item(1, at(day, 8 * 60 + 20), day === 1 ? 'photo-rear' : 'photo-front'),
  ...times(day === 1 ? 7 : 6, i => item(0, at(day, 17 * 60 + 50 + i), i % 3 === 2 ? 'inside' : 'evening')),
  item(1, at(day, 18 * 60 + 10), 'photo-night'),
]));
/** Each time both cameras. */
export const emergencyMedia = () => numbered([
  ...times(24, i => item(0, at(6 - Math.floor(i / 4), 8 * 60 + 11 + i % 4 * 240), i % 2 ? 'inside' : 'brake')),
  item(1, at(1, 21 * 60), 'photo-front'),
], 100);

const opened = new Map<string, number>();
function open(name: string) {
  const file = opened.get(name) ?? openSync(join(import.meta.dirname, 'media', name), 'r');
  opened.set(name, file);
  return file;
}

/** What dashcams have sent to the cloud. The picture host serves it under `dashcam/`. */
const sent = ['photo-front.jpg', 'photo-rear.jpg', 'knock.mp4', 'inside.mp4'];
export const sentFile = (name: string) => sent.includes(name) ? { type: name.endsWith('.jpg') ? 'image/jpeg' : 'video/mp4', file: open(name) } : undefined;
const signed = (file: string) => `/picture/dashcam/${file}?signed=${Date.now()}`;
/** What both cameras saw when the car was parked. */
export const parkingPhotos = () => ['photo-front.jpg', 'photo-rear.jpg'].map(file => ({ access_signed_url: signed(file) }));
/** What both cameras saw of a knock, as far as it has arrived. */
export const knockClips = ({ outside = true, inside = true } = {}) => [['knock.mp4', outside], ['inside.mp4', inside]].map(([file, isThere]) =>
  ({ is_upload: isThere ? 1 : 2, access_signed_url: isThere ? signed(String(file)) : '' }));

const clips: Clip[] = ['day', 'evening', 'brake', 'inside', 'knock'];
/** A picture out of a video that somebody has uploaded. Of one that isn't ours nobody knows what it shows. */
export const stillOf = (video?: { size: number }) => open(`${clips.find(clip => fstatSync(open(`${clip}.mp4`)).size === video?.size) ?? 'knock'}.jpg`);

/** A recording as it stands on the card, or its small picture. */
export const serveMedia = (kind: 'image' | 'thumbnail' | 'video') => (cam: Dashcam, c: Context) => {
  const found = [...cam.normal, ...cam.emergency].find(({ id }) => String(id) === c.req.query('id'));
  const file = found?.filename.split('_')[1];
  if (!file || (found.type === 0) === (kind === 'image')) return c.notFound();
  return kind === 'video' ? answerFile(c, open(file), 'video/mp4') : answerFile(c, open(file.replace('.mp4', '.jpg')), 'image/jpeg');
};
