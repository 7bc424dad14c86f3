import { type ChildProcess, spawn } from 'node:child_process';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { afterAll, beforeAll, expect, inject, test } from 'vitest';
import { openApp } from './browser';

/** WeChat's server, to which each phone's code stands for a person of its own. */
const wechat = createServer((request, response) => {
  const { searchParams } = new URL(request.url!, 'http://wechat');
  const openid = searchParams.get('openid') ?? `wechat-${searchParams.get('code')}`;
  response.end(JSON.stringify({ openid, access_token: 'pass', headimgurl: '/image/logo.svg' }));
});

/** A host whose user service is real: to it, the one of the other journeys is. Nearly all else is missing. */
let host: ChildProcess;
let said = '';
let at = '';
beforeAll(async () => {
  await new Promise<void>(ready => { wechat.listen(0, '127.0.0.1', ready); });
  const WECHAT_SERVICE = `http://127.0.0.1:${(wechat.address() as AddressInfo).port}`;
  host = spawn(process.execPath, ['--import', 'tsx', 'host/main.ts'], {
    stdio: ['ignore', 'pipe', 'inherit'], env: { ...process.env, PORT: '0', USER_SERVICE: `${inject('address')}/user`, WECHAT_SERVICE, WECHAT_APP_ID: 'wx1', WECHAT_APP_SECRET: 'secret' },
  });
  at = await new Promise(resolve => host.stdout!.on('data', part => {
    said += String(part);
    const [address] = /http:\S+/.exec(said) ?? [];
    if (address) resolve(address);
  }));
});
afterAll(() => {
  host.kill();
  wechat.close();
});

test('for real users at a desk nothing is played: neither their phone nor WeChat', async () => {
  const page = await openApp({ outage: true, at, phone: { viewport: { width: 1200, height: 900 }, hasTouch: false, isMobile: false, geolocation: { latitude: 39.9, longitude: 116.41 } } });
  // The phone's own position, not that of the panel.
  await page.getByRole('button', { name: '北京市' }).waitFor();
  expect(await page.getByLabel('手机', { exact: true }).count()).toBe(0);
  await page.getByRole('button', { name: '我的', exact: true }).click();
  await page.getByRole('button', { name: '登录', exact: true }).waitFor();
  expect(await page.getByLabel('微信登录').count()).toBe(0);
  expect(said).toContain('No uploads of photos and videos: STORAGE_ENDPOINT, ');
});

/** A phone inside WeChat, whose person allows the login. */
async function logInByWeChat(person: string) {
  const page = await openApp({ outage: true, at, phone: { userAgent: 'Mozilla/5.0 (iPhone; CPU iPhone OS 17_0 like Mac OS X) AppleWebKit/605.1.15 MicroMessenger/8.0.50' } });
  await page.route('https://open.weixin.qq.com/**', route => {
    const asked = new URL(route.request().url()).searchParams;
    return route.fulfill({ status: 302, headers: { location: `${asked.get('redirect_uri')}?code=${person}&state=${asked.get('state')}` } });
  });
  await page.getByRole('button', { name: '我的', exact: true }).tap();
  await page.getByLabel('微信登录').tap();
  return page;
}

test('inside WeChat two phones log in as two people, and what can\'t be paid isn\'t', async () => {
  const known = await logInByWeChat('owner');
  await known.getByText('登录成功').waitFor();
  await known.getByRole('button', { name: '我的', exact: true }).tap();
  await known.getByText('林知夏').waitFor();

  // Nobody can say in the place of the payment app how a payment has ended.
  await known.getByRole('button', { name: '余额' }).tap();
  await known.getByText('充值', { exact: true }).tap();
  await known.getByPlaceholder('请输入5000以内的整数').fill('88');
  await known.getByText('立即充值').tap();
  await known.getByRole('button', { name: '确认付款' }).waitFor();
  expect(await known.getByRole('button', { name: '没有返回结果' }).count()).toBe(0);
  await known.getByRole('button', { name: '确认付款' }).tap();
  await known.getByText('支付失败').waitFor();

  const fresh = await logInByWeChat('somebody-new');
  await fresh.getByRole('button', { name: '确认绑定' }).waitFor();
  expect(new URL(fresh.url()).search).toBe('');
});
