import type { Server } from 'node:http';
import type { ServerType } from '@hono/node-server';
import { closeWebSockets } from './sockets';
import { abortUploads } from './uploads';

/**
 * Running uploads are aborted after this time, since nobody can open the app until the host has ended and started
 * again.
 */
const UPLOAD_GRACE_MS = 5000;
const SHUTDOWN_LIMIT_MS = 25_000;
const PARENT_CHECK_MS = 200;

/** Graceful shutdown: accepts no new requests and finishes running ones, such as payments. */
export function shutDownOnSignal(server: ServerType) {
  let isShuttingDown = false;
  const shutDown = () => {
    if (isShuttingDown) return;
    isShuttingDown = true;
    clearInterval(parentCheck);
    server.close(() => process.exit());
    // Closes keep-alive connections after their request.
    (server as Server).keepAliveTimeout = 1;
    closeWebSockets();
    setTimeout(abortUploads, UPLOAD_GRACE_MS);
    setTimeout(() => process.exit(), SHUTDOWN_LIMIT_MS);
  };
  // Process managers send either; Ctrl+C sends SIGINT, and a second one ends the host at once.
  for (const signal of ['SIGTERM', 'SIGINT']) process.once(signal, shutDown);
  // npm's shell may swallow SIGTERM, so watch the parent process.
  const { ppid } = process;
  const parentCheck = setInterval(() => {
    if (process.env.npm_command && process.ppid !== ppid) shutDown();
  }, PARENT_CHECK_MS);
}
