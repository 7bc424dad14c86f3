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
