import { existsSync, readFileSync } from 'node:fs';
import { parseEnv } from 'node:util';

/** Reads UTF-8, and UTF-16 that begins with a byte order mark, as PowerShell writes it. */
function readText(file: string) {
  const bytes = readFileSync(file);
  const byteOrderMark = bytes.toString('hex', 0, 2);
  return new TextDecoder(
    byteOrderMark === 'fffe' ? 'utf-16le' : byteOrderMark === 'feff' ? 'utf-16be' : 'utf-8',
  ).decode(bytes);
}

/**
 * `.env.example` lists all settings. Tests skip this: from `.env` they get only the settings with `VITE_`, which Vite
 * reads itself.
 */
if (!process.env.VITEST && existsSync('.env')) {
  const fileSettings = parseEnv(readText('.env'));
  for (const [name, value] of Object.entries(fileSettings)) process.env[name] ??= value;
}

export const setting = (name: string) => process.env[name] || undefined;

/**
 * Whether real people log in, so that no stand-in may run. Always false with STANDIN_CONTROL=yes, which is for trials.
 */
export const usersAreReal = () => setting('USER_SERVICE') !== undefined && setting('STANDIN_CONTROL') !== 'yes';
