import type { TestProject } from 'vitest/node';
import { serveFolder } from '../../tools/serve';

declare module 'vitest' {
  interface ProvidedContext {
    address: string;
  }
}

/** Serves the built app on a free port. */
export default async function start({ provide }: TestProject) {
  const { address, close } = await serveFolder('dist');
  provide('address', address);
  return close;
}
