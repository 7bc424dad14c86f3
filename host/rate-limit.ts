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

/** For IPv6 only the first groups, as one user can have every address below them. */
function getNetwork(ip: string, groupCount = 4) {
  if (!ip.includes(':')) return ip;
  const [head, tail = []] = ip.split('::').map(groups => groups.split(':'));
  return [...head!, ...Array<string>(Math.max(0, 8 - head!.length - tail.length)).fill('0'), ...tail]
    .slice(0, groupCount)
    .join(':');
}

/**
 * Decodes the ASCII characters that a URL writes as %XX, however often they are encoded, and JSON as \u00XX, so that no
 * spelling evades a check. `c.req.path` isn't enough: where a URL also has invalid UTF-8, it decodes nothing.
 */
export const decodeEscapedAscii = (text: string) =>
  text.replace(/(?:%(?:25)*|\\u00)([2-7][\da-f])/gi, (_, code: string) => String.fromCharCode(parseInt(code, 16)));

const MINUTE_MS = 60_000;

/**
 * How many requests one IP address may send for services that cost money and for logins: `max` in one minute, or in as
 * many as `minutes` says. Many phones share an address in a mobile network. `pattern` is looked for in path, query and
 * fields, as some servers read the path from there.
 */
const limits = [
  { subject: 'the map', pattern: /^\/map\//, max: 100 },
  { subject: 'the city of an IP address', pattern: /^\/ipcity/, max: 100 },
  {
    subject: 'codes by SMS',
    pattern: /^\/(user\/.*sendmsg|cloud\/.*sendbindsms)/is,
    // Enough for a meeting where many register at once.
    max: 50,
    minutes: 10,
    /** For one phone number from one sender, who then can't keep its owner from getting a code. */
    maxPerNumberAndSender: 5,
    /** For one phone number from all senders, against floods. */
    maxPerNumber: 30,
    /** For the first three groups of an IPv6 address, below which a rented server can have 65,536 networks. */
    maxPerSite: 300,
  },
  { subject: 'logins', pattern: /^\/user\/.*_login/is, max: 30, maxPerSite: 300 },
  // With a subject of their own, so that they use up no logins.
  {
    subject: 'codes and passwords',
    pattern: /^\/user\/.*(telupdate|psupdateb|setpaypwd|movecar|addbtntel)/is,
    max: 30,
    maxPerSite: 300,
  },
  { subject: 'logins by WeChat', pattern: /^\/wechat\/.*access_token/is, max: 30 },
  // Asked before each login.
  { subject: 'checks of phone numbers', pattern: /^\/user\/.*is_sharecode/is, max: 30 },
  { subject: 'videos', pattern: /^\/storage\/.*\.mp4/i, max: 30 },
  // Some forms have 12 photos.
  { subject: 'uploads', pattern: /^\/storage\//, max: 500 },
];

/** Accepted requests by sender or by the phone number that gets the code, with the end of the time in which they count. */
const counts = new Map<string, { count: number; endsAt: number }>();

/** Counts a request for all in `maxima`, unless one of them has reached its maximum. */
function countIfAllowed(maxima: Record<string, number>, minutes: number) {
  const now = Date.now();
  for (const [key, { endsAt }] of counts) if (endsAt <= now) counts.delete(key);
  if (Object.entries(maxima).some(([key, max]) => (counts.get(key)?.count ?? 0) >= max)) return false;
  const windowMs = minutes * MINUTE_MS;
  const endsAt = (Math.floor(now / windowMs) + 1) * windowMs;
  for (const key of Object.keys(maxima)) counts.set(key, { count: (counts.get(key)?.count ?? 0) + 1, endsAt });
  return true;
}

/** The phone numbers that a request names. Without the country code, so that each has one spelling. */
const findPhoneNumbers = (text: string) =>
  new Set([...text.matchAll(/\b(?:tel|sim_number)\W+(\d+)/gi)].map(([, digits]) => digits!.slice(-11)));

/** The request's URL, and for servers that may read the path from a field also its body. */
async function readRequestText(c: Context) {
  const body = /^\/(user|cloud)\//.test(c.req.path) ? Buffer.from(await c.req.arrayBuffer()).toString('latin1') : '';
  return decodeEscapedAscii(`${c.req.path}${new URL(c.req.url).search}\n${body}`);
}

/** Middleware: limits the requests listed in `limits`. */
export const limitRate: MiddlewareHandler = async (c, next) => {
  const text = await readRequestText(c);
  const limit = limits.find(({ pattern }) => pattern.test(text));
  if (!limit) return next();
  const { subject, max, minutes = 1, maxPerNumberAndSender, maxPerNumber, maxPerSite } = limit;
  const clientIp = getClientIp(c);
  const site = getNetwork(clientIp, 3);
  const maxima = { [`${subject} ${getNetwork(clientIp)}`]: max };
  if (maxPerSite && clientIp.includes(':')) maxima[`${subject} ${site}`] = maxPerSite;
  const phoneNumbers = maxPerNumber ? [...findPhoneNumbers(text)] : [];
  const getNumberMaxima = (tel: string) => ({
    [`${subject} to ${tel} from ${site}`]: maxPerNumberAndSender!,
    [`${subject} to ${tel}`]: maxPerNumber!,
  });
  // A request with several numbers counts once for each: only one of them gets the code.
  const isAllowed = phoneNumbers.length
    ? phoneNumbers.every(tel => countIfAllowed({ ...maxima, ...getNumberMaxima(tel) }, minutes))
    : countIfAllowed(maxima, minutes);
  if (isAllowed) return next();
  logFailure(`Too many requests for ${subject}`, clientIp);
  return c.json({ code: 429, msg: '操作过于频繁，请稍后再试' }, 429);
};
