import type { IncomingMessage } from 'node:http';
import { connect } from 'node:net';
import type { Duplex } from 'node:stream';
import type { ServerType } from '@hono/node-server';
import { createWebSocketStream, WebSocketServer } from 'ws';
import { joinBroker } from '../standin/dashcams/broker';
import { sendLive } from '../standin/dashcams/live';
import { isForPartner } from './charging';
import { MOST_SENT } from './limits';
import { report } from './log';
import { setting, usersAreReal } from './settings';

interface Line {
  /** The real server's host and port, joined by a colon, if the settings name one. */
  server: (address: URL) => string | undefined;
  /** Takes the line in its place while there is none, but never that of a real user. */
  standin: (line: Duplex, address: URL) => unknown;
}

/** Servers that a browser can't speak to, since they take bytes over TCP. A page opens a WebSocket to this host, by the name here. */
export const lines: Record<string, Line> = {
  broker: { server: () => setting('MQTT_BROKER'), standin: joinBroker },
  /** A dashcam's live picture comes from a port that the dashcam has named. */
  live: {
    server({ searchParams }) {
      const dashcam = setting('DASHCAM');
      return dashcam && `${new URL(dashcam).hostname}:${searchParams.get('port')}`;
    },
    standin: sendLive,
  },
};

function carry(line: Duplex, server: string, name: string) {
  const [host, port] = server.split(':');
  if (!/^\d{1,5}$/.test(port ?? '') || Number(port) > 65_535) {
    report(`Line to ${name}`, 'its address is not written as host:port');
    return line.destroy();
  }
  const socket = connect(Number(port), host);
  const end = () => {
    socket.destroy();
    line.destroy();
  };
  for (const side of [socket, line]) side.on('error', end).on('close', end);
  socket.on('error', error => report(`Line to ${name}`, error));
  line.pipe(socket).pipe(line);
}

const sockets = new WebSocketServer({ noServer: true, maxPayload: MOST_SENT });

/** The phones open them again. */
export const endSockets = () => { for (const socket of sockets.clients) socket.terminate(); };

/** A browser lets every web page open a WebSocket to any host, and says from where. What is no browser says nothing. */
const isFromHere = ({ headers: { origin, host } }: IncomingMessage) => !isForPartner(host) && (!origin || URL.canParse(origin) && new URL(origin).host === host);

/** Takes a WebSocket that a page of the app asks for. False when it is none of these. */
export function takeSocket(request: IncomingMessage, socket: Duplex, head: Buffer) {
  if (!URL.canParse(request.url!, 'http://host') || !isFromHere(request)) return false;
  const address = new URL(request.url!, 'http://host');
  const name = address.pathname.split('/')[1]!;
  if (!Object.hasOwn(lines, name)) return false;
  const line = lines[name]!;
  const server = line.server(address);
  if (!server && usersAreReal()) return false;
  sockets.handleUpgrade(request, socket, head, opened => {
    const bytes = createWebSocketStream(opened);
    bytes.on('error', () => bytes.destroy());
    if (server) carry(bytes, server, name); else line.standin(bytes, address);
  });
  return true;
}

/** To a proxy in front a host that just hangs up is down, and everybody would wait until it tries again. */
const NOT_HERE = 'HTTP/1.1 404 Not Found\r\nConnection: close\r\nContent-Length: 0\r\n\r\n';
export const takeSockets = (server: ServerType) =>
  server.on('upgrade', (request: IncomingMessage, socket: Duplex, head: Buffer) => {
    if (takeSocket(request, socket, head)) return;
    // Whoever asked may have hung up.
    socket.on('error', () => {});
    socket.end(NOT_HERE, () => socket.destroy());
  });
