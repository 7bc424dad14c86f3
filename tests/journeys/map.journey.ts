import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { atRest, inNetwork, openApp } from './browser';

async function choosePump(page: Page) {
  await page.getByTitle(/加油站$/).first().click();
  await page.getByText('2号枪').click();
  await page.getByText('确定').click();
}

test('a station near the user is found on the map, and the fuel is paid at its pump', async () => {
  const page = await openApp({ as: 'owner' });
  await page.getByText('附近加油站').tap();
  const stations = page.getByTitle(/加油站$/);
  await stations.first().waitFor();
  expect(await stations.count()).toBe(38);
  const shown = await stations.evaluateAll(markers => markers.filter(marker => {
    const { left, top } = marker.getBoundingClientRect();
    return left > 0 && left < innerWidth && top > 46 && top < 446;
  }).length);
  expect(shown).toBeGreaterThan(3);
  await choosePump(page);
  // No frame may open a payment app, so the pay page has a tab of its own.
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
  // Half a minute later nobody waits for it any more.
  await page.clock.setSystemTime(Date.now() + 30_000);
  await page.getByText('未支付').waitFor();
  await pay('重新支付', '支付成功');
  await page.getByText('请查看订单，确认是否支付完成').waitFor();
});

test('over plain http, as on another device in the network, the fuel can be paid too', async () => {
  const page = await openApp({ as: 'owner', at: inNetwork() });
  await page.getByText('附近加油站').tap();
  await choosePump(page);
  const opened = page.waitForEvent('popup');
  await page.getByText('去支付').tap();
  await (await opened).getByText('支付成功').waitFor();
});

test('at a desk the fuel is paid in a frame, whose steps are none of the app’s', async () => {
  const page = await openApp({ as: 'owner', phone: { viewport: { width: 1000, height: 900 }, hasTouch: false, isMobile: false } });
  await page.getByText('附近加油站').click();
  await page.getByRole('button', { name: '允许', exact: true }).click();
  await choosePump(page);
  const pay = page.frameLocator('iframe').getByText('去支付');
  await pay.waitFor();
  await atRest(page);
  await pay.click();
  await page.getByText('查看我的订单').click();
  const paid = page.getByText('￥188.28');
  await paid.waitFor();
  // The partner's pages have made steps of their own in the browser.
  await page.goBack();
  await paid.waitFor({ state: 'detached' });
});
