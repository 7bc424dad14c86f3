/*
 * Covers the bargain from sharing to payment, first through the pages and then for the red packet
 * rule alone. The page tests start at the bargain or directly at its order page, and check the
 * shown total, the bills, the balances and the order against each other. Failures are limited with
 * `times`, so that a second try gets through. The last test calls `useRedPacketDiscount` without a
 * page and changes its limits through a ref.
 */
import { screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { ref } from 'vue';
import { dialog } from '@/engine/dialogs';
import { windows } from '@/engine/windows';
import { settings } from '@/widget/script/settings';
import { setServerFailure } from '../../../../standin/failure';
import { orders } from '../../../../standin/mall/orders';
import { calculateBalance, bills } from '../../../../standin/money';
import { getDemoUser } from '../../../../standin/world';
import { answerDialogOfKind, expectToast, pressButton, waitForRequests } from '../../../../tests/actions';
import { startApp } from '../../../../tests/start-app';
import { useRedPacketDiscount } from './red-packet-discount';

/**
 * Gives undefined while the bar isn't rendered, so callers can wait for the amount.
 */
const getShownTotal = () => document.querySelector('.bar-bottom .price')?.textContent;

test.each([
  ['支付宝', '支付宝'],
  ['微信', '微信支付'],
  ['钱包', ''],
])('the user shares a bargain, gets a lower price, and pays with red packets and %s', async (way, paymentApp) => {
  const owner = getDemoUser('owner');
  // Read before paying, since the red packets that were used are taken from this balance.
  const red = calculateBalance(owner, 'red');
  const user = startApp('hd-kanJia');
  await pressButton(user, '分享给好友砍价');
  await answerDialogOfKind('sheet', 0);
  await vi.waitUntil(() => dialog.value?.text?.includes('/weixin/kjIndex.html?fqGuid=user-owner&kanGuid=kan-1'));
  await answerDialogOfKind('app', '分享成功');
  await pressButton(user, '立即购买');
  // The price is 269.00 before the discount. The first 1000 red packets take off 10 yuan, which
  // leaves 259.00, and one step of 100 more takes off another yuan.
  await vi.waitFor(() => expect(getShownTotal()).toBe('¥259.00'));
  await pressButton(user, '增加');
  expect(getShownTotal()).toBe('¥258.00');

  await user.click(await screen.findByText(way));
  await pressButton(user, '去结算（1）');
  // An empty name stands for the wallet, which asks for the payment password instead of opening an
  // app.
  if (paymentApp) {
    await answerDialogOfKind('dialog', '确定并购买');
    await answerDialogOfKind('app', '确认付款');
  } else await user.type(await screen.findByLabelText('支付密码'), '123456');
  await screen.findByText('支付成功!');
  expect(bills.filter(bill => bill.name === '高清行车记录仪').map(({ isPaid, amount }) => [isPaid, amount])).toEqual([
    [true, '258.00'],
  ]);
  // 1100 red packets at 100 to a yuan make 11.00, the same amount as in the order below.
  expect(red.minus(calculateBalance(owner, 'red')).toFixed(2)).toBe('11.00');
  expect(orders[0]).toMatchObject({ payment: '258.00', red: '11.00' });
  expect(windows.map(({ name }) => name)).not.toContain('page1');
});

test('a bargain that friends could not open is not started', async () => {
  const { shareHost } = settings;
  // Friends would have no address to open the bargain at, so the page has to refuse before
  // sharing.
  settings.shareHost = '';
  const user = startApp('hd-kanJia');
  await pressButton(user, '分享给好友砍价');
  await expectToast('砍价暂未开通');
  // `settings` is shared with the tests that follow, so the host is put back.
  settings.shareHost = shareHost;
});

test('a bargain shows as paid although the reply to the payment is lost', async () => {
  setServerFailure({ kind: 'lost', path: 'alipay/pay', times: 1 });
  const user = startApp('hd-kanjia-order');
  await user.click(await screen.findByText('支付宝'));
  // In the first round the reply is lost and a dialog has to be answered. The second round repeats
  // the same steps and reaches the success page.
  for (const isLost of [true, false]) {
    await pressButton(user, '去结算（1）');
    await answerDialogOfKind('dialog', '确定并购买');
    await answerDialogOfKind('app', '确认付款');
    if (isLost) await answerDialogOfKind('dialog', '确定');
  }
  await screen.findByText('支付成功!');
  // All bills are compared: two rounds leave a single one, so the user isn't charged twice.
  expect(bills.map(({ payWay, isPaid }) => [payWay, isPaid])).toEqual([['ALIPAY', true]]);
});

test('the addresses and the wallet can be loaded again if they fail to load', async () => {
  setServerFailure({ kind: 'silent', path: 'addrList', times: 1 });
  const user = startApp('hd-kanjia-order');
  const again = await screen.findByText('加载失败，点击重试');
  // Set before the retry, so that the addresses load this time but the wallet fails. Each of the
  // two needs its own retry.
  setServerFailure({ kind: 'refused', path: 'walletMoney', times: 1 });
  await user.click(again);
  await user.click(await screen.findByText('点击重试'));
  await vi.waitFor(() => expect(getShownTotal()).toBe('¥274.00'));
});

test("imported goods can't be ordered without a name and an ID number", async () => {
  const user = startApp('hd-kanjia-order', { as: 'partner' });
  await pressButton(user, '去结算（1）');
  await screen.findByText('进口商品需要填写真实身份信息');
});

test("a bargain can't be ordered without an address", async () => {
  startApp('hd-kanjia-order', { as: 'merchant' });
  await screen.findByText('请添加收货地址');
  // Without this wait, the button could be missing only because the page is still loading.
  await waitForRequests();
  expect(screen.queryByText(/去结算/)).toBeNull();
});

test('red packets are used from 1000 on in steps of 100, up to the allowed amount', () => {
  // The smallest limit counts: 1550 allowed, 5000 owned, 9900 for the price. Rounded down to a
  // full step, that makes 1500.
  const limits = ref({ price: '99', ownedYuan: '50.00', maxRedPackets: 1550 });
  const { usedCount, totalYuan, canUseRedPackets, increase, decrease } = useRedPacketDiscount(limits);
  const seen = [usedCount.value];
  for (const step of [increase, increase, increase, increase, increase, increase]) {
    step();
    seen.push(usedCount.value);
  }
  // Five steps lead from 1000 to 1500, and the sixth changes nothing.
  expect(seen).toEqual([1000, 1100, 1200, 1300, 1400, 1500, 1500]);
  limits.value = { price: '99', ownedYuan: '50.00', maxRedPackets: 1200 };
  // The 1500 chosen before are cut to the new maximum of 1200, and 99 minus 12 leaves 87.
  expect([usedCount.value, totalYuan.value]).toEqual([1200, 87]);
  // Goes to 1100, then 1000, then straight to 0, since fewer than 1000 can't be used.
  for (const step of [decrease, decrease, decrease]) step();
  expect(usedCount.value).toBe(0);
  increase();
  expect(usedCount.value).toBe(1000);
  // 9.50 yuan are 950 red packets, rounded down to 900. That is below the minimum, so none are
  // used and the full price remains.
  limits.value = { price: '99', ownedYuan: '9.50', maxRedPackets: 1200 };
  expect([canUseRedPackets.value, totalYuan.value]).toEqual([false, 99]);
});
