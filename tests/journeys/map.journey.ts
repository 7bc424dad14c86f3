import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { waitUntilStill, getNetworkUrl, openApp } from './browser';

async function choosePump(page: Page) {
  await page
    .getByTitle(/加油站$/)
    .first()
    .click();
  await page.getByText('2号枪').click();
  await page.getByText('确定').click();
}

test('a user finds a fuel station on the map and pays at its pump', async () => {
  const page = await openApp({ as: 'owner' });
  await page.getByText('附近加油站').tap();
  const stations = page.getByTitle(/加油站$/);
  await stations.first().waitFor();
  // The map draws those in view, of 38.
  expect(await stations.count()).toBeLessThan(20);
  const shown = await stations.evaluateAll(
    markers =>
      markers.filter(marker => {
        const { left, top } = marker.getBoundingClientRect();
        return left > 0 && left < innerWidth && top > 46 && top < 446;
      }).length,
  );
  expect(shown).toBeGreaterThan(3);
  await choosePump(page);
  // An iframe can't open a payment app, so the page opens in a new tab.
  async function pay(button: string, ending: string) {
    const opened = page.waitForEvent('popup');
    await page.getByText(button).tap();
    const tab = await opened;
    await tab.getByText(ending).tap();
    await tab.getByText('去支付').tap();
    await tab.getByText('正在打开微信支付').waitFor();
    const seen = page.waitForResponse(/platformOrderInfo/);
    await tab.close();
    await seen;
  }
  await pay('去支付', '取消支付');
  await page.getByText('正在等待支付结果').waitFor();
  // After 30 s the app stops waiting.
  await page.clock.setSystemTime(Date.now() + 30_000);
  await page.getByText('未支付').waitFor();
  await pay('重新支付', '支付成功');
  await page.getByText('请查看订单，确认是否支付完成').waitFor();
});

test('over plain http, as from another device in the network, the payment page for fuel opens too', async () => {
  const page = await openApp({ as: 'owner', url: getNetworkUrl() });
  await page.getByText('附近加油站').tap();
  await choosePump(page);
  const opened = page.waitForEvent('popup');
  await page.getByText('去支付').tap();
  await (await opened).getByText('支付成功').waitFor();
});

test('on a computer fuel is paid in a frame, and one step back leaves its pages', async () => {
  const page = await openApp({
    as: 'owner',
    contextOptions: { viewport: { width: 1000, height: 900 }, hasTouch: false, isMobile: false },
  });
  await page.getByText('附近加油站').click();
  await page.getByRole('button', { name: '允许', exact: true }).click();
  await choosePump(page);
  const pay = page.frameLocator('iframe').getByText('去支付');
  await pay.waitFor();
  await waitUntilStill(page);
  await pay.click();
  await page.getByText('查看我的订单').click();
  const paid = page.getByText('¥188.28');
  await paid.waitFor();
  // The fuel platform's pages have added entries to the history.
  await page.goBack();
  await paid.waitFor({ state: 'detached' });
});
