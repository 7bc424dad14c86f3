import type { Context } from 'hono';
import { throwNoResponse, SERVER_TIMEOUT_MS } from './forward';
import { getClientIp } from './rate-limit';
import { setting } from './settings';
import { MAX_PARSED_RESPONSE_BYTES, readBodyIfSmall } from './size-limits';

/**
 * Responds with the code of the city that the phone's IP address belongs to. Services reply in many formats, so the
 * first six-digit number counts as the code.
 */
export async function findCityByIp(c: Context) {
  const response = await fetch(setting('IP_CITY_SERVICE')!.replace('{ip}', encodeURIComponent(getClientIp(c))), {
    signal: AbortSignal.timeout(SERVER_TIMEOUT_MS),
  }).catch(throwNoResponse);
  // An error page may have six digits too.
  if (!response.ok) throwNoResponse(new Error(`status ${response.status}`));
  const text = String((await readBodyIfSmall(MAX_PARSED_RESPONSE_BYTES, response.body).catch(throwNoResponse)) ?? '');
  return c.json({ city_code: /\b\d{6}\b/.exec(text)?.[0] });
}
