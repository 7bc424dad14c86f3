const MEGABYTE = 1024 * 1024;
/** What a page sends, unless it uploads a file. */
export const MOST_SENT = MEGABYTE;
/** A web page that the host itself has to read. */
export const MOST_READ = 5 * MEGABYTE;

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
