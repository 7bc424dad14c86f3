import { getConnInfo } from '@hono/node-server/conninfo';
import type { Context } from 'hono';
import { giveUp, PATIENCE_MS } from './forward';
import { MOST_READ, readUpTo } from './limits';
import { setting } from './settings';

/** In which city the phone's public address is at home. Services that know it answer in many forms, but all with the six digits of the city's code. */
export async function askCityOfPhone(c: Context) {
  const caller = c.req.header('x-forwarded-for')?.split(',')[0]!.trim() || getConnInfo(c).remote.address || '';
  // A host that listens for both kinds of addresses writes 1.2.3.4 in the newer one.
  const phone = caller.replace(/^::ffff:(?=[\d.]+$)/i, '');
  const answer = await fetch(setting('IP_CITY_SERVICE')!.replace('{ip}', encodeURIComponent(phone)), { signal: AbortSignal.timeout(PATIENCE_MS) }).catch(giveUp);
  const text = String(await readUpTo(MOST_READ, answer.body).catch(giveUp) ?? '');
  return c.json({ city_code: /\b\d{6}\b/.exec(text)?.[0] });
}
