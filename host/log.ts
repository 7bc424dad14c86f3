import type { MiddlewareHandler } from 'hono';
import { REQUEST_ID_HEADER } from '../src/engine/host-headers';

const MINUTE_MS = 60_000;
const lastLogged = new Map<string, number>();

function reasonOf(error: unknown): string {
  const { cause, message, code } = error as { cause?: unknown; message?: string; code?: string };
  return cause ? reasonOf(cause) : message || code || String(error);
}

/** Logs a failure on the server, at most once a minute for each subject. */
export function logFailure(subject: string, reason: unknown) {
  const now = Date.now();
  if (now - (lastLogged.get(subject) ?? 0) < MINUTE_MS) return;
  lastLogged.set(subject, now);
  process.stderr.write(`${new Date(now).toISOString()} ${subject}: ${reasonOf(reason)}\n`);
}

/**
 * Creates the middleware that logs 5xx responses, and redirects of API requests, which mean a wrong URL in the
 * settings. Files may redirect.
 */
export const createFailureLogger =
  (settingName: string): MiddlewareHandler =>
  async (c, next) => {
    await next();
    const { status } = c.res,
      isRedirect = status >= 300 && status < 400 && status !== 304;
    // `onError` has logged missing responses.
    if (!c.error && (status >= 500 || (isRedirect && c.req.header(REQUEST_ID_HEADER))))
      logFailure(settingName, `status ${status} for ${new URL(c.req.url).pathname}`);
  };
