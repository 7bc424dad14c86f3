import type { Duplex } from 'node:stream';
import { Aedes, type AuthenticateError } from 'aedes';
import { createTable, type User, users } from '../world';
import { ownDashcams } from './devices';

/** MQTT logins of phones. Ids are unique, since a broker keeps only the newest connection of each. */
const clients = createTable<{ id: string; password: string; user: string }>(() => []);
export function createMqttLogin({ guid }: User) {
  const client = { id: `phone-${crypto.randomUUID()}`, password: crypto.randomUUID(), user: guid };
  clients.push(client);
  return client;
}
const userOf = (client: string) => users.find(({ guid }) => guid === clients.find(({ id }) => id === client)?.user);

/** A phone may read its own topic, `public` and those of its user's dashcams. */
const mayRead = (client: string, topic: string) =>
  topic === client || topic === 'public' || ownDashcams(userOf(client)).some(({ uuid }) => topic.startsWith(`device/${uuid}/`) && !/[+#]/.test(topic));

const BAD_LOGIN_CODE = 4;
const createLoginError = () => Object.assign(new Error('Unknown client'), { returnCode: BAD_LOGIN_CODE }) as AuthenticateError;

let broker: Promise<Aedes> | undefined;
const startBroker = () => Aedes.createBroker({
  authenticate({ id }, username, password, done) {
    const isKnown = clients.some(client => client.id === id && client.password === String(password)) && userOf(id)?.tel === username;
    done(isKnown ? null : createLoginError(), isKnown);
  },
  authorizeSubscribe: ({ id }, subscription, done) => done(null, mayRead(id, subscription.topic) ? subscription : null),
  authorizePublish: (_client, _packet, done) => done(new Error('Phones only listen')),
});

/** Connects a phone to the dashcam cloud's MQTT broker. */
export async function connectToBroker(stream: Duplex) {
  broker ??= startBroker();
  (await broker).handle(stream);
}

/** Closes the broker, whose timers would keep the process running. */
export async function closeBroker() {
  (await broker)?.close();
  broker = undefined;
}

export async function publish(topic: string, message: object) {
  (await broker)?.publish({ cmd: 'publish', topic, payload: JSON.stringify(message), qos: 2, dup: false, retain: false }, () => {});
}
