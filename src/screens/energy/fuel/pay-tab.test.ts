import { expect, test, vi } from 'vitest';
import { sendEvent } from '@/engine/events';
import type * as Phone from '@/engine/phone';
import { store } from '@/engine/store';
import { failNow } from '../../../../standin/failure';
import { names, see, tap, top } from '../../../../tests/hand';
import { quiet } from '../../../../tests/pages';
import { startApp } from '../../../../tests/phone';

vi.mock('@/engine/phone', async original => ({ ...await original<typeof Phone>(), onPhone: true }));
// No other tab opens here.
document.addEventListener('click', event => event.preventDefault(), true);

/** What happens on the pay page in the other tab. */
async function payThere(ending: string) {
  const { result: authCode } = await (await fetch('/user/razo51/Jiayou/getSecretCode', { method: 'POST', headers: { 'user-token': store.get('user_token')! } })).json() as { result: string };
  await fetch(`/fuelpay/redirection/todo?authCode=${authCode}&gasId=GS1000&gunNo=5`, { method: 'POST', body: new URLSearchParams({ amount: '100', way: '支付宝', ending }) });
  sendEvent('resume');
}

test('a paid order is noticed also when the first look at the orders has failed', async () => {
  failNow({ kind: 'silent', path: 'platformOrderInfo' });
  const user = startApp('addoil-loadwin');
  await see('去支付');
  await quiet();
  failNow();
  await tap(user, '去支付');
  await quiet();
  await payThere('支付成功');
  await vi.waitFor(() => expect(names()).toBe('root addoil-payment'));
});

test('an order that is not paid yet is waited for, and half a minute later it says so', async () => {
  const user = startApp('addoil-loadwin');
  await tap(user, '去支付');
  await payThere('取消支付');
  await quiet();
  await see(/^正在等待支付结果/);
  expect(top().queryByText('重新支付')).toBeNull();
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 30_000 });
  sendEvent('resume');
  await see('未支付');
  await see('重新支付');
});
