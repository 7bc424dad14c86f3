import { Hono } from 'hono';
import { kilometres } from '../merchants';
import { later, users } from '../world';
import { publish } from './broker';
import { reportPlace, reportSetting } from './cloud';
import { hangUp } from './live';
import { knockClips } from './media';
import { endStreams } from './stream';
import { track, tracks } from './tracks';
import { type Dashcam, dashcams, event, events, type KeptEvent, tolls } from './world';

const STEPS = 10, STEP_MS = 1000;
/** Some two hundred metres to the north-east each second. */
const STEP = 0.0015;
const left = ({ place, setting }: Dashcam) => setting.electric_fence_status === 1
  && kilometres({ lng: place.long, lat: place.lat }, { lng: setting.electric_fence_long, lat: setting.electric_fence_lat }) * 1000 > setting.electric_fence_radius;

/** Ends with a notice when the car leaves its fence on the way. */
const drive = (cam: Dashcam) => new Promise<Notice | void>(tell => {
  const way = [{ ...cam.place }];
  const since = Date.now();
  for (let step = 1; step <= STEPS; step++) later(step * STEP_MS, () => {
    const wasOutside = left(cam);
    cam.place = { long: Number((cam.place.long + STEP).toFixed(6)), lat: Number((cam.place.lat + STEP).toFixed(6)) };
    way.push(cam.place);
    reportPlace(cam);
    if (!wasOutside && left(cam)) tell(raise(cam, 'out_of_range', '您的爱车驶出了电子围栏'));
    if (step < STEPS) return;
    if (cam.setting.stroke_status === 1) tracks.unshift(track(cam.id, way, since, Date.now()));
    tell();
  });
});

function ignitionOff(cam: Dashcam) {
  cam.parked = { ...cam.place };
  void publish(`device/${cam.uuid}/status`, { type: 'acc_off', data: cam.parked });
}

type Notice = ReturnType<typeof raise>;
/** How long a dashcam needs to send its clips. */
const CLIPS_MS = 60_000;
/** The cloud keeps the event, tells the phones that listen, and sends the owner a notice. */
export function raise(cam: Dashcam, type: KeptEvent['event_type'], content: string) {
  const raised = event(cam.id, type, 0, cam.place);
  events.unshift(raised);
  if (type === 'parking_collision') later(CLIPS_MS, () => { raised.resources_list = knockClips(); });
  void publish(`device/${cam.uuid}/event`, { type, data: { eye_device_id: cam.id } });
  return { content, extra: { type, data: { request_id: raised.request_id, eye_device_id: cam.id, eye_device_uuid: cam.uuid } } };
}

function payToll({ id, place }: Dashcam) {
  tolls.unshift({ request_id: `toll-${Date.now()}`, eye_device_id: id, deduction_time: Math.floor(Date.now() / 1000), amount: 12.5, ...place });
}

const byVoice = (field: 'wifi_status' | 'voice_status' | 'stroke_status' | 'electric_fence_status') => (cam: Dashcam) => {
  cam.setting[field] = cam.setting[field] === 1 ? 2 : 1;
  reportSetting(cam);
};

/** What can happen to a dashcam that is bound, by the label of its button in the panel. It may return a notice for the owner's phone. */
export const happenings: Record<string, (cam: Dashcam) => Notice | void | Promise<Notice | void>> = {
  '行驶一段': drive,
  '熄火停车': ignitionOff,
  '停车被撞': cam => raise(cam, 'parking_collision', '您的爱车在停车时受到碰撞'),
  '驶出围栏': cam => raise(cam, 'out_of_range', '您的爱车驶出了电子围栏'),
  'ETC扣费': payToll,
  '直播断线': hangUp,
  '云端直播结束': endStreams,
  '语音开关Wi-Fi': byVoice('wifi_status'),
  '语音开关唤醒': byVoice('voice_status'),
  '语音开关轨迹': byVoice('stroke_status'),
  '语音开关围栏': byVoice('electric_fence_status'),
};

const shown = ({ id, wifi, etc, imei, sim, limit, answers, confirms, bound }: Dashcam) =>
  ({ id, wifi, etc, imei, sim: sim.number, limit, answers, confirms, user: bound?.user, owner: users.find(({ guid }) => guid === bound?.user)?.name });

/** For the panel beside the phone. */
export const dashcamControl = new Hono()
  .get('/', c => c.json({ dashcams: dashcams.map(shown), happenings: Object.keys(happenings) }))
  .post('/set', async c => {
    const { id, answers, confirms } = await c.req.json<Pick<Dashcam, 'id' | 'answers' | 'confirms'>>();
    Object.assign(dashcams.find(one => one.id === id) ?? {}, { answers, confirms });
    return c.json({});
  })
  .post('/happen', async c => {
    const { id, what } = await c.req.json<{ id: string; what: string }>();
    const cam = dashcams.find(one => one.id === id && one.bound);
    return c.json(cam && await happenings[what]?.(cam) || {});
  })
  /** The account of the phone that this client id belongs to has been used to log in elsewhere. */
  .post('/other-login', async c => {
    const { client } = await c.req.json<{ client: string }>();
    await publish(client, { type: 'other_device_login', data: { msg: '您的账号已在其他手机登录，如非本人操作请修改密码' } });
    return c.json({});
  });
