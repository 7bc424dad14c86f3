/*
 * Compares positions on screen before and after scrolling: the tab bar must not move, the rows
 * must, and the next tab must begin where the first one did.
 */
import { expect, test } from 'vitest';
import { waitUntilStill, openApp } from './browser';

test('tabs stay in place while their rows scroll, and the next tab starts at the top', async () => {
  const page = await openApp({ as: 'owner' });
  await page.getByRole('button', { name: '我的', exact: true }).tap();
  await page.getByText('优惠券').tap();
  const top = async (text: string) => (await page.getByText(text).first().boundingBox())!.y;
  await page.getByText('去使用').first().waitFor();
  await waitUntilStill(page);
  // Measured only after the window is still, since positions taken while it slides in would be
  // wrong.
  const before = await top('已使用(');
  const row = await top('机油保养抵扣券');
  await page.mouse.move(200, 600);
  await page.mouse.wheel(0, 300);
  await expect.poll(() => top('机油保养抵扣券')).toBe(row - 300);
  expect(await top('已使用(')).toBe(before);
  await page.getByText('已使用(').tap();
  await expect.poll(() => top('免单洗车券')).toBe(row);
});
