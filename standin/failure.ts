import type { Context, MiddlewareHandler } from 'hono';
import { NoAnswer } from '../host/forward';
import { AGAIN_AFTER, AGAIN_MS, REQUEST_ID } from '../src/engine/host-headers';

/**
 * `cut`: the server does its work, but the phone's line breaks before the host can hand the answer on. `lost`: it breaks each time that the phone sends the same again.
 * `refused`: the user service says so with 201, which to some requests means that there is nothing; `unable` says with 400 that it can't answer. Both give the reason.
 * `no`: it answers as ever, but with 201 and some words, as it does when it says an ordinary "no".
 * `empty`: the answer says that all is well, and nothing else.
 * `late`: it hears of a payment by Alipay or WeChat only some seconds later.
 * `sparse`: its records have none of their texts and numbers. `listless`: it has an empty text for each list.
 */
export type FailureKind = 'silent' | 'cut' | 'lost' | 'slow' | 'refused' | 'unable' | 'no' | 'empty' | 'sparse' | 'listless' | 'broken' | 'garbled' | 'late';
export interface Failure {
  kind: FailureKind;
  /** Only requests whose path holds this text fail. */
  path?: string;
  /** How many requests fail; all when left out. */
  times?: number;
}

let told: Failure | undefined;
export const failureNow = () => told;

/** From now on the servers fail as told; without a failure they are well again. */
export function failNow(failure?: Failure) {
  told = failure && { ...failure };
  outages.clear();
}

const SLOW_MS = 3000;
/** The reason of a refusal. */
export const REASON = '服务器繁忙，请稍后再试';
/** What an ordinary "no" says of itself. */
export const NO = '您还不是商家用户';
/** Each server has names of its own for how it went and why. */
const REFUSAL = { status: 201, code: 400, error_code: 400, errorCode: 400, msg: REASON, error_msg: REASON, errormsg: REASON, errorMessage: REASON, reason: REASON };

/** How this request is to fail, which then counts. */
function failing(c: Context, onTheWay: boolean) {
  if (!told || ['cut', 'lost'].includes(told.kind) !== onTheWay || told.times === 0 || !decodeURIComponent(c.req.path).includes(told.path ?? '')) return undefined;
  if (told.times) told.times--;
  return told.kind;
}

/** What is left of a record without its texts and numbers. */
function sparse(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(sparse);
  if (typeof value !== 'object' || !value) return value;
  return Object.fromEntries(Object.entries(value).filter(([, part]) => typeof part === 'object').map(([name, part]) => [name, sparse(part)]));
}

const listless = (answer: object): unknown => JSON.parse(JSON.stringify(answer, (_, value: unknown) => Array.isArray(value) ? '' : value));

const BROKEN = Object.assign(new Error('The line has broken, as it was told to'), { stack: '' });
const brokenOff = () => new ReadableStream({ start: answer => answer.error(BROKEN) });
/** How many more times each lost request breaks off: the phone sends it again by itself. */
const outages = new Map<string, number>();
function breaksNow(c: Context) {
  const request = c.req.header(REQUEST_ID) ?? c.req.path, left = outages.get(request);
  if (left) return Boolean(outages.set(request, left - 1));
  if (told?.kind === 'cut' && c.req.header(AGAIN_AFTER)) return false;
  const kind = failing(c, true);
  if (kind === 'lost') outages.set(request, AGAIN_MS.length);
  return kind !== undefined;
}
/** Stands between the phone and the host. */
export const line: MiddlewareHandler = async (c, next) => {
  const breaks = breaksNow(c);
  await next();
  if (!breaks) return;
  c.res = undefined;
  c.res = new Response(brokenOff());
};

/** Stands before every answer of a server. */
export const failure: MiddlewareHandler = async (c, next) => {
  async function spoil(change: (answer: object) => unknown) {
    await next();
    if (c.res.headers.get('content-type')?.includes('json')) c.res = Response.json(change(await c.res.json() as object));
  }
  switch (failing(c, false)) {
    case undefined: case 'late': return next();
    case 'silent': throw new NoAnswer();
    case 'slow':
      await new Promise(resolve => setTimeout(resolve, SLOW_MS));
      return next();
    case 'refused': return c.json(REFUSAL);
    case 'unable': return c.json({ ...REFUSAL, status: 400 });
    case 'no': return spoil(answer => Array.isArray(answer) ? answer : { msg: NO, ...answer, status: 201 });
    case 'empty': return c.json({ status: 200, code: 200, error_code: 0, msg: 'ok' });
    case 'sparse': return spoil(answer => Array.isArray(answer) ? sparse(answer) : { ...answer, ...sparse(answer) as object });
    case 'listless': return spoil(listless);
    case 'broken': return c.json({ code: 500, msg: '服务器内部错误' }, 500);
    case 'garbled': return c.html('<html><body>Bad gateway</body></html>');
  }
};
