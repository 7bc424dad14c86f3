/*
 * Checks that impatient fingers do no harm: double taps, taps during a slide, swipes right after a
 * page opens, and saving again after a lost answer. `tapRepeatedly` keeps hitting one fixed point
 * whatever appears there, and `createSwipe` sends raw touches without waiting for anything. The
 * tests then look at what is left on screen, such as the number of addresses or orders.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { waitUntilStill, loseResponses, openApp, callControlApi } from './browser';

async function openAddresses() {
  const page = await openApp({ as: 'owner' });
  await page.getByRole('button', { name: '我的', exact: true }).tap();
  await page.getByText('地址管理').tap();
  // A second entry shows that the list has loaded and that one remains after a deletion.
  await page.getByText('删除').nth(1).waitFor();
  return page;
}
/** Taps several times without waiting for the result. */
async function tapRepeatedly(page: Page, label: string, times = 2, pauseMs = 120) {
  const target = page.getByText(label, { exact: true }).filter({ visible: true }).first();
  // A trial click does everything but click: it waits until the target is visible, still and not
  // covered.
  await target.click({ trial: true });
  // The point is taken once, so later taps hit whatever lies there by then, as a finger would.
  const { x, y, width, height } = (await target.boundingBox())!;
  for (let i = 0; i < times; i++) {
    await page.touchscreen.tap(x + width / 2, y + height / 2);
    await page.waitForTimeout(pauseMs);
  }
  await page.waitForTimeout(400);
}

test('a double tap does not hit what has just appeared under the finger', async () => {
  const page = await openAddresses();
  await tapRepeatedly(page, '删除');
  await tapRepeatedly(page, '确定');
  // The second tap on the confirm button must not reach the remaining address.
  expect(await page.getByText('删除', { exact: true }).count()).toBe(1);
  await tapRepeatedly(page, '添加新地址');
  // A second tap that hit the save button of the new form would bring up this message. `getByText`
  // ignores placeholders, so the empty field with the same words doesn't count.
  expect(await page.getByText('请填写收货人姓名').count()).toBe(0);
});

test('a second tap half a second after a receipt is confirmed doesn’t touch the next order', async () => {
  const page = await openApp({ as: 'owner' });
  await page.getByRole('button', { name: '订单', exact: true }).tap();
  await page.getByText('待收货', { exact: true }).first().tap();
  const receipts = page.getByText('确认收货', { exact: true });
  await receipts.nth(1).waitFor();
  await receipts.first().tap();
  await tapRepeatedly(page, '确定', 2, 500);
  await receipts.nth(1).waitFor({ state: 'detached' });
  // The list falls from two open receipts to one; a tap that went through to the next order could
  // leave none.
  expect(await receipts.count()).toBe(1);
});

test('a sheet that a double tap has opened stays open', async () => {
  const page = await openApp({ as: 'owner' });
  await page.getByRole('button', { name: '我的', exact: true }).tap();
  await page.getByText('林知夏').tap();
  await tapRepeatedly(page, '头像');
  // Succeeds only if the sheet is still open and its entry can be tapped, without tapping it.
  await page.getByText('相机').click({ trial: true });
});

test('a double tap on the star adds a product to the favourites and does not remove it', async () => {
  const page = await openApp({ as: 'owner' });
  await page.getByRole('button', { name: '商城', exact: true }).tap();
  await page.getByText('车载香薰 木质调').last().tap();
  await waitUntilStill(page);
  await tapRepeatedly(page, '收藏');
  await page.getByText('已收藏', { exact: true }).waitFor();
  expect(await page.getByText('取消收藏').count()).toBe(0);
});

test('repeated taps on the confirm button of a signature do not submit the contract below', async () => {
  const page = await openApp({ as: 'partner' });
  await page.getByText('违章、年审、救援').tap();
  await page.getByRole('button', { name: '确定' }).tap();
  await page.getByText('立即签名').tap();
  await waitUntilStill(page);
  await page.mouse.move(100, 200);
  await page.mouse.down();
  await page.mouse.move(200, 300);
  await page.mouse.up();
  // Ten taps at intervals of 120 ms go on for over a second, well past the closing of the
  // signature board.
  await tapRepeatedly(page, '确定', 10);
  // The submit button is still there and free to tap, so none of the taps has submitted the
  // contract.
  await page.getByText('提交', { exact: true }).click({ trial: true });
});

test.each([
  // Kind of failure, expected message
  ['cut', '添加成功'],
  ['lost', '网络故障'],
] as const)('an address is saved once when its response is %s', async (kind, message) => {
  const page = await openAddresses();
  await loseResponses(page, 'My/addrAdd', kind);
  await page.getByText('添加新地址').tap();
  await page.getByPlaceholder('请填写收货人姓名').fill('林知夏');
  await page.getByPlaceholder('请填写联系电话').fill('13800000001');
  await page.getByPlaceholder('请选择所在地区').tap();
  for (const name of ['市辖区', '东城区', '东华门街道', '确定']) await page.getByText(name, { exact: true }).tap();
  await page.getByPlaceholder('请输入详细地址信息').fill('锦江路 9 号');
  await page.getByText('保存').tap();
  await page.getByText(message).waitFor();
  // After a lost response the form stays open and the user saves again. The failure is lifted
  // first so that this attempt gets its answer.
  if (kind === 'lost') {
    await callControlApi('failure', {});
    await page.getByText('保存').tap();
  }
  await page.getByText('保存').waitFor({ state: 'detached' });
  await page.getByText('锦江路 9 号').waitFor();
  // The first attempt may already have stored the address, so a second entry would mean that it
  // was saved twice.
  expect(await page.getByText('锦江路 9 号').count()).toBe(1);
});

test.each(['cut', 'lost'] as const)(
  'an address is deleted once, without an error message, when its response is %s',
  async kind => {
    const page = await openAddresses();
    await loseResponses(page, 'My/addrDel', kind);
    // Counted before the dialog opens, as its text could add to the matches.
    const before = await page.getByText('删除').count();
    await page.getByText('删除').first().tap();
    await page.getByRole('button', { name: '确定' }).tap();
    await page.getByText('删除成功').waitFor();
    // The success message contains the same word as the buttons, so only exact matches are
    // counted.
    expect([await page.getByText('删除', { exact: true }).count(), await page.getByText('网络故障').count()]).toEqual([
      before - 1,
      0,
    ]);
  },
);

/**
 * Sends touches through Chrome's DevTools protocol, because a swipe needs moves between start and
 * end. From 700 to 300 the moves go 680, 640 and so on down to 320, so the finger travels 380
 * pixels. The end of a touch carries no points.
 */
async function createSwipe(page: Page) {
  const phone = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    phone.send('Input.dispatchTouchEvent', { type, touchPoints });
  return async (x: number, from: number, to: number) => {
    await touch('touchStart', { x, y: from });
    for (let y = from - 20; y >= to; y -= 40) await touch('touchMove', { x, y });
    await touch('touchEnd');
  };
}

test('a page can be scrolled as soon as it opens, also with several swipes in a row', async () => {
  const page = await openApp({ as: 'owner' });
  const swipeUp = await createSwipe(page);
  // A locator is looked up at each use, so this means the window that is on top by then.
  const cities = page.locator('.window').last().locator('.page-scroll').last();
  const scrolled = () => cities.evaluate(({ scrollTop }) => scrollTop);
  await page.getByRole('button', { name: '成都市' }).tap();
  // Waits only until the title exists, not until the window is still, so the first swipe comes as
  // early as possible.
  await page.getByText('选择城市').waitFor({ state: 'attached' });
  let before = 0;
  for (const swipe of [1, 2]) {
    await swipeUp(200, 700, 300);
    await page.waitForTimeout(100);
    const now = await scrolled();
    // Each swipe must add more than 200 pixels of its own, so a second one that was swallowed
    // would fail here.
    expect(now, `swipe ${swipe}`).toBeGreaterThan(before + 200);
    before = now;
  }
});

test('the next picker can be turned as soon as it appears', async () => {
  const page = await openApp({ as: 'merchant' });
  for (const entry of ['服务', '更多服务', '预约保养', '到店时间', '下一步'])
    await page.getByText(entry, { exact: true }).tap();
  const minutes = page.locator('.van-picker-column').last();
  const swipeUp = await createSwipe(page);
  // The day picker has slid out; the button above is still blocked.
  await page.waitForTimeout(350);
  await swipeUp(290, 780, 680);
  // Polls because the column may still be turning after the finger has left it.
  await expect.poll(() => minutes.locator('[class*=selected]').textContent(), { timeout: 5000 }).not.toBe('00');
});

test('a double tap on the pay button leaves the focus in the password field', async () => {
  const page = await openApp({ as: 'owner' });
  await page.getByText('Sorbel互助').tap();
  await page.getByText('公示', { exact: true }).waitFor();
  await page.getByText('我的', { exact: true }).last().tap();
  await page.getByText('立即充值').first().tap();
  await page.getByText('99.9元', { exact: true }).tap();
  await tapRepeatedly(page, '充值(99.9元)');
  // The second tap lands after the password field has appeared and must not take the focus from
  // it.
  expect(await page.getByLabel('支付密码').evaluate(field => field === document.activeElement)).toBe(true);
});
