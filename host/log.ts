import type { MiddlewareHandler } from 'hono';
import { REQUEST_ID_HEADER } from '../src/engine/host-headers';

const MINUTE_MS = 60_000;
const lastLogged = new Map<string, number>();

function getReason(error: unknown): string {
  const { cause, message, code } = error as { cause?: unknown; message?: string; code?: string };
  return cause ? getReason(cause) : message || code || String(error);
}

/** Logs a failure on the server, at most once a minute for each subject. */
export function logFailure(subject: string, reason: unknown) {
  const now = Date.now();
  if (now - (lastLogged.get(subject) ?? 0) < MINUTE_MS) return;
  lastLogged.set(subject, now);
  process.stderr.write(`${new Date(now).toISOString()} ${subject}: ${getReason(reason)}\n`);
}

/**
 * Creates the middleware that logs when a server fails (status 5xx), and when it redirects an API request: then its URL
 * in the settings is wrong. Redirects of files are normal.
 */
export const createFailureLogger =
  (settingName: string): MiddlewareHandler =>
  async (c, next) => {
    await next();
    // `onError` has logged missing responses.
    if (c.error) return;
    const { status } = c.res;
    const isRedirect = status >= 300 && status < 400 && status !== 304;
    const isApiRequest = c.req.header(REQUEST_ID_HEADER) !== undefined;
    if (status >= 500 || (isRedirect && isApiRequest))
      logFailure(settingName, `status ${status} for ${new URL(c.req.url).pathname}`);
  };
