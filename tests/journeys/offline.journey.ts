import { expect, test } from 'vitest';
import { openApp, tell } from './browser';

const lost = '哎呀~网络中断了~';

/** The built files are on the phone once their keeper answers for the page. */
const filesAreKept = () => navigator.serviceWorker.controller !== null;

test('in an outage and after it every window opens, and the offline screen goes by itself', async () => {
  const page = await openApp({ as: 'owner', outage: true });
  await page.waitForFunction(filesAreKept);
  await page.context().setOffline(true);
  await page.getByText(lost).waitFor();
  await page.keyboard.press('Escape');
  await page.getByText(lost).waitFor({ state: 'detached' });
  await page.getByRole('button', { name: '成都市' }).tap();
  await page.getByText('选择城市').waitFor();
  await page.keyboard.press('Escape');
  await page.context().setOffline(false);
  await page.getByRole('button', { name: '我的' }).tap();
  await page.getByText('我的车库').tap();
  await page.locator('.window').nth(1).getByText('川B5K718').waitFor();
});

test('closed offline, the app starts offline too, and is itself again once the network is back', async () => {
  const first = await openApp({ as: 'owner', outage: true });
  const context = first.context();
  await first.waitForFunction(filesAreKept);
  await context.setOffline(true);
  await first.getByText(lost).waitFor();
  const address = first.url();
  await first.close();

  const second = await context.newPage();
  await second.goto(address);
  await second.getByText(lost).waitFor();
  await context.setOffline(false);
  await second.getByText(lost).waitFor({ state: 'detached' });
  await second.getByText('附近好店').waitFor();
  await second.close();

  const third = await context.newPage();
  await third.goto(address);
  await third.getByText('附近好店').waitFor();
  expect(await third.getByText(lost).count()).toBe(0);
});

test('started offline, the app goes by the settings that the host had last', async () => {
  const page = await openApp({ outage: true });
  await page.waitForFunction(filesAreKept);
  const [keeper] = page.context().serviceWorkers();
  await keeper!.evaluate(() => {
    const ask = fetch;
    globalThis.fetch = async (...asked) => {
      const answer = await ask(...asked);
      return new Response((await answer.text()).replace('<html', '<html data-wechat="new"'), answer);
    };
  });
  await page.reload();
  await page.context().setOffline(true);
  await page.reload();
  await page.getByText(lost).waitFor();
  expect(await page.evaluate(() => document.documentElement.dataset.wechat)).toBe('new');
});

test('files that the phone can no longer read come from the network', async () => {
  const page = await openApp({ outage: true });
  await page.waitForFunction(filesAreKept);
  const [keeper] = page.context().serviceWorkers();
  await keeper!.evaluate(() => { Cache.prototype.match = () => Promise.reject(new Error('Internal error')); });
  await page.reload();
  await page.getByText('附近好店').waitFor();
});

test('a web page whose line has broken can be loaded again', async () => {
  const page = await openApp();
  await page.getByRole('button', { name: '我的', exact: true }).tap();
  // The browser complains of it.
  page.removeAllListeners('console');
  await tell('failure', { kind: 'cut', path: 'userContract', times: 1 });
  await page.clock.install();
  await page.getByText('用户服务协议').tap();
  await page.getByText('加载中').waitFor();
  await page.clock.fastForward('00:10');
  await page.getByRole('button', { name: '重试' }).tap();
  await page.frameLocator('iframe').getByText('本协议由您与').waitFor();
  expect(await page.getByText('加载中').count()).toBe(0);
});
