/** Each frame on the line stands between these. */
const HEAD = [0xaa, 0x55], TAIL = [0x55, 0xaa];

/**
 * Cuts the dashcam's bytes into frames of `size` bytes and hands on each that is whole, in their order.
 * What doesn't fit is dropped: a wrong beginning byte by byte, a frame with a wrong end as a whole. The last byte of a frame
 * is the first of the next one's head, so a byte that breaks a head may begin another; else a reader that starts in the middle would never find one.
 */
export function frameReader(size: number, draw: (frame: Uint8Array) => void) {
  const bytes = new Uint8Array(size + HEAD.length + TAIL.length);
  let count = 0;

  return (data: Uint8Array) => {
    for (let at = 0; at < data.length;) {
      if (count < HEAD.length) {
        const byte = data[at++]!;
        count = byte === HEAD[count] ? count + 1 : byte === HEAD[0] ? 1 : 0;
        continue;
      }
      const part = data.subarray(at, at + bytes.length - count);
      bytes.set(part, count);
      count += part.length;
      at += part.length;
      if (count < bytes.length) return;
      count = 0;
      if (TAIL.every((byte, i) => bytes[size + HEAD.length + i] === byte)) draw(bytes.subarray(HEAD.length, size + HEAD.length));
    }
  };
}
