import type { Duplex } from 'node:stream';
import { Aedes, type AuthenticateError } from 'aedes';
import { createResettableRows, type User, users } from '../world';
import { getOwnDashcams } from './devices';

/** MQTT logins of phones. Ids are unique, since a broker keeps only the newest connection of each. */
const clients = createResettableRows<{ id: string; password: string; user: string }>(() => []);
/** Registers a phone. It logs in with this id and password, and with its user's phone number as username. */
export function createMqttLogin({ guid }: User) {
  const client = { id: `phone-${crypto.randomUUID()}`, password: crypto.randomUUID(), user: guid };
  clients.push(client);
  return client;
}
const findUserByClient = (clientId: string) =>
  users.find(({ guid }) => guid === clients.find(({ id }) => id === clientId)?.user);

/** A phone may read its own topic, `public` and those of its user's dashcams. */
const canSubscribe = (clientId: string, topic: string) =>
  topic === clientId ||
  topic === 'public' ||
  getOwnDashcams(findUserByClient(clientId)).some(
    ({ uuid }) => topic.startsWith(`device/${uuid}/`) && !/[+#]/.test(topic),
  );

const BAD_LOGIN_CODE = 4;
const createLoginError = () =>
  Object.assign(new Error('Unknown client'), { returnCode: BAD_LOGIN_CODE }) as AuthenticateError;

let broker: Promise<Aedes> | undefined;
const startBroker = () =>
  Aedes.createBroker({
    authenticate({ id }, username, password, done) {
      const isKnown =
        clients.some(client => client.id === id && client.password === String(password)) &&
        findUserByClient(id)?.tel === username;
      done(isKnown ? null : createLoginError(), isKnown);
    },
    authorizeSubscribe: ({ id }, subscription, done) =>
      done(null, canSubscribe(id, subscription.topic) ? subscription : null),
    authorizePublish: (_client, _packet, done) => done(new Error('Phones only listen')),
  });

const streams = new Set<Duplex>();
/** Serves a phone that has connected to the dashcam cloud's MQTT broker, and starts the broker if needed. */
export async function serveMqttClient(stream: Duplex) {
  streams.add(stream);
  stream.on('close', () => streams.delete(stream));
  broker ??= startBroker();
  (await broker).handle(stream);
}
/** Nothing reaches the phones that are connected now, and nobody tells them, as after a sleep. */
export const breakConnectionsSilently = () => {
  for (const stream of streams) stream.write = () => true;
};

/** Closes the broker, whose timers would keep the process running. */
export async function closeBroker() {
  (await broker)?.close();
  broker = undefined;
}

export async function publish(topic: string, message: object) {
  (await broker)?.publish(
    { cmd: 'publish', topic, payload: JSON.stringify(message), qos: 2, dup: false, retain: false },
    () => {},
  );
}
