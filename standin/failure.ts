import type { MiddlewareHandler } from 'hono';
import { NoAnswer } from '../host/forward';

/** `lost`: the server does its work, but its answer never arrives. `empty`: the answer says that all is well, and nothing else. */
export type FailureKind = 'silent' | 'lost' | 'slow' | 'refused' | 'empty' | 'broken' | 'garbled';
export interface Failure {
  kind: FailureKind;
  /** Only requests whose path holds this text fail. */
  path?: string;
  /** How many requests fail; all when left out. */
  times?: number;
}

let told: Failure | undefined;

/** From now on the servers fail as told; without a failure they are well again. */
export const failNow = (failure?: Failure) => { told = failure && { ...failure }; };

const SLOW_MS = 3000;
const REFUSAL = { status: 201, code: 400, error_code: 1, msg: '服务器繁忙，请稍后再试' };

/** Stands before every answer. */
export const failure: MiddlewareHandler = async (c, next) => {
  if (!told || !decodeURIComponent(c.req.path).includes(told.path ?? '') || told.times === 0) return next();
  if (told.times) told.times--;
  switch (told.kind) {
    case 'silent': throw new NoAnswer();
    case 'lost':
      await next();
      throw new NoAnswer();
    case 'slow':
      await new Promise(resolve => setTimeout(resolve, SLOW_MS));
      return next();
    case 'refused': return c.json(REFUSAL);
    case 'empty': return c.json({ status: 200, code: 200, error_code: 0, msg: 'ok' });
    case 'broken': return c.json({ code: 500, msg: '服务器内部错误' }, 500);
    case 'garbled': return c.html('<html><body>Bad gateway</body></html>');
  }
};
