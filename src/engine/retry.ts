import { FIRST_TRY_AGE_HEADER, REQUEST_RETRY_PAUSES_MS } from './host-headers';

/**
 * Sends a request up to three times, as long as `shouldRepeat` says so of the result. If the first try has reached the
 * host, the host returns the same response again. `send` gets headers that tell the host how old the first try is. Pass
 * `firstSentAt` if that was an earlier call.
 */
export async function sendWithRetries<Result>(
  send: (retryHeaders: Record<string, string>) => Promise<Result>,
  shouldRepeat: (result: Result) => boolean,
  firstSentAt?: number,
) {
  const startedAt = firstSentAt ?? Date.now();
  const getRetryHeaders = () => ({ [FIRST_TRY_AGE_HEADER]: String(Date.now() - startedAt) });
  let result = await send(firstSentAt ? getRetryHeaders() : {});
  for (const pause of REQUEST_RETRY_PAUSES_MS) {
    if (!shouldRepeat(result)) break;
    await new Promise(resolve => {
      setTimeout(resolve, pause);
    });
    result = await send(getRetryHeaders());
  }
  return result;
}
