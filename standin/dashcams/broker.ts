import type { Duplex } from 'node:stream';
import { Aedes, type AuthenticateError } from 'aedes';
import { ownDashcams } from './world';
import { table, type User, users } from '../world';

/** The phones that may connect. Each has an id of its own: a broker keeps only the newest connection of an id. */
const clients = table<{ id: string; password: string; user: string }>(() => []);
export function newClient({ guid }: User) {
  const client = { id: `phone-${crypto.randomUUID()}`, password: crypto.randomUUID(), user: guid };
  clients.push(client);
  return client;
}
const userOf = (client: string) => users.find(({ guid }) => guid === clients.find(({ id }) => id === client)?.user);

/** A phone hears what is for itself, for its user's dashcams and for all. */
const mayRead = (client: string, topic: string) =>
  topic === client || topic === 'public' || ownDashcams(userOf(client)).some(({ uuid }) => topic.startsWith(`device/${uuid}/`) && !/[+#]/.test(topic));

const BAD_LOGIN = 4;
const refusal = () => Object.assign(new Error('Unknown client'), { returnCode: BAD_LOGIN }) as AuthenticateError;

let broker: Promise<Aedes> | undefined;
const start = () => Aedes.createBroker({
  authenticate({ id }, username, password, done) {
    const known = clients.some(client => client.id === id && client.password === String(password)) && userOf(id)?.tel === username;
    done(known ? null : refusal(), known);
  },
  authorizeSubscribe: ({ id }, subscription, done) => done(null, mayRead(id, subscription.topic) ? subscription : null),
  authorizePublish: (_client, _packet, done) => done(new Error('Phones only listen')),
});

/** A phone's line to the broker of the dashcam cloud. */
export async function joinBroker(line: Duplex) {
  broker ??= start();
  (await broker).handle(line);
}

/** Ends the broker's own timers, which would keep a process running. */
export async function closeBroker() {
  (await broker)?.close();
  broker = undefined;
}

/** Sends a message to all who listen to the topic. */
export async function publish(topic: string, message: object) {
  (await broker)?.publish({ cmd: 'publish', topic, payload: JSON.stringify(message), qos: 2, dup: false, retain: false }, () => {});
}
