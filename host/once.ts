import type { Context, MiddlewareHandler } from 'hono';
import { REQUEST_ID } from '../src/engine/host-headers';
import { isRefusal } from '../src/widget/script/refusal';
import { giveUp } from './forward';
import { readUpTo } from './limits';

/** An order, a payment and a code are answered in few words. What is longer is a list, which may be asked for twice. */
const SHORT = 16 * 1024;
/** A browser repeats a request as soon as it finds the line broken, so the newest answers are enough. */
const MOST = 5000;
interface Answer { status: number; headers: [string, string][]; content?: Buffer<ArrayBuffer> }
const answers = new Map<string, Promise<Answer | undefined>>();

async function keep({ res }: Context): Promise<Answer | undefined> {
  const { status, headers, body } = res.clone();
  const content = await readUpTo(SHORT, body).catch(giveUp);
  return content && { status, headers: [...headers], content: body ? content : undefined };
}

function hasRefused({ content }: Answer) {
  try { return isRefusal(JSON.parse(String(content))); } catch { return false; }
}

/** Carries each request on once. The browser sends it again when the line to this host breaks, and then gets the answer to the first. */
export const once: MiddlewareHandler = async (c, next) => {
  const id = c.req.header(REQUEST_ID);
  if (!id) return next();
  // What breaks off on its way here goes no further, and doesn't count.
  await c.req.arrayBuffer().catch(giveUp);

  const before = answers.get(id);
  const first = before && await before;
  if (first) return new Response(first.content, first);
  const answer = next().then(() => keep(c)).then(kept => {
    // A refusal has changed nothing, so the same can be tried again.
    if (kept && hasRefused(kept)) answers.delete(id);
    return kept;
  });
  answers.set(id, answer);
  if (answers.size > MOST) answers.delete(answers.keys().next().value!);
  await answer;
};
