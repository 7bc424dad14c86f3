import { existsSync, readFileSync } from 'node:fs';
import { parseEnv } from 'node:util';

/** Some editors begin a file with a mark that nobody sees, and the first setting would be lost with it. PowerShell writes two bytes for each letter, and all would be. */
function readText(file: string) {
  const bytes = readFileSync(file), mark = bytes.toString('hex', 0, 2);
  return new TextDecoder(mark === 'fffe' ? 'utf-16le' : mark === 'feff' ? 'utf-16be' : 'utf-8').decode(bytes);
}

/** `.env.example` lists them all. The tests never read real settings. */
if (!process.env.VITEST && existsSync('.env')) {
  const written = parseEnv(readText('.env'));
  for (const [name, value] of Object.entries(written)) process.env[name] ??= value;
}

export const setting = (name: string) => process.env[name] || undefined;

/** Real people log in, and nothing may be made up for them. Whoever tries things out at a desk says otherwise. */
export const usersAreReal = () => setting('USER_SERVICE') !== undefined && setting('STANDIN_CONTROL') !== 'yes';
