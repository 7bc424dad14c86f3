import type { Context } from 'hono';
import { callerOf } from './callers';
import { giveUp, PATIENCE_MS } from './forward';
import { MOST_READ, readUpTo } from './limits';
import { setting } from './settings';

/** In which city the phone's public address is at home. Services that know it answer in many forms, but all with the six digits of the city's code. */
export async function askCityOfPhone(c: Context) {
  const answer = await fetch(setting('IP_CITY_SERVICE')!.replace('{ip}', encodeURIComponent(callerOf(c))), { signal: AbortSignal.timeout(PATIENCE_MS) }).catch(giveUp);
  // What it says then may hold six digits too.
  if (!answer.ok) giveUp(new Error(`answers ${answer.status}`));
  const text = String(await readUpTo(MOST_READ, answer.body).catch(giveUp) ?? '');
  return c.json({ city_code: /\b\d{6}\b/.exec(text)?.[0] });
}
