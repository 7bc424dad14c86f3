/*
 * Runs the real host as a child process and uses the app as guests and as users who log in through
 * WeChat. The setup goes in order: the fake WeChat server must listen first, because its port goes
 * into the host's environment, and the host's own address is then read from what it prints. All
 * tests share this one host, its `url` and its collected `output`.
 */
import { type ChildProcess, spawn } from 'node:child_process';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, inject, test } from 'vitest';
import { openApp } from './browser';

/** Fake WeChat server: every login code belongs to another user. */
const wechat = createServer((request, response) => {
  const { searchParams } = new URL(request.url!, 'http://wechat');
  // A login code `owner` becomes the user `wechat-owner`; a request that already names an openid
  // gets the same one back.
  const openid = searchParams.get('openid') ?? `wechat-${searchParams.get('code')}`;
  response.end(JSON.stringify({ openid, access_token: 'pass', headimgurl: '/image/logo.svg' }));
});

/** Host with real users. Its user service is the other tests' stand-in; most other servers are missing. */
let host: ChildProcess;
/**
 * Collects everything the host prints, first to find its address and later to check its startup
 * message.
 */
let output = '';
let url = '';
beforeAll(async () => {
  await new Promise<void>(ready => {
    // Port 0 lets the system pick a free port, which is known only once the server listens.
    wechat.listen(0, '127.0.0.1', ready);
  });
  const WECHAT_SERVICE = `http://127.0.0.1:${(wechat.address() as AddressInfo).port}`;
  host = spawn(process.execPath, ['--import', 'tsx', 'host/main.ts'], {
    stdio: ['ignore', 'pipe', 'inherit'],
    env: {
      ...process.env,
      PORT: '0',
      USER_SERVICE: `${inject('address')}/user`,
      WECHAT_SERVICE,
      WECHAT_APP_ID: 'wx1',
      WECHAT_APP_SECRET: 'secret',
    },
  });
  // Output arrives in pieces, so the search covers all of it so far. The listener stays on after
  // the address is found, and further calls of `resolve` have no effect.
  url = await new Promise(resolve =>
    host.stdout!.on('data', part => {
      output += String(part);
      const [address] = /http:\S+/.exec(output) ?? [];
      if (address) resolve(address);
    }),
  );
});
// The child process and the listening server would otherwise outlive the tests.
afterAll(() => {
  host.kill();
  wechat.close();
});

test('with a real user service a computer shows neither the phone panel nor the WeChat login', async () => {
  const page = await openApp({
    allowsOffline: true,
    url,
    contextOptions: {
      viewport: { width: 1200, height: 900 },
      hasTouch: false,
      isMobile: false,
      geolocation: { latitude: 39.9, longitude: 116.41 },
    },
  });
  // The phone's own position, not that of the panel.
  await page.getByRole('button', { name: '北京市' }).waitFor();
  // `count` doesn't wait, so an absence is checked only after something else on the page has
  // appeared.
  expect(await page.getByLabel('手机', { exact: true }).count()).toBe(0);
  await page.getByRole('button', { name: '我的', exact: true }).click();
  await page.getByRole('button', { name: '登录', exact: true }).waitFor();
  expect(await page.getByLabel('微信登录').count()).toBe(0);
  expect(output).toMatch(/No uploads of photos and videos.*: STORAGE_ENDPOINT, /);
});

test('a phone keeps the cookie by which a load balancer leads it to the same host', async () => {
  const [cookie] = (await fetch(url)).headers.getSetCookie();
  // The cookie lasts 31536000 seconds, which is 365 days.
  expect(cookie).toMatch(/^phone=[\w-]{36}; Max-Age=31536000;/);
  // Sends back only the part before the first semicolon, the name and value, as a browser would. A
  // phone that already has the cookie must not get another.
  const laterStart = await fetch(`${url}/index.html`, { headers: { cookie: cookie!.split(';')[0]! } });
  expect(laterStart.headers.getSetCookie()).toEqual([]);
});

/** Logs in from WeChat's browser as this user, on the page that `openLogin` leads to. */
async function logInByWeChat(
  person: string,
  openLogin = (page: Page) => page.getByRole('button', { name: '我的', exact: true }).tap(),
) {
  const page = await openApp({
    allowsOffline: true,
    url,
    contextOptions: {
      userAgent: 'Mozilla/5.0 (iPhone; CPU iPhone OS 17_0 like Mac OS X) AppleWebKit/605.1.15 MicroMessenger/8.0.50',
    },
  });
  // Plays WeChat's login page: it redirects straight back with the person as the code and with the
  // state unchanged. For `owner` the app is opened with `?code=owner&state=…`, and the fake server
  // makes a user of that code.
  await page.route('https://open.weixin.qq.com/**', route => {
    const loginParams = new URL(route.request().url()).searchParams;
    return route.fulfill({
      status: 302,
      headers: { location: `${loginParams.get('redirect_uri')}?code=${person}&state=${loginParams.get('state')}` },
    });
  });
  // Runs before the init script is added, which affects only pages loaded later, so the delay hits
  // the app only when WeChat leads back to it.
  await openLogin(page);
  // The app that WeChat leads back to starts slowly.
  await page.addInitScript(() => {
    const { permissions } = navigator;
    // The original must stay bound to `permissions`, as browsers refuse to run such a method
    // without its object.
    const query = permissions.query.bind(permissions);
    permissions.query = async descriptor => {
      await new Promise(resolve => setTimeout(resolve, 500));
      return query(descriptor);
    };
  });
  await page.getByLabel('微信登录').tap();
  return page;
}

test('inside WeChat two phones log in as two users, and nobody can pay without a gateway', async () => {
  const knownUser = await logInByWeChat('owner');
  await knownUser.getByText('登录成功').waitFor();
  await knownUser.getByRole('button', { name: '我的', exact: true }).tap();
  await knownUser.getByText('林知夏').waitFor();

  await knownUser.getByRole('button', { name: '余额' }).tap();
  await knownUser.getByText('充值', { exact: true }).tap();
  await knownUser.getByPlaceholder('请输入5000以内的整数').fill('88');
  await knownUser.getByText('立即充值').tap();
  await knownUser.getByText('在线支付暂未开通').waitFor();

  const newUser = await logInByWeChat('somebody-new');
  await newUser.getByRole('button', { name: '确认绑定' }).waitFor();
  // The code and state that WeChat has added must be gone from the address after the login.
  expect(new URL(newUser.url()).search).toBe('');
});

test('a guest who taps goods in WeChat sees them after the login', async () => {
  // Here the login is reached by tapping goods as a guest, so the page after it must be those
  // goods and not the user's own page.
  const page = await logInByWeChat('owner', async guestPage => {
    await guestPage.getByRole('button', { name: '商城', exact: true }).tap();
    await guestPage.getByText('车载香薰 木质调').last().tap();
  });
  await page.getByText('立即购买').waitFor();
  await page.getByLabel('返回').first().tap();
  await page.getByRole('button', { name: '购物车', exact: true }).tap();
  await page.getByText('去结算').waitFor();
});
