import { expect, test } from 'vitest';
import { openApp } from './browser';

test.each([
  ['lies over the page', 0],
  ['pushes the page up, too', 400],
])('messages and questions stay in sight while the keyboard of an iPhone %s', async (_, hiddenAbove) => {
  const page = await openApp();
  await page.getByRole('button', { name: '我的', exact: true }).tap();
  await page.getByRole('button', { name: '登录', exact: true }).tap();
  await page.getByPlaceholder('手机号').tap();
  const VISIBLE_PX = 380;
  await page.evaluate(
    ([height, offsetTop]) => {
      for (const [name, value] of Object.entries({ height, offsetTop }))
        Object.defineProperty(visualViewport, name, { value });
      // On some iPhones it shrinks with the view.
      innerHeight = height!;
      visualViewport!.dispatchEvent(new Event('resize'));
    },
    [VISIBLE_PX, hiddenAbove],
  );
  const expectInSight = async (text: string) => {
    const { y, height } = (await page.getByText(text, { exact: true }).boundingBox())!;
    expect(y).toBeGreaterThan(hiddenAbove);
    expect(y + height).toBeLessThan(hiddenAbove + VISIBLE_PX);
  };
  await page.getByText('获取验证码').tap();
  await expectInSight('请输入正确的手机号');
  await page.getByText('联系客服').tap();
  await expectInSight('拨打电话');
  await expectInSight('呼叫');
});

test('the keyboard closes once a search or a route is sent, as it would cover the answer', async () => {
  const page = await openApp({ as: 'owner' });
  const getFocused = () => page.evaluate(() => document.activeElement?.tagName);
  const search = page.getByPlaceholder('搜索商户名/项目名');
  await search.fill('洗车');
  await search.press('Enter');
  await page.getByText('老陈汽修').last().waitFor();
  expect(await getFocused()).not.toBe('INPUT');

  await page.goto(page.url());
  for (const entry of ['服务', '出行']) await page.getByText(entry, { exact: true }).tap();
  await page.getByRole('button', { name: '出行', expanded: false }).tap();
  await page.getByText('导航', { exact: true }).tap();
  const destination = page.getByPlaceholder('请输入目的地');
  await destination.fill('没有这个地方');
  await destination.press('Enter');
  await page.getByText('查询不到该地址的具体位置').waitFor();
  expect(await getFocused()).not.toBe('INPUT');
});
