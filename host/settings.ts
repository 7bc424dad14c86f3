import { existsSync, readFileSync } from 'node:fs';
import { parseEnv } from 'node:util';

/** `.env.example` lists them all. The tests never read real settings. */
if (!process.env.VITEST && existsSync('.env')) {
  // Some editors begin a file with a mark that nobody sees. The first setting would be lost with it.
  const written = parseEnv(readFileSync('.env', 'utf8').replace(/^\uFEFF/, ''));
  for (const [name, value] of Object.entries(written)) process.env[name] ??= value;
}

export const setting = (name: string) => process.env[name] || undefined;

/** Real people log in, and nothing may be made up for them. Whoever tries things out at a desk says otherwise. */
export const usersAreReal = () => setting('USER_SERVICE') !== undefined && setting('STANDIN_CONTROL') !== 'yes';
