import { type ChildProcess, spawn } from 'node:child_process';
import { afterAll, beforeAll, expect, inject, test } from 'vitest';
import { openApp } from './browser';

/** A host whose user service is real: to it, the one of the other journeys is. All else is missing. */
let host: ChildProcess;
let said = '';
beforeAll(async () => {
  host = spawn(process.execPath, ['--import', 'tsx', 'host/main.ts'], {
    stdio: ['ignore', 'pipe', 'inherit'], env: { ...process.env, PORT: '18180', USER_SERVICE: `${inject('address')}/user` },
  });
  await new Promise<void>(resolve => host.stdout!.on('data', part => { said += String(part); if (said.includes('http://localhost')) resolve(); }));
});
afterAll(() => host.kill());

test('for real users at a desk nothing is played: not their phone, nor WeChat, nor an address', async () => {
  const page = await openApp({ outage: true, at: /http:\S+/.exec(said)![0], phone: { viewport: { width: 1200, height: 900 }, hasTouch: false, isMobile: false, geolocation: { latitude: 39.9, longitude: 116.41 } } });
  // The phone's own position, not that of the panel.
  await page.getByRole('button', { name: '北京市' }).waitFor();
  await page.getByText('附近好店').waitFor();
  expect(await page.getByLabel('手机', { exact: true }).count()).toBe(0);
  await page.getByRole('button', { name: '我的', exact: true }).click();
  await page.getByRole('button', { name: '登录', exact: true }).waitFor();
  expect(await page.getByLabel('微信登录').count()).toBe(0);
  expect(said).toContain('No uploads of photos and videos: STORAGE_ENDPOINT, ');
});
