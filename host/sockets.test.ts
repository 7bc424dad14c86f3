import { createServer, type Server } from 'node:http';
import { type AddressInfo, createServer as createTcpServer, type Server as TcpServer } from 'node:net';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { WebSocket } from 'ws';
import { serveWebSockets } from './sockets';

/** Echo server that closes the connection on "end". */
let broker: TcpServer;
let host: Server;
const portOf = (server: TcpServer) => (server.address() as AddressInfo).port;
const listen = (server: TcpServer) =>
  new Promise<void>(ready => {
    server.listen(0, '127.0.0.1', ready);
  });
beforeAll(async () => {
  broker = createTcpServer(socket =>
    socket.on('data', data => {
      if (String(data) === 'end') socket.end();
      else socket.write(data);
    }),
  );
  host = createServer();
  serveWebSockets(host);
  await Promise.all([listen(broker), listen(host)]);
  process.env.MQTT_BROKER = `127.0.0.1:${portOf(broker)}`;
});
afterAll(() => {
  delete process.env.MQTT_BROKER;
  broker.close();
  host.close();
});
const openWebSocket = (name: string) => new WebSocket(`ws://127.0.0.1:${portOf(host)}/${name}`);
const waitForEvent = (socket: WebSocket, event: string) => new Promise<unknown>(resolve => socket.once(event, resolve));

test('a WebSocket carries bytes to MQTT_BROKER and back until the broker hangs up', async () => {
  const socket = openWebSocket('broker');
  await waitForEvent(socket, 'open');
  socket.send(Buffer.from([0, 255, 16]));
  expect(await waitForEvent(socket, 'message')).toEqual(Buffer.from([0, 255, 16]));
  socket.send('end');
  await waitForEvent(socket, 'close');
});

test('live video comes from the dashcam port in the URL, and an invalid port ends the connection', async () => {
  process.env.DASHCAM = 'http://127.0.0.1:1';
  const socket = openWebSocket(`live?port=${portOf(broker)}`);
  await waitForEvent(socket, 'open');
  socket.send('frame');
  expect(String(await waitForEvent(socket, 'message'))).toBe('frame');
  socket.send('end');
  await waitForEvent(socket, 'close');
  for (const port of ['', '99999', '80:81']) await waitForEvent(openWebSocket(`live?port=${port}`), 'close');
  delete process.env.DASHCAM;
});

test('the log reports an MQTT_BROKER that is not written as host:port', async () => {
  const log = vi.spyOn(process.stderr, 'write').mockReturnValue(true);
  vi.stubEnv('MQTT_BROKER', 'mqtt://broker.example:1883');
  await waitForEvent(openWebSocket('broker'), 'close');
  vi.unstubAllEnvs();
  expect(log).toHaveBeenCalledWith(
    expect.stringContaining('TCP connection for /broker: the address is not written as host:port'),
  );
  log.mockRestore();
});

test('a WebSocket to any other server is refused with 404', async () => {
  expect(String(await waitForEvent(openWebSocket('127.0.0.1:80'), 'error'))).toContain('404');
});
