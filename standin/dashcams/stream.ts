import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { Hono } from 'hono';
import type { DashcamCloud } from '@/widget/script/url';
import { type Answers, refuse } from '../answers';
import { later, table } from '../world';
import { publish } from './broker';
import { type Dashcam, events, ownDashcam } from './world';

/** What a dashcam sends to the cloud for somebody who watches. */
interface Stream {
  app_name: string;
  stream_name: string;
  uuid: string;
  eye_device_id: string;
  /** As long as somebody does, the dashcam's SIM card pays for it. */
  watched: boolean;
}
export const streams = table<Stream>(() => []);

const HEAD = 13, TAG_HEAD = 11, TAG_TAIL = 4;
/** An FLV file's head and its tags, each with its time in milliseconds. */
function readClip(name: string) {
  const file = readFileSync(join(import.meta.dirname, 'media', name));
  const tags: { time: number; bytes: Buffer }[] = [];
  for (let at = HEAD, next = HEAD; at < file.length; at = next) {
    next = at + TAG_HEAD + file.readUIntBE(at + 1, 3) + TAG_TAIL;
    tags.push({ time: file.readUIntBE(at + 4, 3), bytes: file.subarray(at, next) });
  }
  return { head: file.subarray(0, HEAD), tags };
}
function at(time: number, tag: Buffer) {
  const timed = Buffer.from(tag);
  timed.writeUIntBE(time & 0xffffff, 4, 3);
  timed[7] = time >>> 24;
  return timed;
}

const CLIP_MS = 10_000, STEP_MS = 200;
/** The clip again and again, as fast as it was filmed, until the stream ends. */
function film(clip: string, goesOn: () => boolean) {
  const { head, tags } = readClip(clip);
  const [setup, ...frames] = tags;
  const since = Date.now();
  let sent = 0;
  return new ReadableStream<Uint8Array>({
    start(line) {
      line.enqueue(head);
      line.enqueue(setup!.bytes);
    },
    async pull(line) {
      for (;;) {
        if (!goesOn()) return line.close();
        const due = () => Math.floor(sent / frames.length) * CLIP_MS + frames[sent % frames.length]!.time;
        const ready: Buffer[] = [];
        // A second ahead, so that the picture doesn't stand still.
        for (; due() < Date.now() - since + 1000; sent++) ready.push(at(due(), frames[sent % frames.length]!.bytes));
        if (ready.length) return line.enqueue(Buffer.concat(ready));
        await new Promise(resolve => { setTimeout(resolve, STEP_MS); });
      }
    },
  });
}

/** Where the live streams come from. */
export const liveStreams = new Hono().get('/:name{.+\\.flv}', c => {
  const find = () => streams.find(({ stream_name, watched }) => watched && `${stream_name}.flv` === c.req.param('name'));
  const stream = find();
  if (!stream) return c.notFound();
  return c.body(film(stream.app_name === 'front' ? 'knock.flv' : 'inside.flv', () => Boolean(find())), 200, { 'Content-Type': 'video/x-flv', 'Cache-Control': 'no-store' });
});

const START_MS = 2500, STARTS_FOR_S = 600;
const report = (type: 'live_start' | 'live_end', { uuid, app_name, stream_name }: Stream) => publish(`device/${uuid}/live`, { type, data: { app_name, stream_name } });
/** The dashcam has no network any more, or its owner drives off. */
export function endStreams(cam: Dashcam) {
  for (const stream of streams.filter(({ uuid }) => uuid === cam.uuid)) {
    streams.splice(streams.indexOf(stream), 1);
    void report('live_end', stream);
  }
}

export const streamAnswers = {
  'POST Device/requestLive': ({ request_id, eye_device_id }, { user }) => {
    const cam = ownDashcam(user, eye_device_id);
    const event = events.find(one => one.request_id === request_id && one.eye_device_id === eye_device_id);
    if (!cam || !event) return refuse('没有找到该消息');
    const now = Math.floor(Date.now() / 1000);
    // The dashcam has gone back to sleep long ago.
    if (now - event.create_time > STARTS_FOR_S) return refuse('直播已结束');
    const stream = { app_name: cam.filming ? 'rear' : 'front', stream_name: `${cam.uuid}-${crypto.randomUUID()}`, uuid: cam.uuid, eye_device_id, watched: false };
    streams.push(stream);
    later(START_MS, () => { if (cam.answers !== 'silent' && streams.includes(stream)) void report('live_start', stream); });
    return { live_info: { app_name: stream.app_name, stream_name: stream.stream_name }, live_end_time: event.create_time + STARTS_FOR_S };
  },
  'PATCH common/liveWatch': ({ status, app_name, stream_name }, { user }) => {
    const stream = streams.find(one => one.app_name === app_name && one.stream_name === stream_name);
    if (!stream || !ownDashcam(user, stream.eye_device_id)) return refuse('直播已结束');
    stream.watched = status === '1';
    // A dashcam sends one stream at a time.
    const over = stream.watched ? streams.filter(one => one !== stream && one.uuid === stream.uuid) : [stream];
    streams.splice(0, streams.length, ...streams.filter(one => !over.includes(one)));
    return { live_info: { live_url: `/cloud/live/${stream.stream_name}.flv` } };
  },
  'PATCH Device/switchCamera': ({ eye_device_id }, { user }) => {
    const cam = ownDashcam(user, eye_device_id);
    if (!cam) return refuse('没有找到这台记录仪');
    if (cam.answers !== 'usual') return refuse('设备没有响应');
    cam.filming = cam.filming ? 0 : 1;
    return {};
  },
} satisfies Partial<Answers<DashcamCloud>>;
