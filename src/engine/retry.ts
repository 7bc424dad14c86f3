import { FIRST_TRY_AGE_HEADER, REQUEST_RETRY_PAUSES_MS } from './host-headers';

/**
 * Repeats a request when the connection breaks; the host then returns the lost response. `send` gets headers that say
 * how long ago the first try was: at `firstSentAt`, if the request was sent before.
 */
export async function sendWithRetries<Result>(
  send: (retryHeaders: Record<string, string>) => Promise<Result>,
  isConnectionLost: (result: Result) => boolean,
  firstSentAt?: number,
) {
  const startedAt = firstSentAt ?? Date.now();
  const getRetryHeaders = () => ({ [FIRST_TRY_AGE_HEADER]: String(Date.now() - startedAt) });
  let result = await send(firstSentAt ? getRetryHeaders() : {});
  for (const pause of REQUEST_RETRY_PAUSES_MS) {
    if (!isConnectionLost(result)) break;
    await new Promise(resolve => {
      setTimeout(resolve, pause);
    });
    result = await send(getRetryHeaders());
  }
  return result;
}
