import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { atRest, loseAnswers, openApp, tell } from './browser';

async function openAddresses() {
  const page = await openApp({ as: 'owner' });
  await page.getByRole('button', { name: '我的', exact: true }).tap();
  await page.getByText('地址管理').tap();
  await page.getByText('删除').nth(1).waitFor();
  return page;
}
/** An impatient finger, which doesn't wait for what comes. */
async function tapOn(page: Page, label: string, times = 2) {
  const target = page.getByText(label, { exact: true }).filter({ visible: true }).first();
  await target.click({ trial: true });
  const { x, y, width, height } = (await target.boundingBox())!;
  for (let left = times; left; left--) {
    await page.touchscreen.tap(x + width / 2, y + height / 2);
    await page.waitForTimeout(120);
  }
  await page.waitForTimeout(400);
}

test('the second of two quick taps does nothing to what has come under the finger meanwhile', async () => {
  const page = await openAddresses();
  await tapOn(page, '删除');
  expect(await page.getByText('删除', { exact: true }).count()).toBe(1);
  await tapOn(page, '添加新地址');
  expect(await page.getByText('请填写收货人姓名').count()).toBe(0);
});

test('what a quick finger has opened doesn’t close under it', async () => {
  const page = await openApp({ as: 'owner' });
  await page.getByRole('button', { name: '我的', exact: true }).tap();
  await page.getByText('林知夏').tap();
  await tapOn(page, '头像');
  await page.getByText('相机').click({ trial: true });
});

test('who goes on tapping under a signature doesn’t submit the contract that was beneath', async () => {
  const page = await openApp({ as: 'partner' });
  await page.getByText('违章、年审、救援').tap();
  await page.getByRole('button', { name: '确定' }).tap();
  await page.getByText('立即签名').tap();
  await atRest(page);
  await page.mouse.move(100, 200);
  await page.mouse.down();
  await page.mouse.move(200, 300);
  await page.mouse.up();
  await tapOn(page, '确定', 10);
  await page.getByText('提交', { exact: true }).click({ trial: true });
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
