/*
 * Opens three windows on top of each other and checks that a reload restores them in order and
 * that going back still works, while a fresh visit to the address shows only the start page.
 */
import { expect, test } from 'vitest';
import { openApp } from './browser';

test('the open windows come back after the phone has ended the app, but not at a new start', async () => {
  const page = await openApp({ as: 'owner' });
  const titles = page.locator('.window .van-nav-bar__title');
  for (const entry of ['服务', '充电', '天府软件园充电站']) await page.getByText(entry, { exact: true }).last().tap();
  const facilities = page.getByRole('heading', { name: '服务设施' });
  await facilities.waitFor();
  // Browsers load the app again in the same way.
  await page.reload();
  await facilities.waitFor();
  expect(await titles.allTextContents()).toEqual(['服务', '充电', '充电站详情']);
  await page.goBack();
  // Polls because the window may leave a moment after the history has changed.
  await expect.poll(() => titles.allTextContents()).toEqual(['服务', '充电']);

  await page.goto(page.url());
  await page.getByText('附近好店').waitFor();
  expect(await titles.count()).toBe(0);
});
