import { secrets, store } from '@/engine/store';
import { _getVtlApi } from './url';

/** The one connection to the dashcams' broker. It belongs to the app, not to a page; the dashcam opens it. */
let connection: { close: () => void } | undefined;

export function keepConnection(opened: { close: () => void }) {
  closemqtt();
  connection = opened;
}

/** What an answer of the broker must carry to be meant for this phone; the newest of each kind counts. */
const matchValues: Record<string, unknown> = {};
const kinds = [['sim_hash'], ['bind_token'], ['token'], ['request_id'], ['app_name', 'stream_name']];
export function keepMatch({ type, ...values }: { type: number | string; [name: string]: unknown }) {
  for (const name of kinds[Number(type)] ?? kinds.at(-1)!) matchValues[name] = values[name];
}
export const matches = (name: string, value: unknown) => matchValues[name] === value;

/** Harmless when nothing runs. */
export function closemqtt() {
  connection?.close();
  connection = undefined;
}

/** Keeps where the broker is and how the dashcams report. */
export async function openvtl() {
  const reply = await _getVtlApi('', 'common/init', '', 'NO');
  if (reply?.code !== 200 || !reply.data) return;
  const { mqtt_config, device_config, limit_speed } = reply.data;
  store.set('tcp_port', mqtt_config.tcp_port);
  store.set('location_duration', device_config.report_location_duration);
  store.set('domain_name', mqtt_config.domain_name);
  store.set('limit_speed', limit_speed);
}

/** Keeps with what name and password this phone may connect. */
export async function askMqttClient() {
  const reply = await _getVtlApi('', 'user/mqttClient', '', 'NO');
  if (reply?.code !== 200) return;
  store.set('client_id', reply.data.client_id);
  secrets.set('mqtt-password', reply.data.password);
  if (store.get('domain_name') === undefined) await openvtl();
}
