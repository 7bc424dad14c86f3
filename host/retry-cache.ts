import type { Context, MiddlewareHandler } from 'hono';
import { FIRST_TRY_AGE_HEADER, REQUEST_ID_HEADER } from '../src/engine/host-headers';
import { hasErrorStatus } from '../src/engine/result-code';
import { throwNoResponse, NoResponseError } from './forward';
import { readBodyIfSmall } from './size-limits';

/** Maximum size of a cached response. Longer ones are lists, which may safely be requested twice. */
const MAX_CACHED_BYTES = 16 * 1024;
/** Size of the cache in bytes. The newest responses are enough, since retries come soon. */
const CACHE_BYTES = 200 * 1024 * 1024;
/** Bytes counted for the headers. */
const HEADER_BYTES = 1024;
interface CachedResponse {
  status: number;
  headers: [string, string][];
  content?: Buffer<ArrayBuffer>;
}
interface CacheEntry {
  storedAt: number;
  size: number;
  response: Promise<CachedResponse | undefined>;
}
const cache = new Map<string, CacheEntry>();
let cachedBytes = 0;
/**
 * No response that was stored after this time has been dropped for lack of space. Older requests may have been carried
 * out, so their retries get no response.
 */
let completeSince = Date.now();

async function copyResponse({ res }: Context): Promise<CachedResponse | undefined> {
  const { status, headers, body } = res.clone();
  const content = await readBodyIfSmall(MAX_CACHED_BYTES, body).catch(throwNoResponse);
  return content && { status, headers: [...headers], content: body ? content : undefined };
}

function removeEntry(id: string) {
  cachedBytes -= cache.get(id)?.size ?? 0;
  cache.delete(id);
}
function addBytes(id: string, bytes: number) {
  const entry = cache.get(id);
  if (!entry) return;
  entry.size += bytes;
  cachedBytes += bytes;
}
function dropOldEntries() {
  for (const [id, { storedAt }] of cache) {
    if (cachedBytes <= CACHE_BYTES) return;
    removeEntry(id);
    completeSince = storedAt;
  }
}

function isErrorResponse({ content }: CachedResponse) {
  try {
    return hasErrorStatus(JSON.parse(String(content)));
  } catch {
    return false;
  }
}

/**
 * Middleware: a retry gets the cached response. It is forwarded again only if the first response was a refusal or too
 * long to keep.
 */
export const deduplicateRetries: MiddlewareHandler = async (c, next) => {
  const id = c.req.header(REQUEST_ID_HEADER);
  if (!id) return next();
  // Requests that arrive incomplete are dropped and not cached.
  await c.req.arrayBuffer().catch(() => throwNoResponse());

  const earlierEntry = cache.get(id);
  const earlierResponse = earlierEntry && (await earlierEntry.response);
  if (earlierResponse) return new Response(earlierResponse.content, earlierResponse);
  // Better no response than a double order: the app then checks the server's data.
  if (Date.now() - Number(c.req.header(FIRST_TRY_AGE_HEADER)) < completeSince) throw new NoResponseError();
  const response = next()
    .then(() => copyResponse(c))
    .then(copiedResponse => {
      // Refusals changed nothing, so they aren't cached.
      if (copiedResponse && isErrorResponse(copiedResponse)) removeEntry(id);
      else addBytes(id, copiedResponse?.content?.length ?? 0);
      dropOldEntries();
      return copiedResponse;
    });
  removeEntry(id);
  cache.set(id, { storedAt: Date.now(), size: 0, response });
  addBytes(id, HEADER_BYTES);
  dropOldEntries();
  await response;
};
