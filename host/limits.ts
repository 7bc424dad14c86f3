import type { MiddlewareHandler } from 'hono';
import { REQUEST_ID } from '../src/engine/host-headers';

const MEGABYTE = 1024 * 1024;
/** What a page sends, unless it uploads a file. */
export const MOST_SENT = MEGABYTE;
/** A web page that the host itself has to read. */
export const MOST_READ = 5 * MEGABYTE;

/** The host remembers the names of requests and users. Those of the app are shorter. */
const LONGEST_NAME = 64;
export const onlyShortNames: MiddlewareHandler = async (c, next) =>
  [REQUEST_ID, 'user-guid'].some(name => (c.req.header(name) ?? '').length > LONGEST_NAME) ? c.text('Not a name of the app', 400) : next();

/** All that comes, or nothing when it is more than `most` bytes. */
export async function readUpTo(most: number, body: ReadableStream<Uint8Array> | null) {
  const parts: Uint8Array[] = [];
  let size = 0;
  const reader = body?.getReader();
  for (let part = await reader?.read(); part && !part.done; part = await reader!.read()) {
    size += part.value.length;
    if (size > most) {
      // Whoever else reads the same decides when this is done.
      reader!.cancel().catch(() => {});
      return undefined;
    }
    parts.push(part.value);
  }
  return Buffer.concat(parts);
}
