import { existsSync } from 'node:fs';

/** `.env.example` lists them all. The tests never read real settings. */
if (!process.env.VITEST && existsSync('.env')) process.loadEnvFile();

export const setting = (name: string) => process.env[name] || undefined;

/** Real people log in, and nothing may be made up for them. Whoever tries things out at a desk says otherwise. */
export const usersAreReal = () => setting('USER_SERVICE') !== undefined && setting('STANDIN_CONTROL') !== 'yes';
