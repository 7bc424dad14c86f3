import { createServer, type Server } from 'node:http';
import { type AddressInfo, createServer as createTcpServer, type Server as TcpServer } from 'node:net';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { WebSocket } from 'ws';
import { takeSockets } from './sockets';

/** A broker that says everything back and hangs up at "end". */
let broker: TcpServer;
let host: Server;
const portOf = (server: TcpServer) => (server.address() as AddressInfo).port;
const listen = (server: TcpServer) => new Promise<void>(ready => { server.listen(0, '127.0.0.1', ready); });
beforeAll(async () => {
  broker = createTcpServer(socket => socket.on('data', data => { if (String(data) === 'end') socket.end(); else socket.write(data); }));
  host = createServer();
  takeSockets(host);
  await Promise.all([listen(broker), listen(host)]);
  process.env.MQTT_BROKER = `127.0.0.1:${portOf(broker)}`;
});
afterAll(() => {
  delete process.env.MQTT_BROKER;
  broker.close();
  host.close();
});
const open = (name: string) => new WebSocket(`ws://127.0.0.1:${portOf(host)}/${name}`);
const next = (socket: WebSocket, event: string) => new Promise<unknown>(resolve => socket.once(event, resolve));

test('bytes go to the server that is named in the settings and back, until one side hangs up', async () => {
  const socket = open('broker');
  await next(socket, 'open');
  socket.send(Buffer.from([0, 255, 16]));
  expect(await next(socket, 'message')).toEqual(Buffer.from([0, 255, 16]));
  socket.send('end');
  await next(socket, 'close');
});

test('the live picture comes from the port that the dashcam has named', async () => {
  process.env.DASHCAM = 'http://127.0.0.1:1';
  const socket = open(`live?port=${portOf(broker)}`);
  await next(socket, 'open');
  socket.send('frame');
  expect(String(await next(socket, 'message'))).toBe('frame');
  socket.send('end');
  await next(socket, 'close');
  for (const port of ['', '99999', '80:81']) await next(open(`live?port=${port}`), 'close');
  delete process.env.DASHCAM;
});

test('the log says when the broker is written in another way', async () => {
  const log = vi.spyOn(process.stderr, 'write').mockReturnValue(true);
  vi.stubEnv('MQTT_BROKER', 'mqtt://broker.example:1883');
  await next(open('broker'), 'close');
  vi.unstubAllEnvs();
  expect(log).toHaveBeenCalledWith(expect.stringContaining('Line to broker: its address is not written as host:port'));
  log.mockRestore();
});

test('no other server can be reached', async () => {
  expect(String(await next(open('127.0.0.1:80'), 'error'))).toContain('404');
});
