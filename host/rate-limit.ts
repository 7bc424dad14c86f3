import type { HttpBindings } from '@hono/node-server';
import type { Context, MiddlewareHandler } from 'hono';
import { logFailure } from './log';
import { setting } from './settings';

/**
 * Whether an IP address is local or private. Without the setting PROXIES, the host trusts only proxies with such an
 * address.
 */
const isPrivateIp = (ip: string) =>
  /^(::1$|f[cd]|127\.|10\.|192\.168\.|172\.(1[6-9]|2\d|3[01])\.|100\.(6[4-9]|[7-9]\d|1[01]\d|12[0-7])\.)/i.test(ip);

/** The client's IP address. Each proxy appends its caller to `X-Forwarded-For`; entries before that may be forged. */
export function getClientIp(c: Context) {
  const { incoming } = (c.env ?? {}) as Partial<HttpBindings>;
  const ipChain = [...(c.req.header('x-forwarded-for')?.split(',') ?? []), incoming?.socket.remoteAddress ?? '']
    // With IPv4 and IPv6, Node writes 1.2.3.4 as ::ffff:1.2.3.4.
    .map(ip => ip.trim().replace(/^::ffff:(?=[\d.]+$)/i, ''))
    .filter(Boolean);
  const proxies = setting('PROXIES');
  const clientIp = proxies ? ipChain.at(-1 - Number(proxies)) : ipChain.findLast(ip => !isPrivateIp(ip));
  return clientIp ?? ipChain[0] ?? '';
}

/** For IPv6 only the first four groups, as one user can have every address below them. */
function getNetwork(ip: string) {
  if (!ip.includes(':')) return ip;
  const [head, tail = []] = ip.split('::').map(groups => groups.split(':'));
  return [...head!, ...Array<string>(Math.max(0, 8 - head!.length - tail.length)).fill('0'), ...tail]
    .slice(0, 4)
    .join(':');
}

/**
 * Decodes the ASCII characters that a URL writes as %XX, however often they are encoded, so that no spelling evades a
 * check. `c.req.path` isn't enough: where a URL also has invalid UTF-8, it decodes nothing.
 */
export const decodeUrlEncodedAscii = (text: string) =>
  text.replace(/%(?:25)*([2-7][\da-f])/gi, (_, code: string) => String.fromCharCode(parseInt(code, 16)));

/**
 * How many requests one IP address may send in a minute, for services that cost money and for logins. Many phones share
 * an address in a mobile network. `pattern` is looked for in path and query, as some servers read the path from there.
 */
const limits = [
  { subject: 'the map', pattern: /^\/map\//, maxPerMinute: 100 },
  { subject: 'the city of an IP address', pattern: /^\/ipcity/, maxPerMinute: 100 },
  { subject: 'codes by SMS', pattern: /^\/(user\/.*sendmsg|cloud\/.*sendbindsms)/is, maxPerMinute: 5 },
  { subject: 'logins', pattern: /^\/user\/.*_login/is, maxPerMinute: 30 },
  { subject: 'logins by WeChat', pattern: /^\/wechat\/.*access_token/is, maxPerMinute: 30 },
  // Asked before each login.
  { subject: 'checks of phone numbers', pattern: /^\/user\/.*is_sharecode/is, maxPerMinute: 30 },
  // Some forms have 12 photos.
  { subject: 'uploads', pattern: /^\/storage\//, maxPerMinute: 500 },
];
const MINUTE_MS = 60_000;
let countedMinute = 0;
const counts = new Map<string, number>();

/** Middleware: limits the requests listed in `limits` for each IP address. */
export const limitRate: MiddlewareHandler = async (c, next) => {
  const decodedUrl = decodeUrlEncodedAscii(c.req.path + new URL(c.req.url).search);
  const limit = limits.find(({ pattern }) => pattern.test(decodedUrl));
  if (!limit) return next();
  const currentMinute = Math.floor(Date.now() / MINUTE_MS);
  if (currentMinute !== countedMinute) counts.clear();
  countedMinute = currentMinute;
  const clientIp = getClientIp(c);
  const key = `${limit.subject} ${getNetwork(clientIp)}`;
  const count = (counts.get(key) ?? 0) + 1;
  counts.set(key, count);
  if (count <= limit.maxPerMinute) return next();
  logFailure(`Too many requests for ${limit.subject}`, clientIp);
  return c.json({ code: 429, msg: '操作过于频繁，请稍后再试' }, 429);
};
