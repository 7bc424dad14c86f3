import { expect, test } from 'vitest';
import { openApp, callControlApi } from './browser';

const OFFLINE_TITLE = '哎呀~网络中断了~';

/** The files are cached once the service worker controls the page. */
const isServiceWorkerReady = () => navigator.serviceWorker.controller !== null;

test('windows open during an outage and after it', async () => {
  const page = await openApp({ as: 'owner', allowsOffline: true });
  await page.waitForFunction(isServiceWorkerReady);
  await page.context().setOffline(true);
  await page.getByText(OFFLINE_TITLE).waitFor();
  await page.keyboard.press('Escape');
  await page.getByText(OFFLINE_TITLE).waitFor({ state: 'detached' });
  await page.getByRole('button', { name: '成都市' }).tap();
  await page.getByText('选择城市').waitFor();
  await page.keyboard.press('Escape');
  await page.context().setOffline(false);
  await page.getByRole('button', { name: '我的' }).tap();
  await page.getByText('我的车库').tap();
  await page.locator('.window').nth(1).getByText('川B5K718').waitFor();
});

test('the app starts offline, and recovers by itself once the network is back', async () => {
  const first = await openApp({ as: 'owner', allowsOffline: true });
  const context = first.context();
  await first.waitForFunction(isServiceWorkerReady);
  await context.setOffline(true);
  await first.getByText(OFFLINE_TITLE).waitFor();
  const address = first.url();
  await first.close();

  const second = await context.newPage();
  await second.goto(address);
  await second.getByText(OFFLINE_TITLE).waitFor();
  await context.setOffline(false);
  await second.getByText(OFFLINE_TITLE).waitFor({ state: 'detached' });
  await second.getByText('附近好店').waitFor();
  await second.close();

  const third = await context.newPage();
  await third.goto(address);
  await third.getByText('附近好店').waitFor();
  expect(await third.getByText(OFFLINE_TITLE).count()).toBe(0);
});

test('an offline start uses the last settings that the app got from the host', async () => {
  const page = await openApp({ allowsOffline: true });
  await page.waitForFunction(isServiceWorkerReady);
  const [serviceWorker] = page.context().serviceWorkers();
  await serviceWorker!.evaluate(() => {
    const originalFetch = fetch;
    globalThis.fetch = async (...args) => {
      const response = await originalFetch(...args);
      return new Response((await response.text()).replace('<html', '<html data-wechat="new"'), response);
    };
  });
  await page.reload();
  await page.context().setOffline(true);
  await page.reload();
  await page.getByText(OFFLINE_TITLE).waitFor();
  expect(await page.evaluate(() => document.documentElement.dataset.wechat)).toBe('new');
});

test('files that the cache cannot return are loaded from the network', async () => {
  const page = await openApp({ allowsOffline: true });
  await page.waitForFunction(isServiceWorkerReady);
  const [serviceWorker] = page.context().serviceWorkers();
  await serviceWorker!.evaluate(() => {
    Cache.prototype.match = () => Promise.reject(new Error('Internal error'));
  });
  await page.reload();
  await page.getByText('附近好店').waitFor();
});

test('a web page whose connection broke can be loaded again', async () => {
  const page = await openApp();
  await page.getByRole('button', { name: '我的', exact: true }).tap();
  // The browser logs an error.
  page.removeAllListeners('console');
  await callControlApi('failure', { kind: 'cut', path: 'userContract', times: 1 });
  await page.clock.install();
  await page.getByText('用户服务协议').tap();
  await page.getByText('加载中').waitFor();
  await page.clock.fastForward('00:10');
  await page.getByRole('button', { name: '重试' }).tap();
  await page.frameLocator('iframe').getByText('本协议由您与').waitFor();
  expect(await page.getByText('加载中').count()).toBe(0);
});
