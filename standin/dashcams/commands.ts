import type { Act, DeviceActReply, DeviceActRequest, DeviceCommands, DeviceRefusal, MediaItem } from '@/widget/script/dashcam/device';
import { giveCoupon } from '../coupons';
import { later } from '../world';
import { unbind } from './binding';
import { publish } from './broker';
import { FRAME } from './live';
import { newPhoto } from './media';
import { bindRequests, type Dashcam, DAY_MS, firstRecorder, type Recorder, simHash } from './world';

/** The first year is in the price. */
const FREE_DAYS = 365;

const gifts = [
  { coupon_name: '定制全合成机油券', free: '1桶', ev_type: 'NEWJIYOU', desc: '4L机油，含机油滤芯和工时费' },
  { coupon_name: '认购券', free: '100股', ev_type: 'GUFEN_RENGOU', desc: '公司上市时可认购' },
] as const;

/** How long the cloud takes to hear of it. */
const REPORT_MS = 800;

/** The dashcam tells the cloud what has become of it, and the cloud tells the phones, as far as `confirms` lets it. */
function report(cam: Dashcam, keep: () => void, type: string, data: object) {
  later(REPORT_MS, () => {
    if (cam.confirms === 'never') return;
    keep();
    if (cam.confirms === 'at once') void publish('public', { type, data });
  });
}

const set = (cam: Dashcam, changed: Partial<Recorder>) => {
  Object.assign(cam.recorder, changed);
  return {};
};
const lists = (cam: Dashcam) => [cam.normal, cam.emergency];
function remove(cam: Dashcam, ids: string[], type: MediaItem['type']): object | DeviceRefusal {
  let removed = 0;
  for (const list of lists(cam)) {
    const left = list.filter(item => item.type !== type || !ids.includes(String(item.id)));
    removed += list.splice(0, list.length, ...left).length - left.length;
  }
  return removed ? {} : refuse('文件不存在');
}
const refuse = (error_msg: string): DeviceRefusal => ({ error_code: 400, error_msg });

type Answers = { [Name in Act]: (cam: Dashcam, sent: DeviceActRequest<Name>) => ReturnType<DeviceCommands[Name]> | DeviceRefusal };

/** What a dashcam does at each command. */
const answers: Answers = {
  info: ({ imei, sim, recorder }) => ({ imei, imsi: sim.imsi, ...recorder }),
  code: () => ({}),
  bind(cam, { token, account, car_id }) {
    if (cam.bound) return refuse('设备已被绑定');
    const { user } = bindRequests.find(request => request.token === token)!;
    report(cam, () => {
      cam.bound = { user, car: car_id, token: crypto.randomUUID(), since: Date.now() };
      cam.paidUntil ||= Date.now() + FREE_DAYS * DAY_MS;
      cam.sim.number = account;
      if (cam.etc !== 1 || cam.gifted.includes(user)) return;
      for (const gift of gifts) giveCoupon({ guid: user }, gift);
      cam.gifted.push(user);
    }, 'device_bind_success', { request_token: token });
    return {};
  },
  unbind(cam, { token }) {
    report(cam, () => unbind(cam), 'device_unbind_success', { bind_token: token });
    return {};
  },
  csim(cam, { account }) {
    report(cam, () => { cam.sim.number = account; }, 'sim_card_change_success', { sim_hash: simHash(account) });
    return {};
  },
  glmedia: (cam, { type }) => ({ media: lists(cam)[type] ?? [] }),
  dlmedia: (cam, { id, type }) => remove(cam, [String(id)], type),
  bdlmedia: (cam, { idlist, type }) => remove(cam, idlist.map(String), type),
  photo(cam, { camera_id }) {
    cam.normal.push(newPhoto(camera_id));
    return {};
  },
  camera(cam, { camera_id }) {
    cam.filming = camera_id;
    return { ...FRAME, port: 6000 };
  },
  limit(cam, { speed }) {
    cam.limit = Number(speed);
    return {};
  },
  keep: () => ({}),
  opwifi: () => ({}),
  opbroadcast: (cam, { op }) => set(cam, { broadcast: op }),
  opaudio: (cam, { op }) => set(cam, { audio: op }),
  opmonitor: (cam, { op }) => set(cam, { monitor: op }),
  opdogs: (cam, { op }) => set(cam, { dogs: op }),
  opcamera: (cam, { op }) => set(cam, { fcamera: op }),
  opadas: (cam, { op, lane, car, stopgo }) => set(cam, { adas: op, lane: Number(lane), car: Number(car), stopgo: Number(stopgo) }),
  opvolume: (cam, { volume }) => set(cam, { volume }),
  opfm: (cam, { op, frequency, pon }) => set(cam, { fm: op, frequency: Number(frequency), pon }),
  collision: (cam, { thst, thspg, thsps }) => set(cam, { thst, thspg, thsps }),
  format(cam) {
    for (const list of lists(cam)) list.splice(0);
    return {};
  },
  reset: cam => set(cam, firstRecorder()),
  autoupgrade: (cam, { op }) => set(cam, { autoupgrade: op }),
};

/** While it is being bound, a dashcam takes the token of the request; afterwards only the one that it was bound with. */
function knows(cam: Dashcam, { act, token }: { act: Act; token?: string }) {
  if (act === 'info') return true;
  if (act === 'code' || act === 'bind') return bindRequests.some(request => request.token === token && request.expires * 1000 > Date.now());
  return cam.bound?.token === token;
}

export function obey<Name extends Act>(cam: Dashcam, command: DeviceActRequest<Name>): DeviceActReply<Name> {
  if (!(command.act in answers)) return { error_code: 1, error_msg: '未知命令' };
  if (!knows(cam, command)) return { error_code: -1, error_msg: '无效token' };
  if (cam.answers === 'refuses' && command.act !== 'info') return refuse('设备忙，请稍后再试');
  return { error_code: 0, ...answers[command.act as Name](cam, command) };
}
