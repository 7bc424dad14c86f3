import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { loseAnswers, openApp, tell } from './browser';

async function openAddresses() {
  const page = await openApp({ as: 'owner' });
  await page.getByRole('button', { name: '我的', exact: true }).tap();
  await page.getByText('地址管理').tap();
  await page.getByText('删除').nth(1).waitFor();
  return page;
}
/** An impatient finger, which doesn't wait for what comes. */
async function tapTwice(page: Page, label: string) {
  const target = page.getByText(label, { exact: true }).first();
  await target.click({ trial: true });
  const { x, y, width, height } = (await target.boundingBox())!;
  const tap = () => page.touchscreen.tap(x + width / 2, y + height / 2);
  await tap();
  await page.waitForTimeout(120);
  await tap();
  await page.waitForTimeout(500);
}

test('the second of two quick taps does nothing to what has come under the finger meanwhile', async () => {
  const page = await openAddresses();
  await tapTwice(page, '删除');
  expect(await page.getByText('删除', { exact: true }).count()).toBe(1);
  await tapTwice(page, '添加新地址');
  expect(await page.getByText('请填写收货人姓名').count()).toBe(0);
});

test('after a lost answer the list shows what the server has, and another tap doesn’t do it twice', async () => {
  const page = await openAddresses();
  await loseAnswers(page, 'My/addrAdd');
  await page.getByText('添加新地址').tap();
  await page.getByPlaceholder('请填写收货人姓名').fill('林知夏');
  await page.getByPlaceholder('请填写联系电话').fill('13800000001');
  await page.getByPlaceholder('请输入详细地址信息').fill('锦江路 9 号');
  await page.getByText('保存').tap();
  await page.getByText('网络故障').waitFor();
  await tell('failure', {});
  await page.getByText('保存').tap();
  await page.getByText('保存').waitFor({ state: 'detached' });
  await page.getByText('锦江路 9 号').waitFor();
  expect(await page.getByText('锦江路 9 号').count()).toBe(1);
});
