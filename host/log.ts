import type { MiddlewareHandler } from 'hono';
import { REQUEST_ID_HEADER } from '../src/engine/host-headers';

const MINUTE_MS = 60_000;
const SECOND_MS = 1000;
/** The app gives up after 30 s, or 45 s for some servers. */
const SLOW_MS = 20 * SECOND_MS;
/** When each kind of failure or error was last logged. */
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
    .join('/')
    // Line breaks would let a stranger add lines of his own.
    .replace(/\p{C}/gu, '…');

/** Hides long words with digits: they may be phone numbers, positions, tokens or keys. */
const hideSecrets = (text: string) => text.replace(/(?=[a-z_.-]*\d)[\w.-]{7,}/gi, '…');

/** Calls `write` with the time, at most once a minute for each `key`. */
function logOnceAMinute(key: string, write: (time: string) => void) {
  const now = Date.now();
  for (const [loggedKey, loggedAt] of lastLogged) if (now - loggedAt >= MINUTE_MS) lastLogged.delete(loggedKey);
  if (lastLogged.has(key)) return;
  lastLogged.set(key, now);
  write(new Date(now).toISOString());
}

/** Logs a failure on the server, at most once a minute for each subject and `kind` of failure. */
export const logFailure = (subject: string, reason: unknown, kind: string | number = '') =>
  logOnceAMinute(`${subject} ${kind}`, time => process.stderr.write(`${time} ${subject}: ${getReason(reason)}\n`));

/**
 * Logs an unexpected error, at most once a minute for each place in the code. Without its properties, as they may hold
 * the user's request.
 */
export function logError(path: string, { message, stack = '' }: Error) {
  // The message is left out: a stranger may write such a line into it.
  const [place = ''] = /^ +at .*/m.exec(stack.replace(message, '')) ?? [];
  logOnceAMinute(place, time => {
    const error = new Error(message);
    error.stack = stack;
    console.error(time, shortenPath(path), error);
  });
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
