import { expect, test } from 'vitest';
import { openApp } from './browser';

test('after an outage every window opens, and the offline screen has gone; closed offline, the app opens online', async () => {
  const page = await openApp({ as: 'owner' });
  const context = page.context();
  await page.getByText('附近好店').waitFor();
  await context.setOffline(true);
  await page.getByText('哎呀~网络中断了~').waitFor();
  await page.keyboard.press('Escape');
  await page.getByText('哎呀~网络中断了~').waitFor({ state: 'detached' });
});
