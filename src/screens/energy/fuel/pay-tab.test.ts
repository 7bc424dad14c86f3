import { expect, test, vi } from 'vitest';
import { sendEvent } from '@/engine/events';
import type * as Phone from '@/engine/phone';
import { store } from '@/engine/store';
import { closeWin, openWin } from '@/engine/windows';
import { setServerFailure } from '../../../../standin/failure';
import { joinWindowNames, waitForText, tap, getTopWindowQueries, waitForRequests } from '../../../../tests/actions';
import { getRequests } from '../../../../tests/requests';
import { startApp } from '../../../../tests/start-app';

vi.mock('@/engine/phone', async original => ({ ...(await original<typeof Phone>()), usesRealDevice: true }));
// Links open no tabs here.
document.addEventListener('click', event => event.preventDefault(), true);

/** Simulates the pay page in the other tab. */
async function payThere(ending: string) {
  const { result: authCode } = (await (
    await fetch('/user/razo51/Jiayou/getSecretCode', {
      method: 'POST',
      headers: { 'user-token': store.get('user_token')! },
    })
  ).json()) as { result: string };
  await fetch(`/fuelpay/redirection/todo?authCode=${authCode}&gasId=GS1000&gunNo=5`, {
    method: 'POST',
    body: new URLSearchParams({ amount: '100', way: '支付宝', ending }),
  });
  sendEvent('resume');
}

test('a paid fuel order is recognised even if the first request for the orders failed', async () => {
  setServerFailure({ kind: 'silent', path: 'platformOrderInfo' });
  const user = startApp('addoil-loadwin');
  await waitForText('去支付');
  await waitForRequests();
  setServerFailure();
  await tap(user, '去支付');
  await waitForRequests();
  await payThere('支付成功');
  await vi.waitFor(() => expect(joinWindowNames()).toBe('root addoil-payment'));
});

test('the fuel page waits 30 seconds for a payment before it shows the order as unpaid', async () => {
  const user = startApp('addoil-loadwin');
  await tap(user, '去支付');
  await payThere('取消支付');
  await waitForRequests();
  await waitForText(/^正在等待支付结果/);
  expect(getTopWindowQueries().queryByText('重新支付')).toBeNull();
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 30_000 });
  sendEvent('resume');
  await waitForText('未支付');
  await waitForText('重新支付');
});

test('the fuel page asks for the payment only while it is shown, and no longer than half an hour', async () => {
  vi.useFakeTimers({ toFake: ['Date', 'setInterval', 'clearInterval'] });
  const user = startApp('addoil-loadwin');
  await tap(user, '去支付');
  await waitForRequests();
  const countRequestsIn = async (minutes: number) => {
    vi.mocked(fetch).mockClear();
    vi.advanceTimersByTime(minutes * 60_000);
    await waitForRequests();
    return getRequests('platformOrderInfo').length;
  };
  expect(await countRequestsIn(1)).toBeGreaterThan(0);
  openWin({ name: 'addoil-help', page: 'addoil-help' });
  expect(await countRequestsIn(1)).toBe(0);
  closeWin('addoil-help');
  expect(await countRequestsIn(1)).toBeGreaterThan(0);
  await countRequestsIn(30);
  expect(await countRequestsIn(1)).toBe(0);
});
