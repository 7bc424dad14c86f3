import type { MqttClient } from 'mqtt';
import { watch } from 'vue';
import { subscribeTo } from '../events';
import { phone } from '../phone';

export interface BrokerLogin {
  clientId: string;
  username: string;
  password: string;
}

/** Pause before reconnecting. */
const RECONNECT_MS = 5000;
/** Keep-alive: proxies close idle connections after 60 s. */
const KEEPALIVE_S = 30;
const EXACTLY_ONCE = 2;
/** After a longer sleep the connection may be dead, which only the next keep-alive would show. */
const MAX_SLEEP_MS = 30_000;

/**
 * Connects to the MQTT broker through our host, subscribes to the topics and reconnects when the connection is lost,
 * until the returned `close` is called. If the broker refuses the login, it stops and calls `onRefused`.
 */
export async function connectBroker(
  login: BrokerLogin,
  topics: string[],
  onMessage: (topic: string, message: object) => void,
  onRefused: () => void,
) {
  const mqtt = await import('mqtt');
  const client: MqttClient = mqtt.connect(`${location.protocol.replace('http', 'ws')}//${location.host}/broker`, {
    ...login,
    keepalive: KEEPALIVE_S,
    reconnectPeriod: RECONNECT_MS,
    resubscribe: false,
  });
  client.on('connect', () => {
    for (const topic of topics)
      client.subscribe(topic, { qos: EXACTLY_ONCE }, error => {
        if (error && client.connected) console.warn(topic, error);
      });
  });
  client.on('message', (topic, payload) => {
    const message = parseMessage(payload.toString());
    if (message) onMessage(topic, message);
  });
  client.on('error', error => {
    // Only a refused login has a numeric code; after other errors the client reconnects by itself.
    if (!('code' in error) || typeof error.code !== 'number') return;
    close();
    onRefused();
  });
  const stopWatching = watch(
    () => phone.online,
    online => {
      if (online) client.reconnect();
      else client.end(true);
    },
    { flush: 'sync' },
  );
  let pausedAt = Infinity;
  const stopListening = [
    subscribeTo('pause', () => {
      pausedAt = Date.now();
    }),
    subscribeTo('resume', () => {
      if (Date.now() - pausedAt > MAX_SLEEP_MS && phone.online) client.end(true).reconnect();
    }),
  ];
  function close() {
    stopWatching();
    for (const stop of stopListening) stop();
    client.end(true);
  }
  return { isConnected: () => client.connected, close };
}

function parseMessage(text: string) {
  try {
    const value = JSON.parse(text) as unknown;
    return typeof value === 'object' && value !== null ? value : undefined;
  } catch {
    return undefined;
  }
}
