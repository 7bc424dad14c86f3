import { execFileSync } from 'node:child_process';
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { afterAll, expect, test } from 'vitest';

const folder = mkdtempSync(join(tmpdir(), 'settings-'));
afterAll(() => rmSync(folder, { recursive: true }));

const WRITTEN = '\uFEFF# The servers\nUSER_SERVICE=https://user.example\nMAP_KEY=written\n';
test.each([
  ['an editor', Buffer.from(WRITTEN)], ['PowerShell', Buffer.from(WRITTEN, 'utf16le')], ['the other way round', Buffer.from(WRITTEN, 'utf16le').swap16()],
])('a file of settings may be written by %s, and what the command names counts more', (_, written) => {
  writeFileSync(join(folder, '.env'), written);
  const ask = `import(${JSON.stringify(pathToFileURL('host/settings.ts'))}).then(({ setting }) => console.log(setting('USER_SERVICE'), setting('MAP_KEY')))`;
  const said = execFileSync(process.execPath, ['--import', import.meta.resolve('tsx'), '-e', ask], { cwd: folder, env: { ...process.env, VITEST: '', MAP_KEY: 'named' }, encoding: 'utf8' });
  expect(said.trim()).toBe('https://user.example named');
});
