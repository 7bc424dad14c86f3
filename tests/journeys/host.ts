import type { TestProject } from 'vitest/node';
import { startHost } from '../../tools/serve';

declare module 'vitest' {
  interface ProvidedContext {
    address: string;
  }
}

/** Serves the built app on a free port. */
export default async function start({ provide }: TestProject) {
  const { address, close } = await startHost('dist');
  provide('address', address);
  return close;
}
