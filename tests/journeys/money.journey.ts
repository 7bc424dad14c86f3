import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { loseResponses, openApp, callControlApi } from './browser';

const confirm = (page: Page) => page.getByRole('button', { name: '确定', exact: true }).click();

test('a recharge with a lost response can be retried and is charged once', async () => {
  const page = await openApp({ as: 'newcomer' });
  const recharge = async () => {
    await page.getByText('立即充值').tap();
    await page.getByRole('button', { name: '确认付款' }).tap();
  };
  await page.getByRole('button', { name: '我的', exact: true }).tap();
  await page.getByRole('button', { name: '余额' }).tap();
  await page.getByText('充值', { exact: true }).tap();
  await page.getByPlaceholder('请输入5000以内的整数').fill('88.8');
  await loseResponses(page, 'alipay/pay');
  await recharge();
  await page.getByText('可能已经付款').waitFor();
  await confirm(page);
  await callControlApi('failure', {});
  await recharge();
  await page.getByText('充值成功').waitFor();
  await confirm(page);
  await page.getByText('充值记录').tap();
  await page.getByText('+88.80').waitFor();
  expect(await page.getByText('+88.80').count()).toBe(1);
});

test.each(['cut', 'lost'] as const)('a wallet payment is charged once when its response is %s', async kind => {
  const page = await openApp({
    as: 'owner',
    contextOptions: { viewport: { width: 1000, height: 900 }, hasTouch: false, isMobile: false },
  });
  const pay = async () => {
    await page.getByRole('button', { name: '支付', exact: true }).click();
    await page.getByLabel('支付密码').waitFor();
    await page.keyboard.type('123456');
  };
  await page.getByRole('button', { name: '试一试支付' }).click();
  await page.getByText('钱包', { exact: true }).click();
  await loseResponses(page, 'Money/orderZovaPay', kind);
  await pay();
  if (kind === 'lost') {
    await page.getByText('可能已经付款').waitFor();
    await page.getByRole('button', { name: '查看明细' }).click();
    await page.getByText('演示订单 SHOP').waitFor();
    await page.keyboard.press('Escape');
    await callControlApi('failure', {});
    await pay();
  }
  await page.getByText('支付成功!').waitFor();
  await page.locator('.window').last().locator('.van-nav-bar__left').click();
  await page.getByRole('button', { name: '我的', exact: true }).click();
  await page.getByRole('button', { name: '2705.90 余额' }).waitFor();
});

test('the message about a wrong payment password covers nothing of the password box', async () => {
  const page = await openApp({
    as: 'owner',
    contextOptions: { viewport: { width: 1000, height: 900 }, hasTouch: false, isMobile: false },
  });
  await page.getByRole('button', { name: '试一试支付' }).click();
  await page.getByText('钱包', { exact: true }).click();
  await page.getByRole('button', { name: '支付', exact: true }).click();
  await page.getByLabel('支付密码').fill('000000');
  const message = (await page.locator('.dialog-toast').boundingBox())!;
  expect(message.y + message.height).toBeLessThan((await page.locator('.van-popup').boundingBox())!.y);
});

test('until the password box opens, the user can no longer change what the wallet pays', async () => {
  const page = await openApp({
    as: 'owner',
    contextOptions: { viewport: { width: 1000, height: 900 }, hasTouch: false, isMobile: false },
  });
  await page.getByRole('button', { name: '试一试支付' }).click();
  await page.getByText('钱包', { exact: true }).click();
  await callControlApi('failure', { kind: 'slow', path: 'My/issetpwd' });
  await page.getByRole('button', { name: '支付', exact: true }).click();
  await page.getByLabel('金额').click({ force: true, clickCount: 3 });
  await page.keyboard.type('99');
  await page.getByLabel('支付密码').fill('123456');
  await page.getByText('支付成功!').waitFor();
  await page.locator('.window').last().getByText('¥12.50').waitFor();
});

test('after a lost response a plan recharge is in every balance, and paying again asks first', async () => {
  const page = await openApp({ as: 'owner' });
  const recharge = async () => {
    await page.getByText('立即充值').first().tap();
    await page.getByText('99.9元', { exact: true }).tap();
    await page.getByRole('button', { name: '充值(99.9元)' }).tap();
  };
  await page.getByText('Sorbel互助').tap();
  await page.getByText('公示', { exact: true }).waitFor();
  await page.getByText('我的', { exact: true }).last().tap();
  await loseResponses(page, 'REPAIR/zova_pay');
  await recharge();
  await page.getByLabel('支付密码').fill('123456');
  await page.getByText('可能已经付款').waitFor();
  await page.getByRole('button', { name: '知道了' }).tap();
  await page.getByText('137.74元', { exact: true }).waitFor();
  await callControlApi('failure', {});
  await page.locator('.window').last().locator('.van-nav-bar__left').tap();
  await page.getByText('99.9元', { exact: true }).waitFor({ state: 'detached' });
  await page.getByText('余额:137.74元').waitFor();
  await recharge();
  await page.getByText('确定重新下单并付款').waitFor();
  await page.getByRole('button', { name: '取消', exact: true }).tap();
  await page.locator('.window').last().locator('.van-nav-bar__left').tap();
  await page.getByText('余额:137.74元').waitFor();
});

test('a repair share paid by Alipay shows as paid before the server knows, and is paid once', async () => {
  const page = await openApp({ as: 'owner' });
  const payments: string[] = [];
  page.on('request', request => {
    if (request.url().endsWith('/alipay/pay')) payments.push(request.url());
  });
  const top = page.locator('.window').last();
  await callControlApi('failure', { kind: 'late' });
  await page.getByText('Sorbel互助').tap();
  await page.getByText('公示', { exact: true }).waitFor();
  await page.getByText('我的', { exact: true }).last().tap();
  await page.getByText('我的保障').tap();
  await top.getByText('待支付', { exact: true }).tap();
  await top.getByText('待支付（114.00元）').tap();
  await top.getByText('支付宝', { exact: true }).tap();
  await top.getByRole('button', { name: '支付', exact: true }).tap();
  await page.getByRole('button', { name: '确认付款' }).tap();
  await top.getByText('已支付', { exact: true }).waitFor();
  expect(await top.getByRole('button', { name: '支付', exact: true }).count()).toBe(0);
  for (const shown of ['当前状态：', '保障中车辆']) {
    await top.locator('.van-nav-bar__left').tap();
    await top.getByText(shown).waitFor();
    await top.getByText('已支付', { exact: true }).first().waitFor();
    expect(await top.getByText('待支付').count()).toBe(0);
  }
  expect(payments).toHaveLength(1);
});

test('a voucher paid by Alipay appears once the server knows, and paying again asks first', async () => {
  const page = await openApp({ as: 'owner' });
  const pay = async () => {
    await page.getByRole('button', { name: '立即支付' }).tap();
    await page.getByRole('button', { name: '确定并购买' }).tap();
  };
  await page.getByRole('button', { name: '生活圈', exact: true }).tap();
  await page.getByText('巷口咖啡').tap();
  await page.getByText('咖啡单次体验').tap();
  await page.getByRole('button', { name: '购买', exact: true }).tap();
  await callControlApi('failure', { kind: 'late' });
  await pay();
  await page.getByRole('button', { name: '确认付款' }).tap();
  await page.getByText('正在等待支付结果').waitFor();
  await page.getByText('适用门店').waitFor();
  await page.locator('.van-nav-bar__left').last().tap();
  await page.getByRole('button', { name: '已支付' }).waitFor();
  await page.locator('.van-nav-bar__left').last().tap();
  await page.getByRole('button', { name: '购买', exact: true }).tap();
  await pay();
  await page.getByText('刚刚已支付').waitFor();
  await page.getByRole('button', { name: '取消', exact: true }).tap();
  for (let back = 0; back < 3; back++) await page.locator('.van-nav-bar__left').last().tap();
  await page.getByRole('button', { name: '订单', exact: true }).tap();
  await page.getByRole('button', { name: '服务订单列表' }).tap();
  await page.getByText('未使用').first().waitFor();
  expect(await page.getByText('未使用').count()).toBe(2);
});

test.each(['mall', 'voucher'])('an order of 0.00 (%s) is created and paid once', async goodsType => {
  const page = await openApp({ as: 'partner' });
  const requestNames: string[] = [];
  page.on('request', request => {
    if (/createOrder|project_order|orderZovaPay/i.test(request.url()))
      requestNames.push(request.url().split('/').at(-1)!);
  });
  if (goodsType === 'mall') {
    await page.getByRole('button', { name: '商城', exact: true }).tap();
    await page.getByText('全合成机油 5W-30 4L').first().tap();
    await page.getByRole('button', { name: '立即购买' }).tap();
    await page.getByRole('button', { name: '确定', exact: true }).tap();
    await page.getByText('1张可用').tap();
    await page.getByText('商城兑换券').tap();
    await page.getByRole('button', { name: '确定', exact: true }).tap();
    await page.getByText('¥0.00').waitFor();
    await page.getByRole('button', { name: /^去结算/ }).tap();
  } else {
    await page.getByRole('button', { name: '生活圈', exact: true }).tap();
    await page.getByText('巷口咖啡').tap();
    await page.getByText('咖啡单次体验').tap();
    await page.getByRole('button', { name: '购买', exact: true }).tap();
    await page.getByText('1张优惠券').tap();
    await page.getByText('商家兑换券').tap();
    await page.getByRole('button', { name: '立即支付' }).tap();
  }
  await page.getByRole('button', { name: '确定并购买' }).tap();
  await page.getByLabel('支付密码').fill('123456');
  await page.getByText(goodsType === 'mall' ? '支付成功!' : '适用门店').waitFor();
  expect(requestNames).toEqual([goodsType === 'mall' ? 'createOrder' : 'c_lifeProject_order', 'orderZovaPay']);
});
