import { execFileSync } from 'node:child_process';
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { afterAll, expect, test } from 'vitest';

const folder = mkdtempSync(join(tmpdir(), 'settings-'));
afterAll(() => rmSync(folder, { recursive: true }));

const ENV_TEXT = '\uFEFF# The servers\nUSER_SERVICE=https://user.example\nMAP_KEY=written\n';
test.each([
  ['UTF-8 with a BOM', Buffer.from(ENV_TEXT)],
  ['UTF-16 LE', Buffer.from(ENV_TEXT, 'utf16le')],
  ['UTF-16 BE', Buffer.from(ENV_TEXT, 'utf16le').swap16()],
])('a .env file in %s is read, and environment variables override it', (_, fileContent) => {
  writeFileSync(join(folder, '.env'), fileContent);
  const script = `import(${JSON.stringify(pathToFileURL('host/settings.ts'))}).then(({ setting }) => console.log(setting('USER_SERVICE'), setting('MAP_KEY')))`;
  const output = execFileSync(process.execPath, ['--import', import.meta.resolve('tsx'), '-e', script], {
    cwd: folder,
    env: { ...process.env, VITEST: '', MAP_KEY: 'named' },
    encoding: 'utf8',
  });
  expect(output.trim()).toBe('https://user.example named');
});
