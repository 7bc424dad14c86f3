import { existsSync } from 'node:fs';

/** `.env.example` lists them all. The tests never read real settings. */
if (!process.env.VITEST && existsSync('.env')) process.loadEnvFile();

export const setting = (name: string) => process.env[name] || undefined;
