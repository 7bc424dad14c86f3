import { expect, onTestFinished, test, vi } from 'vitest';
import { subscribeTo } from '@/engine/events';
import { closeWinsAbove } from '@/engine/windows';
import { agencyContracts } from '../../../../standin/agency';
import { REFUSAL_REASON, setServerFailure } from '../../../../standin/failure';
import {
  drawStroke,
  joinWindowNames,
  expectToast,
  waitForText,
  tap,
  getTopWindowQueries,
  waitForRequests,
} from '../../../../tests/actions';
import { startApp } from '../../../../tests/start-app';
import { formatYuanInChinese } from './chinese-amount';

test('an agent signs a due contract, submits it after a refusal, and then sees it signed', async () => {
  const user = startApp('index-frame0', { as: 'partner' });
  await tap(user, '确定');
  await waitForText('苏晴');
  // Submitting is not offered before there is a signature.
  expect(getTopWindowQueries().queryByText('提交')).toBeNull();
  await tap(user, '立即签名');
  await drawStroke();
  await tap(user, '确定');
  await waitForText('提交');
  setServerFailure({ kind: 'refused', path: 'vtagent_sign' });
  await tap(user, '提交');
  await expectToast(REFUSAL_REASON);
  // Ends the refusal. The second attempt goes without another drawStroke, so the drawn signature
  // must have survived the first.
  setServerFailure();
  await tap(user, '提交');
  await vi.waitFor(() => expect(joinWindowNames()).toMatch(/hetong$/));
  await waitForText(/^本合同期从/);
  // The picture must be the one in the server's record.
  expect(getTopWindowQueries().getByAltText('乙方签名').getAttribute('src')).toBe(agencyContracts[0]!.info.img_sign);
  closeWinsAbove('root');
  await vi.waitFor(() => expect(getTopWindowQueries().queryByText(/请立即签订/)).toBeNull());
});

test('an agent who has not signed yet finds the way to his contract under 电子合同', async () => {
  const user = startApp('oa-contract', { as: 'partner' });
  await tap(user, '去签订');
  await waitForText('立即签名');
  await waitForText('苏晴');
});

test('a signed contract counts although the reply is lost, and its notice disappears', async () => {
  // After signing, the check for a due contract gets no answer.
  const stopListening = subscribeTo('signs', () => setServerFailure({ kind: 'silent', path: 'vtagent_need_sign' }));
  // Ends the subscription with this test, so that it can't switch on failures in later ones.
  onTestFinished(stopListening);
  const user = startApp('index-frame0', { as: 'partner' });
  await tap(user, '确定', '立即签名');
  await drawStroke();
  await tap(user, '确定');
  await waitForText('提交');
  // Just one reply is lost, so the second tap on 提交 gets an answer.
  setServerFailure({ kind: 'lost', path: 'vtagent_sign', times: 1 });
  await tap(user, '提交');
  await expectToast('网络故障,请稍后再试。');
  await tap(user, '提交');
  await vi.waitFor(() => expect(joinWindowNames()).toMatch(/hetong$/));
  await waitForText(/^本合同期从/);
  closeWinsAbove('root');
  // The notice can be judged only once pending requests have settled.
  await waitForRequests();
  expect(getTopWindowQueries().queryByText(/请立即签订/)).toBeNull();
});

// Covers runs of zeros, cut decimals and refused input. 1100000 first reads 壹百壹拾零万 and so on;
// dropping 零 before 万 and 壹 before 拾 leaves 壹百拾万元整.
test.each([
  [0, '零'],
  [22_000, '贰万贰千元整'],
  [66_000, '陆万陆千元整'],
  [110_000, '拾壹万元整'],
  [1_100_000, '壹百拾万元整'],
  [1_001, '壹千零壹元整'],
  ['12.5', '拾贰元伍角'],
  ['1.05', '壹元零伍分'],
  ['1.999', '壹元玖角玖分'],
  ['-3', ''],
  ['007', ''],
])('%s yuan is written in Chinese capitals as %s', (amount, words) => {
  expect(formatYuanInChinese(amount)).toBe(words);
});
