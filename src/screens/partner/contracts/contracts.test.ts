import { fireEvent } from '@testing-library/vue';
import { expect, onTestFinished, test, vi } from 'vitest';
import { listenTo } from '@/engine/events';
import { closeToWin } from '@/engine/windows';
import { agencyContracts } from '../../../../standin/agency';
import { failNow } from '../../../../standin/failure';
import { quiet } from '../../../../tests/pages';
import { startApp } from '../../../../tests/phone';
import { names, says, see, tap, top } from '../../../../tests/hand';
import { inCapitals } from './capitals';

async function draw() {
  const canvas = await vi.waitUntil(() => document.querySelector('canvas'));
  await fireEvent.pointerDown(canvas, { pointerId: 1, buttons: 1, clientX: 20, clientY: 20 });
  await fireEvent.pointerUp(window, { pointerId: 1, clientX: 90, clientY: 60 });
}

test('a due contract is signed, refused once, submitted, and can be read again', async () => {
  const user = startApp('index-frame0', { as: 'partner' });
  await tap(user, '确定');
  await see('苏晴');
  expect(top().queryByText('提交')).toBeNull();
  await tap(user, '立即签名');
  await draw();
  await tap(user, '确定');
  await see('提交');
  failNow({ kind: 'refused', path: 'vtagent_sign' });
  await tap(user, '提交');
  await quiet();
  expect(agencyContracts[0]!.isSigned).toBe(false);
  failNow();
  await tap(user, '提交');
  await vi.waitFor(() => expect(names()).toMatch(/hetong$/));
  await see(/^本合同期从/);
  expect(top().getByAltText('乙方签名').getAttribute('src')).toBe(agencyContracts[0]!.info.img_sign);
  closeToWin('root');
  await vi.waitFor(() => expect(top().queryByText(/请立即签订/)).toBeNull());
});

test('a signature whose answer is lost counts, and the notice goes even if the next answer is lost too', async () => {
  // The services home gets no answer once the contract is signed.
  const end = listenTo('signs', () => failNow({ kind: 'silent', path: 'vtagent_need_sign' }));
  onTestFinished(end);
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const user = startApp('index-frame0', { as: 'partner' });
  await tap(user, '确定', '立即签名');
  await draw();
  await tap(user, '确定');
  await see('提交');
  failNow({ kind: 'lost', path: 'vtagent_sign', times: 1 });
  await tap(user, '提交');
  await says('网络故障,请稍后再试。');
  await tap(user, '提交');
  await vi.waitFor(() => expect(names()).toMatch(/hetong$/));
  await see(/^本合同期从/);
  closeToWin('root');
  await quiet();
  expect(top().queryByText(/请立即签订/)).toBeNull();
});

test.each([
  [0, '零'], [22_000, '贰万贰千元整'], [66_000, '陆万陆千元整'], [110_000, '拾壹万元整'], [1_100_000, '壹百拾万元整'], [1_001, '壹千零壹元整'], ['12.5', '拾贰元伍角'], ['1.05', '壹元零伍分'], ['1.999', '壹元玖角玖分'], ['-3', ''], ['007', ''],
])('%s yuan in capitals are %s', (amount, words) => { expect(inCapitals(amount)).toBe(words); });
