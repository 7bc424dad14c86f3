import type { Server } from 'node:http';
import type { ServerType } from '@hono/node-server';
import { endSockets } from './sockets';
import { endUploads } from './uploads';

/** On a slow line a file takes minutes, and nobody gets in meanwhile. */
const LAST_OF_FILES_MS = 5000;
const LAST_MS = 25_000, LOOKS_MS = 200;

/** When it is told to end, the host takes nothing new and finishes what is under way, such as a payment. */
export function endWell(server: ServerType) {
  const end = () => {
    clearInterval(looking);
    server.close(() => process.exit());
    // Lines that are kept for the next request end after this one.
    (server as Server).keepAliveTimeout = 1;
    endSockets();
    setTimeout(endUploads, LAST_OF_FILES_MS);
    setTimeout(() => process.exit(), LAST_MS);
  };
  process.once('SIGTERM', end);
  // Not every shell in which npm runs a command passes its end on.
  const { ppid } = process;
  const looking = setInterval(() => { if (process.env.npm_command && process.ppid !== ppid) end(); }, LOOKS_MS);
}
