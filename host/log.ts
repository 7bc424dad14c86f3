import type { MiddlewareHandler } from 'hono';
import { REQUEST_ID_HEADER } from '../src/engine/host-headers';

const MINUTE_MS = 60_000;
const SECOND_MS = 1000;
/** The app gives up after 30 s, or 45 s for some servers. */
const SLOW_MS = 20 * SECOND_MS;
/** When each kind of failure was last logged. */
const lastLogged = new Map<string, number>();

function getReason(error: unknown): string {
  const { cause, message, code } = error as { cause?: unknown; message?: string; code?: string };
  return cause ? getReason(cause) : message || code || String(error);
}

/**
 * The beginning of a path, which names the request. What follows may tell a user's position or id; the names of uploaded
 * files begin with the id.
 */
export const shortenPath = (path: string) =>
  path
    .split('/')
    .slice(0, /^\/(storage|picture)\//.test(path) ? 3 : 5)
    .join('/');

/** Hides long words with digits: they may be phone numbers, positions, tokens or keys. */
const hideSecrets = (text: string) => text.replace(/(?=[a-z_.-]*\d)[\w.-]{7,}/gi, '…');

/** Logs a failure on the server, at most once a minute for each subject and `kind` of failure. */
export function logFailure(subject: string, reason: unknown, kind: string | number = '') {
  const now = Date.now();
  for (const [key, loggedAt] of lastLogged) if (now - loggedAt >= MINUTE_MS) lastLogged.delete(key);
  const key = `${subject} ${kind}`;
  if (lastLogged.has(key)) return;
  lastLogged.set(key, now);
  process.stderr.write(`${new Date(now).toISOString()} ${subject}: ${getReason(reason)}\n`);
}

/** Logs an unexpected error, without its properties, as they may hold the user's request. */
export function logError(path: string, { message, stack }: Error) {
  const error = new Error(message);
  error.stack = stack;
  console.error(new Date().toISOString(), shortenPath(path), error);
}

/**
 * Creates the middleware that logs when a server fails (status 5xx). Of the app's own requests it also logs
 * - refusals, except those of an expired login,
 * - redirects: the server's URL in the settings is wrong then, while redirects of files are normal,
 * - slow responses, except to uploads, whose time depends on the phone,
 * - the reason that `findFailure` finds in a reply.
 */
export const createFailureLogger =
  (settingName: string, findFailure?: (reply: Record<string, unknown>) => unknown): MiddlewareHandler =>
  async (c, next) => {
    const startedAt = Date.now();
    await next();
    // `onError` has logged missing responses.
    if (c.error) return;
    const { status } = c.res;
    const path = shortenPath(c.req.path);
    const isAppRequest = c.req.header(REQUEST_ID_HEADER) !== undefined;
    if (status >= 500 || (isAppRequest && status >= 300 && ![304, 401].includes(status)))
      logFailure(settingName, `status ${status} for ${path}`, status);
    // Uploads have no id.
    if (!isAppRequest) return;
    const duration = Date.now() - startedAt;
    if (duration > SLOW_MS) logFailure(settingName, `${Math.round(duration / SECOND_MS)} s for ${path}`, 'slow');
    if (!findFailure) return;
    const reply: unknown = await c.res
      .clone()
      .json()
      .catch(() => undefined);
    const reason = reply && findFailure(reply as Record<string, unknown>);
    if (!reason) return;
    const safeReason = hideSecrets(String(reason));
    logFailure(settingName, `${safeReason} for ${path}`, safeReason);
  };
