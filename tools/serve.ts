import type { AddressInfo } from 'node:net';
import { serve } from '@hono/node-server';
import { createHostApp } from '../host/site';
import { serveWebSockets } from '../host/sockets';
import { closeBroker } from '../standin/dashcams/broker';

/** Serves a built folder with all its servers on a free port. */
export async function startHost(folder: string) {
  const server = serve({ fetch: createHostApp(folder).fetch, port: 0 });
  serveWebSockets(server);
  await new Promise(resolve => server.once('listening', resolve));
  const close = () => {
    server.close();
    return closeBroker();
  };
  return { address: `http://localhost:${(server.address() as AddressInfo).port}`, close };
}
