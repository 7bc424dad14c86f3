import type { MiddlewareHandler } from 'hono';
import { REQUEST_ID } from '../src/engine/host-headers';

const MINUTE_MS = 60_000;
const last = new Map<string, number>();

function reasonOf(error: unknown): string {
  const { cause, message, code } = error as { cause?: unknown; message?: string; code?: string };
  return cause ? reasonOf(cause) : message || code || String(error);
}

/** Says what all users know only as a bad network. Once a minute for each subject, however many ask. */
export function report(subject: string, reason: unknown) {
  const now = Date.now();
  if (now - (last.get(subject) ?? 0) < MINUTE_MS) return;
  last.set(subject, now);
  process.stderr.write(`${new Date(now).toISOString()} ${subject}: ${reasonOf(reason)}\n`);
}

/** Stands before a server that answers, but not what the app can use. Files may lie elsewhere; who asks for something else is sent on only where the setting is wrong. */
export const reportFailures = (setting: string): MiddlewareHandler => async (c, next) => {
  await next();
  const { status } = c.res, isSentOn = status >= 300 && status < 400 && status !== 304;
  // Where no answer came, that is told already.
  if (!c.error && (status >= 500 || isSentOn && c.req.header(REQUEST_ID))) report(setting, `${status} for ${new URL(c.req.url).pathname}`);
};
