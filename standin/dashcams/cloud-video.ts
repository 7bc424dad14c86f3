import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { Hono } from 'hono';
import type { DashcamCloud } from '@/widget/script/url';
import { type Handlers, refuse } from '../handlers';
import { runLater, createResettableRows } from '../world';
import { publish } from './broker';
import { type Dashcam, events, findOwnDashcam } from './devices';

/** A live stream from a dashcam to the cloud. */
interface Stream {
  app_name: string;
  stream_name: string;
  uuid: string;
  eye_device_id: string;
  /** A phone is watching, which uses the dashcam's SIM card data. */
  isWatched: boolean;
}
export const streams = createResettableRows<Stream>(() => []);

const HEADER_BYTES = 13;
const TAG_HEADER_BYTES = 11;
const TAG_TRAILER_BYTES = 4;
/** Reads an FLV file's header and its tags, with times in milliseconds. */
function readFlv(name: string) {
  const file = readFileSync(join(import.meta.dirname, 'media', name));
  const tags: { time: number; bytes: Buffer }[] = [];
  for (let offset = HEADER_BYTES, next = HEADER_BYTES; offset < file.length; offset = next) {
    next = offset + TAG_HEADER_BYTES + file.readUIntBE(offset + 1, 3) + TAG_TRAILER_BYTES;
    tags.push({ time: file.readUIntBE(offset + 4, 3), bytes: file.subarray(offset, next) });
  }
  return { head: file.subarray(0, HEADER_BYTES), tags };
}
function copyWithTime(time: number, tag: Buffer) {
  const timed = Buffer.from(tag);
  timed.writeUIntBE(time & 0xffffff, 4, 3);
  timed[7] = time >>> 24;
  return timed;
}

const CLIP_MS = 10_000;
const STEP_MS = 200;
/** Streams the clip in real time, again and again, until `shouldContinue` returns false. */
function createVideoStream(clip: string, shouldContinue: () => boolean) {
  const { head, tags } = readFlv(clip);
  const [setup, ...frames] = tags;
  const since = Date.now();
  let sent = 0;
  return new ReadableStream<Uint8Array>({
    start(controller) {
      controller.enqueue(head);
      controller.enqueue(setup!.bytes);
    },
    async pull(controller) {
      for (;;) {
        if (!shouldContinue()) return controller.close();
        const nextFrameTime = () => Math.floor(sent / frames.length) * CLIP_MS + frames[sent % frames.length]!.time;
        const dueFrames: Buffer[] = [];
        // Sends a second ahead, so that the picture doesn't freeze.
        for (; nextFrameTime() < Date.now() - since + 1000; sent++)
          dueFrames.push(copyWithTime(nextFrameTime(), frames[sent % frames.length]!.bytes));
        if (dueFrames.length) return controller.enqueue(Buffer.concat(dueFrames));
        await new Promise(resolve => {
          setTimeout(resolve, STEP_MS);
        });
      }
    },
  });
}

/** Serves the live streams as FLV. */
export const liveStreamServer = new Hono().get('/:name{.+\\.flv}', c => {
  const find = () =>
    streams.find(({ stream_name, isWatched }) => isWatched && `${stream_name}.flv` === c.req.param('name'));
  const stream = find();
  if (!stream) return c.notFound();
  return c.body(
    createVideoStream(stream.app_name === 'front' ? 'knock.flv' : 'inside.flv', () => Boolean(find())),
    200,
    { 'Content-Type': 'video/x-flv', 'Cache-Control': 'no-store' },
  );
});

const START_MS = 2500;
const AWAKE_S = 600;
const publishStreamEvent = (type: 'live_start' | 'live_end', { uuid, app_name, stream_name }: Stream) =>
  publish(`device/${uuid}/live`, { type, data: { app_name, stream_name } });
/** Ends the dashcam's live streams to the cloud, as when it loses its network. */
export function endCloudStreams(cam: Dashcam) {
  for (const stream of streams.filter(({ uuid }) => uuid === cam.uuid)) {
    streams.splice(streams.indexOf(stream), 1);
    void publishStreamEvent('live_end', stream);
  }
}

export const streamHandlers = {
  'POST Device/requestLive': ({ request_id, eye_device_id }, { user }) => {
    const cam = findOwnDashcam(user, eye_device_id);
    const event = events.find(one => one.request_id === request_id && one.eye_device_id === eye_device_id);
    if (!cam || !event) return refuse('没有找到该消息');
    const now = Math.floor(Date.now() / 1000);
    // The dashcam is asleep again.
    if (now - event.create_time > AWAKE_S) return refuse('直播已结束');
    const stream = {
      app_name: cam.liveCamera ? 'rear' : 'front',
      stream_name: `${cam.uuid}-${crypto.randomUUID()}`,
      uuid: cam.uuid,
      eye_device_id,
      isWatched: false,
    };
    streams.push(stream);
    runLater(START_MS, () => {
      if (cam.answers !== 'silent' && streams.includes(stream)) void publishStreamEvent('live_start', stream);
    });
    return {
      live_info: { app_name: stream.app_name, stream_name: stream.stream_name },
      live_end_time: event.create_time + AWAKE_S,
    };
  },
  'PATCH common/liveWatch': ({ status, app_name, stream_name }, { user }) => {
    const stream = streams.find(one => one.app_name === app_name && one.stream_name === stream_name);
    if (!stream || !findOwnDashcam(user, stream.eye_device_id)) return refuse('直播已结束');
    stream.isWatched = status === '1';
    // A dashcam sends one stream at a time.
    const endedStreams = stream.isWatched
      ? streams.filter(one => one !== stream && one.uuid === stream.uuid)
      : [stream];
    streams.splice(0, streams.length, ...streams.filter(one => !endedStreams.includes(one)));
    return { live_info: { live_url: `/cloud/live/${stream.stream_name}.flv` } };
  },
  'PATCH Device/switchCamera': ({ eye_device_id }, { user }) => {
    const cam = findOwnDashcam(user, eye_device_id);
    if (!cam) return refuse('没有找到这台记录仪');
    if (cam.answers !== 'usual') return refuse('设备没有响应');
    cam.liveCamera = cam.liveCamera ? 0 : 1;
    return {};
  },
} satisfies Partial<Handlers<DashcamCloud>>;
