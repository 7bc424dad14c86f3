import { randomUUID } from 'node:crypto';
import type { MiddlewareHandler } from 'hono';
import { getCookie, setCookie } from 'hono/cookie';
import { throwNoResponse } from './forward';
import { decodeEscapedAscii } from './rate-limit';

/** How long a confirmed `openid` is accepted. New users first enter a code from an SMS and look for an inviter. */
const OPENID_VALID_MS = 60 * 60_000;
/** Cookie by which the host knows the phone again, as its IP address changes with the network. */
const LOGIN_COOKIE = 'wechat-login';
/** Confirmed pairs of phone and `openid`, with their expiry. */
const confirmedOpenids = new Map<string, number>();
const createOpenidKey = (phoneId: string | undefined, openid: unknown) => `${phoneId} ${String(openid)}`;

/** Middleware: remembers the `openid` that WeChat returns for a login code. */
export const rememberConfirmedOpenid: MiddlewareHandler = async (c, next) => {
  await next();
  const now = Date.now();
  for (const [key, expiresAt] of confirmedOpenids) if (expiresAt < now) confirmedOpenids.delete(key);
  const { openid } = (await c.res
    .clone()
    .json()
    .catch(() => ({}))) as { openid?: string };
  if (!openid) return;
  // A new one for each login: an older cookie may have been planted.
  const phoneId = randomUUID();
  confirmedOpenids.set(createOpenidKey(phoneId, openid), now + OPENID_VALID_MS);
  setCookie(c, LOGIN_COOKIE, phoneId, { path: '/user', httpOnly: true, sameSite: 'Strict' });
};

/** The fields of a form or JSON body; `undefined` for other formats. */
function parseFields(body: string, type = ''): [string, unknown][] | undefined {
  if (!body || type.startsWith('application/x-www-form-urlencoded')) return [...new URLSearchParams(body)];
  try {
    return type.startsWith('application/json') ? Object.entries(JSON.parse(body) as object) : undefined;
  } catch {
    return undefined;
  }
}

/** Middleware: refuses an `openid` that WeChat hasn't just confirmed, since the user service trusts any. */
export const refuseUnconfirmedOpenid: MiddlewareHandler = async (c, next) => {
  const body = await c.req.text().catch(() => throwNoResponse());
  const fields = parseFields(body, c.req.header('content-type'));
  if (!fields) return c.text('Not written by the app', 415);
  const { searchParams } = new URL(c.req.url);
  // Some servers look for fields in the path and in query values too.
  const isHidden = [c.req.path, ...searchParams.values()].some(text => /openid/i.test(decodeEscapedAscii(text)));
  const openids = [...fields, ...searchParams].filter(([name]) => /openid/i.test(name)).map(([, openid]) => openid);
  const phoneId = getCookie(c, LOGIN_COOKIE);
  const isConfirmed = (openid: unknown) => (confirmedOpenids.get(createOpenidKey(phoneId, openid)) ?? 0) > Date.now();
  return !isHidden && openids.every(isConfirmed)
    ? next()
    : c.json({ code: 403, msg: '微信登录已过期，请重新登录' }, 403);
};
