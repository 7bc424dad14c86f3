import { expect, test } from 'vitest';
import { atRest, openApp } from './browser';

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
  await stations.first().tap();
  await page.getByText('2号枪').tap();
  await page.getByText('确定').tap();
  const pay = page.frameLocator('iframe').getByText('去支付');
  await pay.waitFor();
  await atRest(page);
  await pay.tap();
  await page.getByText('查看我的订单').tap();
  const paid = page.getByText('￥188.28');
  await paid.waitFor();
  // The partner's pages have made steps of their own in the browser.
  await page.goBack();
  await paid.waitFor({ state: 'detached' });
});
