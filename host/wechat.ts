import type { Context, MiddlewareHandler } from 'hono';
import { callerOf, plain } from './callers';
import { giveUp } from './forward';

/** Who is new may type a code by SMS before it is used. */
const COUNTS_MS = 10 * 60_000;
/** Whom WeChat has named to which caller, and until when that counts. */
const named = new Map<string, number>();
const between = (c: Context, openid: unknown) => `${callerOf(c)} ${String(openid)}`;

/** Stands before WeChat's server, which names the user whose code the phone has. */
export const hearWhoItIs: MiddlewareHandler = async (c, next) => {
  await next();
  const now = Date.now();
  for (const [old, until] of named) if (until < now) named.delete(old);
  const { openid } = await c.res.clone().json().catch(() => ({})) as { openid?: string };
  if (openid) named.set(between(c, openid), now + COUNTS_MS);
};

/** What a request of the app says; nothing when it is written in another way. */
function fieldsIn(body: string, type = ''): [string, unknown][] | undefined {
  if (!body || type.startsWith('application/x-www-form-urlencoded')) return [...new URLSearchParams(body)];
  try { return type.startsWith('application/json') ? Object.entries(JSON.parse(body) as object) : undefined; } catch { return undefined; }
}

/** Stands before the user service, which believes whoever names a WeChat account. Only its owner may, who has just come from WeChat. */
export const onlyOwnWeChat: MiddlewareHandler = async (c, next) => {
  const body = await c.req.text().catch(() => giveUp());
  const fields = fieldsIn(body, c.req.header('content-type'));
  if (!fields) return c.text('Not written by the app', 415);
  const { searchParams } = new URL(c.req.url);
  // Some servers read fields from the path too, and the path from the query, where the app writes none.
  const isOwn = ![c.req.path, ...searchParams.values()].some(written => /openid/i.test(plain(written))) && [...fields, ...searchParams].every(([name, value]) => !/openid/i.test(name) || (named.get(between(c, value)) ?? 0) > Date.now());
  return isOwn ? next() : c.json({ code: 403, msg: '微信登录已过期，请重新登录' }, 403);
};
