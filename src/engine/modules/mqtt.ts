import type { MqttClient } from 'mqtt';
import { watch } from 'vue';
import { phone } from '../phone';

export interface BrokerLogin { clientId: string; username: string; password: string }

/** How long a lost connection waits before it tries again. */
const AGAIN_MS = 5000;
/** Proxies end a line on which nothing is said for a minute. */
const ALIVE_S = 30;
const EXACTLY_ONCE = 2;

/**
 * Connects to the broker behind this app's own host, and connects again whenever the line is lost.
 * Each time it comes up the topics are subscribed in their order. A payload is a JSON object; anything else is dropped.
 * A login that the broker refuses would be refused again, so the connection ends then, and `onRefused` hears of it.
 */
export async function connectBroker(login: BrokerLogin, topics: string[], onMessage: (topic: string, message: object) => void, onRefused: () => void) {
  const mqtt = await import('mqtt');
  const client: MqttClient = mqtt.connect(`${location.protocol.replace('http', 'ws')}//${location.host}/broker`, {
    ...login, keepalive: ALIVE_S, reconnectPeriod: AGAIN_MS, resubscribe: false,
  });
  client.on('connect', () => {
    for (const topic of topics) client.subscribe(topic, { qos: EXACTLY_ONCE }, error => { if (error && client.connected) console.warn(topic, error); });
  });
  client.on('message', (topic, payload) => {
    const message = parse(payload.toString());
    if (message) onMessage(topic, message);
  });
  client.on('error', error => {
    // After anything but a refusal it tries again by itself, and its pages have their own ways to find out.
    if (!('code' in error) || typeof error.code !== 'number') return;
    close();
    onRefused();
  });
  const stopWatching = watch(() => phone.online, online => { if (online) client.reconnect(); else client.end(true); }, { flush: 'sync' });
  function close() {
    stopWatching();
    client.end(true);
  }
  return { isUp: () => client.connected, close };
}

function parse(text: string) {
  try {
    const value = JSON.parse(text) as unknown;
    return typeof value === 'object' && value !== null ? value : undefined;
  } catch { return undefined; }
}
