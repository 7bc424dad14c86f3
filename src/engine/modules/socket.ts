/** States that the socket reports: data received, connection lost. */
export const RECEIVED = 103;
export const LOST = 202;
const OPEN = 102;
export type SocketState = typeof OPEN | typeof RECEIVED | typeof LOST;

/**
 * Opens a WebSocket that our host connects to a server over TCP; `onState` gets states and data. Returns a function
 * that closes it silently.
 */
export function openSocket(path: string, onState: (state: SocketState, data?: Uint8Array<ArrayBuffer>) => void) {
  const socket = new WebSocket(`${location.protocol.replace('http', 'ws')}//${location.host}${path}`);
  socket.binaryType = 'arraybuffer';
  socket.onopen = () => onState(OPEN);
  socket.onmessage = ({ data }: MessageEvent<ArrayBuffer>) => onState(RECEIVED, new Uint8Array(data));
  socket.onclose = () => onState(LOST);
  return () => {
    socket.onopen = socket.onmessage = socket.onclose = null;
    socket.close();
  };
}
