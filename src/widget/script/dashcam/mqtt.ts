import { sendEvent } from '@/engine/events';
import { connectBroker } from '@/engine/modules/mqtt';
import { secrets, store } from '@/engine/store';
import { _getVtlApi } from '../url';
import type { DeviceCloudSetting } from './requests';

/** What an answer of the cloud must carry to be meant for this phone; the newest of each kind counts. */
const matchValues: Record<string, unknown> = {};
const kinds = [['sim_hash'], ['bind_token'], ['token']];
const STREAM = ['app_name', 'stream_name'];
/** What a page waits for: 0 a new SIM card, 1 a binding, 2 an unbinding, anything else a live picture. */
export interface MqttMatchValue { type: number | string; [name: string]: unknown }
export function keepMatch({ type, ...values }: MqttMatchValue) {
  for (const name of kinds[Number(type)] ?? STREAM) matchValues[name] = values[name];
}
const isAwaited = (name: string, value: unknown) => value !== undefined && matchValues[name] === value;

/** What came over the line is checked where it is read. */
interface Message { type?: unknown; data?: Record<string, unknown>; [field: string]: unknown }
const recordOf = (value: unknown) => typeof value === 'object' && value !== null ? value as Record<string, unknown> : undefined;
const isText = (value: unknown): value is string => typeof value === 'string';
function placeIn({ long, lat }: Record<string, unknown> = {}) {
  const [lon, north] = [Number(long), Number(lat)];
  return lon && north ? { lon, lat: north } : undefined;
}

/** What is for all comes to every phone; the awaited value tells whose it is. */
function hearPublic({ type, data = {} }: Message) {
  if (type === 'device_bind_success' && isAwaited('bind_token', data.request_token)) sendEvent('device_bind_success');
  if (type === 'device_unbind_success' && isAwaited('token', data.bind_token)) sendEvent('device_unbind_success');
  if (type === 'sim_card_change_success' && isAwaited('sim_hash', data.sim_hash)) sendEvent('sim_change');
}

/** What a dashcam says, by the last part of its topic. */
const fromDevice: Record<string, (uuid: string, message: Message) => void> = {
  location(uuid, message) {
    const place = placeIn(message);
    if (place) sendEvent('report_location', { ...message, ...place, type: uuid });
  },
  live(_, { type, data: { app_name, stream_name } = {} }) {
    if (!isText(app_name) || !isText(stream_name) || !isAwaited('app_name', app_name) || !isAwaited('stream_name', stream_name)) return;
    if (type === 'live_start') sendEvent('live_start', { status: 1, app_name, stream_name, protocol: 'flv' });
    else sendEvent('live_close', { type: 1 });
  },
  setting: (uuid, message) => sendEvent('sync_setting', { ...message, data: message.data as Partial<DeviceCloudSetting> | undefined, uuid }),
  event: (_, { data }) => { if (isText(data?.eye_device_id)) sendEvent('refrsh_list', { eye_device_id: data.eye_device_id }); },
  status(uuid, { type, data }) {
    const place = placeIn(data);
    if (type === 'acc_off' && place) sendEvent('vtl-lastpark', { id: '', type: 'acc', ...place, uuid });
  },
};
const TOPICS = ['live', 'setting', 'event', 'status', 'location'];

/** The user's dashcams by their uuids, as the cloud has told last. */
let listed: string[] = [];
export const listDashcams = (uuids: string[]) => { listed = uuids; };

/** Turns a message of the broker into the event that pages wait for. What is not for this phone and the listed dashcams is dropped. */
export function mqttmessage(topic: string, message: Message, clientId: string) {
  const [device, uuid, kind] = topic.split('/');
  if (topic === 'public') hearPublic(message);
  else if (device === 'device' && listed.includes(uuid!)) fromDevice[kind!]?.(uuid!, message);
  else if (topic === clientId && message.type === 'other_device_login') sendEvent('loginOut', { content: String(message.data?.msg ?? '') });
}

/** The one connection to the dashcams' broker, and whom it listens to. */
let connection: Awaited<ReturnType<typeof connectBroker>> | undefined;
let heard = '';
let started = 0;

/** Whether the listed dashcams, and no others, are being listened to. */
export const isListening = () => Boolean(connection?.isUp()) && heard === listed.join();

/** Connects with what the cloud has told. An earlier connection ends first: one that takes its name would be thrown out by it. */
export async function mqttInit(onRefused: () => void) {
  closemqtt();
  const clientId = store.get('client_id');
  if (!clientId || !store.get('domain_name')) return;
  const start = started;
  const uuids = listed;
  const opened = await connectBroker(
    { clientId, username: store.get('userTel') ?? '', password: secrets.get('mqtt-password') ?? '' },
    [clientId, ...uuids.flatMap(uuid => TOPICS.map(kind => `device/${uuid}/${kind}`)), 'public'],
    (topic, message) => mqttmessage(topic, { ...message, data: recordOf((message as Message).data) }, clientId),
    onRefused,
  );
  // Meanwhile it was ended, or another one begun.
  if (start !== started) return opened.close();
  connection = opened;
  heard = uuids.join();
}

/** Harmless when nothing runs. */
export function closemqtt() {
  started++;
  connection?.close();
  connection = undefined;
}

/** Keeps where the broker is and how the dashcams report. */
export async function openvtl() {
  const reply = await _getVtlApi('', 'common/init', '', 'NO', { unseen: true });
  if (reply?.code !== 200 || !reply.data) return;
  const { mqtt_config, device_config, limit_speed } = reply.data;
  if (!mqtt_config || !device_config) return;
  store.set('tcp_port', mqtt_config.tcp_port);
  store.set('location_duration', device_config.report_location_duration);
  store.set('domain_name', mqtt_config.domain_name);
  store.set('limit_speed', limit_speed);
}

/** Keeps with what name and password this phone may connect. False when the cloud gives none. */
export async function askMqttClient() {
  const reply = await _getVtlApi('', 'user/mqttClient', '', 'NO', { unseen: true });
  if (reply?.code !== 200 || !reply.data) return false;
  store.set('client_id', reply.data.client_id);
  secrets.set('mqtt-password', reply.data.password);
  if (store.get('domain_name') === undefined) await openvtl();
  return true;
}
