import { afterEach, beforeEach, expect, test, vi } from 'vitest';

beforeEach(() => vi.resetModules());
afterEach(() => vi.unstubAllEnvs());
const hostWith = async (settings: Record<string, string>) => {
  for (const [name, value] of Object.entries(settings)) vi.stubEnv(name, value);
  return (await import('./app')).app;
};
const USER_SERVICE = 'https://user.example';

test.each([
  ['answer at a desk', {}, 200, 200],
  ['answer no real user', { USER_SERVICE }, 404, 504],
  ['answer who tries out the real user service', { USER_SERVICE, STANDIN_CONTROL: 'yes' }, 200, 200],
])('the stand-ins %s', async (_, settings, control, map) => {
  const host = await hostWith(settings);
  const statusOf = async (path: string) => (await host.request(path)).status;
  expect([await statusOf('/standin/accounts'), await statusOf('/map/v3/geocode/regeo?location=113.26,23.13')]).toEqual([control, map]);
  expect(await statusOf('/reach/?format=json')).toBe(200);
});

test('nobody logs in with a number alone', async () => {
  const host = await hostWith({});
  const answer = await host.request('/user/razo51/My/sms_login', { method: 'POST', body: new URLSearchParams({ tel: '13800000001' }) });
  expect(await answer.json()).toMatchObject({ status: 201, msg: '验证码不正确' });
});
