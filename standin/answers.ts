import { type Context, Hono } from 'hono';
import type { Answer, Bare, Refusal, Sent } from '@/widget/script/url';
import { SEND_AS } from '../src/engine/host-headers';
import { type User, users } from './world';

/** What went over the wire: every value arrives as text. */
type Received<Fields> = { [Field in keyof Fields]: string };

/** Who asks, by the token. Whatever the fields say of a user does not count. */
export interface Caller { user?: User }

type Given<Call> = Answer<Call> extends Bare<infer Whole> ? Whole : Answer<Call> & { status?: 200; msg?: string } | Extract<Answer<Call>, null> | Refusal;

/** An answer for each path of a service. */
export type Answers<Service> = {
  [Path in keyof Service]: (sent: Received<Sent<Service[Path]>>, caller: Caller) => Given<Service[Path]> | Promise<Given<Service[Path]>>;
};

/** The reason goes to the user. 202 ends a paged list. */
export class Refused implements Refusal { constructor(readonly msg: string, readonly status: Refusal['status'] = 201) {} }
export const refuse = (msg: string, status?: Refusal['status']) => new Refused(msg, status);

type AnyAnswer = (sent: object, caller: Caller) => object | null | Promise<object | null>;

async function received(c: Context) {
  const json = c.req.header('content-type')?.includes('json');
  const body = json ? await c.req.json().catch(() => ({})) as object : await c.req.parseBody();
  const fields = Object.entries({ ...c.req.query(), ...body });
  return Object.fromEntries(fields.map(([name, value]) => [name, typeof value === 'object' ? JSON.stringify(value) : String(value)]));
}

/** Some addresses carry their fields as folders: .../lng/104.1/lat/30.6 */
function withFolders(known: Map<string, AnyAnswer>, path: string) {
  const base = [...known.keys()].find(one => path.startsWith(`${one}/`));
  if (!base) return {};
  const folders = path.slice(base.length + 1).split('/');
  return { answer: known.get(base), fields: Object.fromEntries(folders.flatMap((name, i) => i % 2 ? [] : [[name, folders[i + 1] ?? '']])) };
}

/** Serves the answers under `base`. Paths are matched exactly, letter case and blanks included. */
export function serveAnswers(base: string, answers: object, { tokenHeader, byMethod = false, wrap }: {
  tokenHeader: string;
  /** A path may mean something else with another method than GET, which then stands before it. */
  byMethod?: boolean;
  wrap: (answer: object | null, c: Context) => Response;
}) {
  const known = new Map(Object.entries(answers as Record<string, AnyAnswer>));
  return new Hono().all('*', async c => {
    const path = decodeURIComponent(new URL(c.req.url).pathname);
    const method = byMethod ? c.req.header(SEND_AS) ?? c.req.method : 'GET';
    const asked = path.startsWith(base) ? (method === 'GET' ? '' : `${method} `) + path.slice(base.length) : '';
    const exact = known.get(asked);
    const { answer, fields } = exact ? { answer: exact } : withFolders(known, asked);
    if (!answer) return c.json({ status: 404, code: 404, msg: `没有这个接口：${path}` }, 404);
    const token = c.req.header(tokenHeader);
    const user = token ? users.find(one => one.token === token) : undefined;
    return wrap(await answer({ ...await received(c), ...fields }, { user }), c);
  });
}
