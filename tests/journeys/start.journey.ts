import { expect, test } from 'vitest';
import { atRest, inNetwork, openApp, swipeLeft } from './browser';

test('the first start shows the intro and the agreement, and asks nothing else; the second goes straight to the home', async () => {
  const page = await openApp({ first: true });
  const agreement = page.frameLocator('.dialog-box iframe');
  await agreement.getByText('Mirelo养车用户服务协议').first().waitFor();
  await page.getByRole('button', { name: '隐私政策' }).tap();
  await agreement.getByText('Mirelo养车隐私协议').first().waitFor();
  await page.getByRole('button', { name: '同意', exact: true }).tap();
  for (let slide = 0; slide < 3; slide++) await swipeLeft(page.locator('.intro .van-swipe__track'));
  await page.getByAltText('立即体验').tap();
  await page.getByText('附近好店').waitFor();
  await page.reload();
  await page.getByText('附近好店').waitFor();
  expect(await page.locator('.intro, .dialog-box').count()).toBe(0);
});

test('a phone in the same network opens the app too', async () => {
  const page = await openApp({ at: inNetwork() });
  await page.getByText('附近好店').waitFor();
  expect(await page.evaluate(() => isSecureContext)).toBe(false);
});

test('every way back leads down to the start page and no further', async () => {
  const page = await openApp({ as: 'owner' });
  const title = page.getByText('选择城市');
  const open = async () => {
    await page.getByRole('button', { name: '成都市' }).tap();
    await title.waitFor();
    await page.waitForTimeout(400);
  };
  for (const goBack of [
    () => page.locator('.van-nav-bar__left').tap(),
    () => page.keyboard.press('Escape'),
    () => page.goBack(),
  ]) {
    await open();
    await goBack();
    await title.waitFor({ state: 'detached' });
  }
  await page.keyboard.press('Escape');
  await page.getByText('附近好店').waitFor();
});

test('a web page that wants the place of the whole app does not get it', async () => {
  const page = await openApp();
  page.removeAllListeners('console');
  await page.route('**/userContract.html', route => route.fulfill({ contentType: 'text/html', body: '<p id="said"></p><script>try { top.location = "/regions/1.json"; } catch { said.textContent = "refused"; }</script>' }));
  await page.getByRole('button', { name: '我的', exact: true }).tap();
  await page.getByRole('button', { name: '《Mirelo养车用户服务协议》' }).tap();
  await page.frameLocator('.web-frame').getByText('refused').waitFor();
  await page.getByText('Mirelo养车用户服务协议', { exact: true }).waitFor();
});

test('Escape leads back through a web page that has led on, and then closes its window', async () => {
  const page = await openApp();
  // Our own host has carried the first page, and not the second.
  await page.route('**/userContract.html*', async route => {
    if (route.request().url().includes('?')) return route.fulfill({ contentType: 'text/html', body: 'second' });
    const response = await route.fetch();
    await route.fulfill({ response, body: `<a href="?2">first</a>${await response.text()}` });
  });
  await page.getByRole('button', { name: '我的', exact: true }).tap();
  await page.getByRole('button', { name: '《Mirelo养车用户服务协议》' }).tap();
  const frame = page.frameLocator('.web-frame');
  // The screen takes taps once the window has come in.
  const title = page.getByText('Mirelo养车用户服务协议', { exact: true });
  await title.tap();
  await frame.getByText('first').tap();
  await frame.getByText('second').waitFor();
  await title.tap();
  await page.keyboard.press('Escape');
  await frame.getByText('first').waitFor();
  await page.keyboard.press('Escape');
  await title.waitFor({ state: 'detached' });
});

test('Escape also leads back where the finger has just tapped in the partner’s page itself', async () => {
  const page = await openApp({ as: 'owner' });
  for (const entry of ['服务', '充电', '扫码充电']) await page.getByText(entry, { exact: true }).tap();
  await page.getByLabel('编号').fill('CD-1001');
  await page.getByText('使用编号').tap();
  const frame = page.frameLocator('.web-frame');
  await frame.getByText('结束充电').waitFor();
  await atRest(page);
  await frame.getByText('结束充电').tap();
  await frame.getByText('充电已结束').waitFor();
  // The form was sent to its own address: going back there would show nothing.
  await page.keyboard.press('Escape');
  await page.locator('.web-frame').waitFor({ state: 'detached' });
});
