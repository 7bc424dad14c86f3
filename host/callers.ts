import type { HttpBindings } from '@hono/node-server';
import type { Context, MiddlewareHandler } from 'hono';
import { report } from './log';
import { setting } from './settings';

/** This machine and the network around it, where a company's own proxies stand. */
const isNear = (address: string) => /^(::1$|f[cd]|127\.|10\.|192\.168\.|172\.(1[6-9]|2\d|3[01])\.|100\.(6[4-9]|[7-9]\d|1[01]\d|12[0-7])\.)/i.test(address);

/** Whose request this is. Each proxy in front adds to `X-Forwarded-For` where it has it from; whatever stands before that, the caller may have invented. */
export function callerOf(c: Context) {
  const { incoming } = (c.env ?? {}) as Partial<HttpBindings>;
  const line = [...c.req.header('x-forwarded-for')?.split(',') ?? [], incoming?.socket.remoteAddress ?? '']
    // A host that listens for both kinds of addresses writes 1.2.3.4 in the newer one.
    .map(address => address.trim().replace(/^::ffff:(?=[\d.]+$)/i, '')).filter(Boolean);
  const proxies = setting('PROXIES');
  return (proxies ? line.at(-1 - Number(proxies)) : line.findLast(address => !isNear(address))) ?? line[0] ?? '';
}

/** One line of IPv6 has more addresses than can be counted, which share their first four groups. */
function networkOf(address: string) {
  if (!address.includes(':')) return address;
  const [head, tail = []] = address.split('::').map(groups => groups.split(':'));
  return [...head!, ...Array<string>(Math.max(0, 8 - head!.length - tail.length)).fill('0'), ...tail].slice(0, 4).join(':');
}

/** A part of an address as a server may read it. In `c.req.path` letters beside a byte that is no text stay codes. */
export const plain = (written: string) => written.replace(/%(?:25)*([2-7][\da-f])/gi, (_, code: string) => String.fromCharCode(parseInt(code, 16)));

/** What costs the company something each time or may be guessed, and how often a minute one address may ask for it. The phones of a mobile network share theirs. Some servers take the path from the query. */
const limits = [
  { what: 'the map', asked: /^\/map\//, most: 100 },
  { what: 'the city', asked: /^\/ipcity/, most: 100 },
  { what: 'codes by SMS', asked: /^\/user\/.*sendmsg/is, most: 5 },
  { what: 'logins', asked: /^\/user\/.*_login/is, most: 30 },
];
const MINUTE_MS = 60_000;
let minute = 0;
const counts = new Map<string, number>();

export const notTooOften: MiddlewareHandler = async (c, next) => {
  const address = plain(c.req.path + new URL(c.req.url).search);
  const limit = limits.find(({ asked }) => asked.test(address));
  if (!limit) return next();
  const now = Math.floor(Date.now() / MINUTE_MS);
  if (now !== minute) counts.clear();
  minute = now;
  const caller = callerOf(c), key = `${limit.what} ${networkOf(caller)}`;
  const count = (counts.get(key) ?? 0) + 1;
  counts.set(key, count);
  if (count <= limit.most) return next();
  report(`Too many requests for ${limit.what}`, caller);
  return c.json({ code: 429, msg: '操作过于频繁，请稍后再试' }, 429);
};
