import { afterEach, expect, test, vi } from 'vitest';

afterEach(() => vi.unstubAllEnvs());

test.each([
  ['while all servers are stand-ins', {}, 200],
  ['never beside a real server', { USER_SERVICE: 'https://user.example' }, 404],
  ['unless it is asked for', { USER_SERVICE: 'https://user.example', STANDIN_CONTROL: 'yes' }, 200],
])('the stand-ins can be controlled %s', async (_, settings, status) => {
  for (const [name, value] of Object.entries(settings)) vi.stubEnv(name, value);
  vi.resetModules();
  const { app } = await import('./app');
  expect((await app.request('/standin/accounts')).status).toBe(status);
});
