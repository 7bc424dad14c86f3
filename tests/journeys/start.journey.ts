/*
 * Covers how the app starts and how its windows close: by its own button, the browser's back,
 * Escape, or a page inside a frame. Several tests replace the framed page's content through a
 * route, which has to be set before the window with the frame opens. Many steps wait for the
 * sliding to end before they tap or measure.
 */
import { expect, test } from 'vitest';
import { waitUntilStill, getNetworkUrl, openApp, swipeLeft } from './browser';

test('the first start shows the agreement and the intro, the second only the home page', async () => {
  const page = await openApp({ isFirstStart: true });
  const agreement = page.frameLocator('.dialog-box iframe');
  await agreement.getByText('Mirelo养车用户服务协议').first().waitFor();
  await page.getByRole('button', { name: '隐私政策' }).tap();
  await agreement.getByText('Mirelo养车隐私协议').first().waitFor();
  await page.getByRole('button', { name: '同意', exact: true }).tap();
  // `.intro` is left by a picture on its last slide, which three swipes bring into view.
  for (let slide = 0; slide < 3; slide++) await swipeLeft(page.locator('.intro .van-swipe__track'));
  await page.getByAltText('立即体验').tap();
  await page.getByText('附近好店').waitFor();
  await page.reload();
  await page.getByText('附近好店').waitFor();
  // `count` doesn't wait, so the home page has to be there before the absence is checked.
  expect(await page.locator('.intro, .dialog-box').count()).toBe(0);
});

test('another device in the network can open the app over plain http', async () => {
  const page = await openApp({ url: getNetworkUrl() });
  await page.getByText('附近好店').waitFor();
  // Proves that the test really runs without a secure context, where browsers withhold some of
  // their functions.
  expect(await page.evaluate(() => isSecureContext)).toBe(false);
});

test('header button, browser back and Escape close a window; Escape never closes the start page', async () => {
  const page = await openApp({ as: 'owner' });
  const title = page.getByText('选择城市');
  const open = async () => {
    await page.getByRole('button', { name: '成都市' }).tap();
    await title.waitFor();
    // The title can be visible before the window has finished sliding in.
    await page.waitForTimeout(400);
  };
  // All three ways run in the same session, so each must also leave the app able to open the
  // window again.
  for (const goBack of [
    () => page.locator('.van-nav-bar__left').tap(),
    () => page.keyboard.press('Escape'),
    () => page.goBack(),
  ]) {
    await open();
    await goBack();
    await title.waitFor({ state: 'detached' });
  }
  // No window is left to close now, and the start page must survive the key.
  await page.keyboard.press('Escape');
  await page.getByText('附近好店').waitFor();
});

test('a window that the browser has slid away does not slide again', async () => {
  const page = await openApp({ as: 'owner' });
  const title = page.getByText('选择城市');
  await page.getByRole('button', { name: '成都市' }).tap();
  await title.waitFor();
  await waitUntilStill(page);
  await page.evaluate(() => {
    // Makes every later `popstate` event claim that the browser has already animated the change.
    // It is set only after the window has slid in as usual.
    Object.defineProperty(PopStateEvent.prototype, 'hasUAVisualTransition', { value: true });
    // `transitionrun` fires as soon as a transition is created and bubbles up to the window, so
    // any slide leaves its property name in the page as text.
    addEventListener('transitionrun', ({ propertyName }) => document.body.append(`slides: ${propertyName}`));
  });
  await page.goBack();
  await title.waitFor({ state: 'detached' });
  expect(await page.getByText('slides: transform').count()).toBe(0);
});

test('a web page in a frame cannot replace the whole app', async () => {
  const page = await openApp();
  // The browser reports the blocked navigation on the console, which is expected here.
  page.removeAllListeners('console');
  // The script in this page tries to navigate the top window. If that throws, it writes the word
  // into the paragraph, which is reachable as `said` through its id.
  await page.route('**/userContract.html', route =>
    route.fulfill({
      contentType: 'text/html',
      body: '<p id="said"></p><script>try { top.location = "/regions/1.json"; } catch { said.textContent = "refused"; }</script>',
    }),
  );
  await page.getByRole('button', { name: '我的', exact: true }).tap();
  await page.getByRole('button', { name: '《Mirelo养车用户服务协议》' }).tap();
  await page.frameLocator('.web-frame').getByText('refused').waitFor();
  await page.getByText('Mirelo养车用户服务协议', { exact: true }).waitFor();
});

test('Escape goes back inside a web page first, and then closes its window', async () => {
  const page = await openApp();
  // Only the first page contains the host's script.
  await page.route('**/userContract.html*', async route => {
    // The link added below leads to the same address with `?2`, so the query tells the two pages
    // apart. The first keeps the host's real content behind the link.
    if (route.request().url().includes('?')) return route.fulfill({ contentType: 'text/html', body: 'second' });
    const response = await route.fetch();
    await route.fulfill({ response, body: `<a href="?2">first</a>${await response.text()}` });
  });
  await page.getByRole('button', { name: '我的', exact: true }).tap();
  await page.getByRole('button', { name: '《Mirelo养车用户服务协议》' }).tap();
  const frame = page.frameLocator('.web-frame');
  // Taps work once the window has slid in.
  const title = page.getByText('Mirelo养车用户服务协议', { exact: true });
  await title.tap();
  await frame.getByText('first').tap();
  await frame.getByText('second').waitFor();
  // Until then a report could still be the second page's.
  await page.waitForTimeout(1000);
  // Takes the focus out of the frame, so that Escape reaches the app and not the second page,
  // which has no script to report it.
  await title.tap();
  await page.keyboard.press('Escape');
  // The first Escape may only go back within the frame; the window closes with the second.
  await frame.getByText('first').waitFor();
  await page.keyboard.press('Escape');
  await title.waitFor({ state: 'detached' });
});

test('Escape closes the page of a charging provider even when the focus is inside its frame', async () => {
  const page = await openApp({ as: 'owner' });
  for (const entry of ['服务', '充电', '扫码充电']) await page.getByText(entry, { exact: true }).tap();
  await page.getByLabel('编号').fill('CD-1001');
  await page.getByText('使用编号').tap();
  const frame = page.frameLocator('.web-frame');
  await frame.getByText('结束充电').waitFor();
  await waitUntilStill(page);
  // This tap also puts the focus inside the frame, so the key below is pressed there.
  await frame.getByText('结束充电').tap();
  await frame.getByText('充电已结束').waitFor();
  // The form was posted to its own URL, so going back there shows nothing.
  await page.keyboard.press('Escape');
  await page.locator('.web-frame').waitFor({ state: 'detached' });
});
