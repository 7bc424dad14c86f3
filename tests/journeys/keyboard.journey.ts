import { expect, test } from 'vitest';
import { openApp } from './browser';

test('messages stay above the keyboard, which iPhones lay over the page', async () => {
  const page = await openApp();
  await page.getByRole('button', { name: '我的', exact: true }).tap();
  await page.getByRole('button', { name: '登录', exact: true }).tap();
  await page.getByPlaceholder('手机号').tap();
  const KEYBOARD_TOP_PX = 380;
  await page.evaluate(height => {
    Object.defineProperty(visualViewport, 'height', { value: height });
    visualViewport!.dispatchEvent(new Event('resize'));
  }, KEYBOARD_TOP_PX);
  await page.getByText('获取验证码').tap();
  const { y, height } = (await page.getByText('请输入正确的手机号').boundingBox())!;
  expect(y + height).toBeLessThan(KEYBOARD_TOP_PX);
});

test('the keyboard closes once a search is sent, as it would cover the results', async () => {
  const page = await openApp();
  const field = page.getByPlaceholder('搜索商户名/项目名');
  await field.fill('洗车');
  await field.press('Enter');
  await page.getByText('老陈汽修').last().waitFor();
  expect(await page.evaluate(() => document.activeElement?.tagName)).toBe('BODY');
});
