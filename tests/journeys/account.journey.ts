import { expect, test } from 'vitest';
import { openApp, callControlApi } from './browser';

test('a new user logs in by SMS, tops up the wallet, sees it after a reload, and logs out', async () => {
  const page = await openApp();
  await page.getByRole('button', { name: '我的', exact: true }).tap();
  // As autofill enters it.
  await page.getByPlaceholder('手机号').fill('+86 139 0000 0077');
  await page.getByText('获取验证码').tap();
  await page.getByText('验证码已发送').waitFor();
  const [sent] = await callControlApi<{ tel: string; code: string }[]>('sms');
  await page.getByPlaceholder('短信验证码').fill(sent!.code);
  await page.keyboard.press('Enter');
  await page.getByText('确认绑定').tap();
  await page.getByText('车友0077').waitFor();

  await page.getByRole('button', { name: '余额' }).tap();
  await page.getByText('充值', { exact: true }).tap();
  await page.getByPlaceholder('请输入5000以内的整数').fill('88.8');
  await page.getByText('立即充值').tap();
  await page.getByRole('button', { name: '确认付款' }).tap();
  await page.getByText('充值成功').waitFor();
  await page.getByRole('button', { name: '确定' }).tap();
  await page.reload();
  // The wallet comes back, above the tab from which it was opened.
  await page.locator('.van-nav-bar__left').tap();
  await page.getByRole('button', { name: '88.80 余额' }).waitFor();

  await page.getByRole('button', { name: '设置' }).tap();
  await page.getByText('退出账号').tap();
  await page.getByRole('button', { name: '确定' }).tap();
  await page.getByText('附近好店').waitFor();
  expect(await page.evaluate(() => localStorage.getItem('store/userGuid'))).toBeNull();
});

test('after another user has logged in in a second tab, the first tab no longer shows the old one', async () => {
  const page = await openApp({ as: 'owner' });
  await page.getByRole('button', { name: '我的', exact: true }).tap();
  await page.getByText('林知夏').waitFor();

  const secondTab = await page.context().newPage();
  await secondTab.goto(page.url());
  await secondTab.getByRole('button', { name: '我的', exact: true }).tap();
  await secondTab.getByRole('button', { name: '设置' }).tap();
  await secondTab.getByText('退出账号').tap();
  await secondTab.getByRole('button', { name: '确定' }).tap();
  await secondTab.getByText('附近好店').waitFor();
  await secondTab.getByRole('button', { name: '我的', exact: true }).tap();
  await secondTab.getByPlaceholder('手机号').fill('13800000003');
  await secondTab.getByText('密码登录').tap();
  await secondTab.getByPlaceholder('密码').fill('123456');
  await secondTab.getByRole('button', { name: '登录', exact: true }).tap();
  await secondTab.getByText('登录成功').waitFor();

  await page.getByText('林知夏').waitFor({ state: 'detached' });
});
