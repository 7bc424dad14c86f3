/** Bytes before and after each frame. */
const FRAME_START = [0xaa, 0x55];
const FRAME_END = [0x55, 0xaa];

/**
 * Cuts the dashcam's byte stream into frames of `size` bytes and passes complete ones to `draw`. A byte that breaks a
 * start marker may begin the next one, since `FRAME_END` ends with the first byte of `FRAME_START`: else reading from
 * mid-stream would never succeed.
 */
export function createFrameReader(size: number, draw: (frame: Uint8Array) => void) {
  const bytes = new Uint8Array(size + FRAME_START.length + FRAME_END.length);
  let filledBytes = 0;

  return (data: Uint8Array) => {
    for (let offset = 0; offset < data.length;) {
      if (filledBytes < FRAME_START.length) {
        const byte = data[offset++]!;
        filledBytes = byte === FRAME_START[filledBytes] ? filledBytes + 1 : byte === FRAME_START[0] ? 1 : 0;
        continue;
      }
      const chunk = data.subarray(offset, offset + bytes.length - filledBytes);
      bytes.set(chunk, filledBytes);
      filledBytes += chunk.length;
      offset += chunk.length;
      if (filledBytes < bytes.length) return;
      filledBytes = 0;
      if (FRAME_END.every((byte, i) => bytes[size + FRAME_START.length + i] === byte))
        draw(bytes.subarray(FRAME_START.length, size + FRAME_START.length));
    }
  };
}
