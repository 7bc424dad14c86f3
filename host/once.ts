import type { MiddlewareHandler } from 'hono';
import { REQUEST_ID } from '../src/engine/host-headers';
import { NoAnswer } from './forward';

/** A browser repeats a request as soon as it finds the line broken. */
const KEPT_MS = 60_000;
const answers = new Map<string, Promise<Response>>();

/** Carries each request on once. The browser sends it again when the line to this host breaks, and then gets the answer to the first. */
export const once: MiddlewareHandler = async (c, next) => {
  const id = c.req.header(REQUEST_ID);
  if (!id) return next();
  const broken = () => { throw new NoAnswer(); };
  // What breaks off on its way here goes no further, and doesn't count.
  await c.req.arrayBuffer().catch(broken);

  const first = answers.get(id);
  if (first) return (await first).clone();
  const answer = next().then(async () => new Response(c.res.body && await c.res.arrayBuffer().catch(broken), c.res));
  answers.set(id, answer);
  try { c.res = (await answer).clone(); } finally { setTimeout(() => answers.delete(id), KEPT_MS).unref(); }
};
