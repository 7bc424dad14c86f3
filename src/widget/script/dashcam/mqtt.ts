import { sendEvent } from '@/engine/events';
import { connectBroker } from '@/engine/modules/mqtt';
import { secrets, store } from '@/engine/store';
import { _getVtlApi } from '../url';
import type { DeviceCloudSetting } from './requests';

/** Values by which a message is known to be for this phone; the newest of each kind counts. */
const expectedValues: Record<string, unknown> = {};
const FIELDS_BY_TYPE = [['sim_hash'], ['bind_token'], ['token']];
const STREAM_FIELDS = ['app_name', 'stream_name'];
/** Values of `type` for the messages that pages wait for. */
export const EXPECTED_MESSAGE_TYPES = { simChange: 0, binding: 1, unbinding: '2', liveVideo: '4' } as const;
/** Message that a page expects: one of `EXPECTED_MESSAGE_TYPES`, and the values by which it is known. */
export interface ExpectedMessage {
  type: number | string;
  [name: string]: unknown;
}
export function setExpectedMessage({ type, ...values }: ExpectedMessage) {
  for (const name of FIELDS_BY_TYPE[Number(type)] ?? STREAM_FIELDS) expectedValues[name] = values[name];
}
const isExpected = (name: string, value: unknown) => value !== undefined && expectedValues[name] === value;

/** Raw message; its fields are checked when read. */
interface Message {
  type?: unknown;
  data?: Record<string, unknown>;
  [field: string]: unknown;
}
const toRecord = (value: unknown) =>
  typeof value === 'object' && value !== null ? (value as Record<string, unknown>) : undefined;
const isText = (value: unknown): value is string => typeof value === 'string';
function getCarPosition({ long, lat }: Record<string, unknown> = {}) {
  const [lon, latitude] = [Number(long), Number(lat)];
  return lon && latitude ? { lon, lat: latitude } : undefined;
}

/** Every phone gets these messages; the expected value shows whose they are. */
function handlePublicMessage({ type, data = {} }: Message) {
  if (type === 'device_bind_success' && isExpected('bind_token', data.request_token)) sendEvent('device_bind_success');
  if (type === 'device_unbind_success' && isExpected('token', data.bind_token)) sendEvent('device_unbind_success');
  if (type === 'sim_card_change_success' && isExpected('sim_hash', data.sim_hash)) sendEvent('sim_change');
}

/** Message handlers, by the last part of the topic. */
const deviceHandlers: Record<string, (uuid: string, message: Message) => void> = {
  location(uuid, message) {
    const position = getCarPosition(message);
    if (position) sendEvent('report_location', { ...message, ...position, type: uuid });
  },
  live(_, { type, data: { app_name, stream_name } = {} }) {
    if (
      !isText(app_name) ||
      !isText(stream_name) ||
      !isExpected('app_name', app_name) ||
      !isExpected('stream_name', stream_name)
    )
      return;
    if (type === 'live_start') sendEvent('live_start', { status: 1, app_name, stream_name, protocol: 'flv' });
    else sendEvent('live_close', { type: 1 });
  },
  setting: (uuid, message) =>
    sendEvent('sync_setting', { ...message, data: message.data as Partial<DeviceCloudSetting> | undefined, uuid }),
  event: (_, { data }) => {
    const id = data?.eye_device_id;
    if (isText(id) || typeof id === 'number') sendEvent('refrsh_list', { eye_device_id: String(id) });
  },
  status(uuid, { type, data }) {
    const position = getCarPosition(data);
    if (type === 'acc_off' && position) sendEvent('vtl-lastpark', { id: '', type: 'acc', ...position, uuid });
  },
};
const TOPICS = ['live', 'setting', 'event', 'status', 'location'];

/** UUIDs of the user's dashcams, from the cloud's last list. */
let dashcamUuids: string[] = [];
export const setDashcamUuids = (uuids: string[]) => {
  dashcamUuids = uuids;
};

/** Turns an MQTT message into an event for pages. Messages for other phones or dashcams are ignored. */
export function handleMqttMessage(topic: string, message: Message, clientId: string) {
  const [device, uuid, kind] = topic.split('/');
  if (topic === 'public') handlePublicMessage(message);
  else if (device === 'device' && dashcamUuids.includes(uuid!)) deviceHandlers[kind!]?.(uuid!, message);
  else if (topic === clientId && message.type === 'other_device_login')
    sendEvent('loginOut', { content: String(message.data?.msg ?? '') });
}

/** The only connection to the MQTT broker, and the dashcams it covers. */
let connection: Awaited<ReturnType<typeof connectBroker>> | undefined;
let connectedUuids = '';
let lastStartId = 0;

/** Whether connected for exactly the user's dashcams: false also if the list has changed since. */
export const isListeningToDashcams = () => Boolean(connection?.isConnected()) && connectedUuids === dashcamUuids.join();

/** Connects with the stored login. Closes the old connection first, as it would reconnect and push out the new one. */
export async function connectMqtt(onRefused: () => void) {
  closeMqtt();
  const clientId = String(store.get('client_id') ?? '');
  if (!clientId || !store.get('domain_name')) return;
  const startId = lastStartId;
  const uuids = dashcamUuids;
  const newConnection = await connectBroker(
    { clientId, username: store.get('userTel') ?? '', password: secrets.get('mqtt-password') ?? '' },
    [clientId, ...uuids.flatMap(uuid => TOPICS.map(kind => `device/${uuid}/${kind}`)), 'public'],
    (topic, message) => handleMqttMessage(topic, { ...message, data: toRecord((message as Message).data) }, clientId),
    onRefused,
  );
  // Closed or replaced while connecting.
  if (startId !== lastStartId) return newConnection.close();
  connection = newConnection;
  connectedUuids = uuids.join();
}

/** Safe without a connection. */
export function closeMqtt() {
  lastStartId++;
  connection?.close();
  connection = undefined;
}

/** Loads the settings of broker and dashcams into `store`. */
export async function refreshMqttSettings() {
  const reply = await _getVtlApi('common/init', {}, { loader: false, isSilent: true });
  if (reply?.code !== 200 || !reply.data) return;
  const { mqtt_config, device_config, limit_speed } = reply.data;
  if (!mqtt_config || !device_config) return;
  store.set('tcp_port', mqtt_config.tcp_port);
  store.set('location_duration', device_config.report_location_duration);
  store.set('domain_name', mqtt_config.domain_name);
  store.set('limit_speed', limit_speed);
}

/** Stores a new login for the MQTT broker, and the broker's address. False if the cloud didn't give both. */
export async function refreshMqttLogin() {
  const reply = await _getVtlApi('user/mqttClient', {}, { loader: false, isSilent: true });
  if (reply?.code !== 200 || !reply.data) return false;
  store.set('client_id', reply.data.client_id);
  secrets.set('mqtt-password', reply.data.password);
  if (store.get('domain_name') === undefined) await refreshMqttSettings();
  return store.get('domain_name') !== undefined;
}
