/** What a line over TCP reports. Anything else is of no use to a page. */
export const RECEIVED = 103, LOST = 202;
const OPEN = 102;
export type SocketState = typeof OPEN | typeof RECEIVED | typeof LOST;

/** Opens a line that this app's own host carries to a server. It reports its states and what comes in. Returns what closes it; it is silent from then on. */
export function openSocket(address: string, hear: (state: SocketState, data?: Uint8Array<ArrayBuffer>) => void) {
  const socket = new WebSocket(`${location.protocol.replace('http', 'ws')}//${location.host}${address}`);
  socket.binaryType = 'arraybuffer';
  socket.onopen = () => hear(OPEN);
  socket.onmessage = ({ data }: MessageEvent<ArrayBuffer>) => hear(RECEIVED, new Uint8Array(data));
  socket.onclose = () => hear(LOST);
  return () => {
    socket.onopen = socket.onmessage = socket.onclose = null;
    socket.close();
  };
}
