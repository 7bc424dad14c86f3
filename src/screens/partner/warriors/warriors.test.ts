/*
 * Follows a partner through the assessment, from the deposit and the diploma to success, failure
 * or expiry. The steps alternate between taps in the app and changes on the simulated server,
 * where `pressCaseButton` plays the company's decision and `warriorOf` gives the record to inspect
 * or change. Many checks compare the stack of open windows, because these pages close or replace
 * themselves. Where a window must stay as it is, the test lets real time pass before it looks.
 */
import { screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { pressBack } from '@/engine/back';
import { openWin } from '@/engine/windows';
import { refreshPaths } from '@/widget/script/auto-refresh';
import { pressCaseButton } from '../../../../standin/decisions';
import { setServerFailure } from '../../../../standin/failure';
import { calculateBalance, bills } from '../../../../standin/money';
import { warriors } from '../../../../standin/warriors';
import { getDemoUser, update } from '../../../../standin/world';
import {
  enterPassword,
  uploadPhoto,
  joinWindowNames,
  expectToast,
  waitForText,
  tap,
  waitForRequests,
} from '../../../../tests/actions';
import { replaceInResponses } from '../../../../tests/requests';
import { startApp } from '../../../../tests/start-app';

/**
 * Gives the simulated server's own record, not a copy, so a change to it shows in later replies.
 */
const warriorOf = (account: 'partner' | 'merchant') => warriors.find(({ user }) => user === getDemoUser(account).guid)!;

// The second value is the button that confirms in the payment app. The wallet has none and asks
// for the password instead.
test.each([
  ['钱包', undefined],
  ['支付宝', '确认付款'],
  ['微信', '确认付款'],
])('after a failed assessment, the partner pays a new deposit by %s', async (way, confirmButton) => {
  const user = startApp('oa-index');
  await tap(user, '晋升勇士组', '重新开始晋升', '确定晋升');
  await waitForText('¥99');
  await tap(user, '支付宝', '确定');
  // Cancelling the first payment must leave the assessment failed, so that the partner can choose
  // a way to pay again.
  await user.click(await screen.findByRole('button', { name: '取消' }));
  await waitForRequests();
  expect(warriorOf('partner').state).toBe('fail');
  await tap(user, way, '确定');
  if (confirmButton) await user.click(await screen.findByRole('button', { name: confirmButton }));
  else await enterPassword();
  await waitForText('支付成功!');
  // Only paid bills are compared, so the cancelled attempt doesn't count and exactly one deposit
  // remains.
  expect(bills.filter(({ isPaid }) => isPaid)).toMatchObject([{ goodsCode: 'JSYSZ', amount: '99.00' }]);
  expect(warriorOf('partner').state).toBe('checking');
  pressBack();
  await vi.waitFor(() => expect(joinWindowNames()).toBe('root'));
});

test('the deposit is refunded after a new diploma and the assessment are accepted', async () => {
  const user = startApp('oa-index', { as: 'merchant' });
  // The last tap comes before a photo is chosen, so the form refuses to send.
  await tap(user, '晋升勇士组', '审核失败', '再次提交审核', '提交审核');
  await expectToast('请上传您的毕业证');
  await tap(user, '上传毕业证');
  await user.click(await screen.findByText('照片'));
  await uploadPhoto(user);
  await vi.waitFor(() => expect(screen.queryByText('上传毕业证')).toBeNull());
  // Only the server's answer is lost.
  setServerFailure({ kind: 'lost', path: 'warInfoSave' });
  // The server has saved the diploma although the page gets no reply, and the user must still end
  // up on the review page.
  await tap(user, '提交审核');
  await waitForText('毕业证资料审核中，请耐心等待~');
  // Neither the failure page nor the form is left in the stack, so one press of back leads
  // straight to the assessment.
  await vi.waitFor(() => expect(joinWindowNames()).toBe('root oaCenterIndex promotionChecking oaAudit'));
  pressBack();
  await waitForText('审核中');

  const merchant = getDemoUser('merchant');
  // Read before both decisions, so the difference below shows that together they pay back the
  // 99.00 exactly once.
  const before = calculateBalance(merchant, 'wallet');
  expect(pressCaseButton({ kind: '勇士毕业证', id: merchant.guid, label: '通过' })).toBe('');
  expect(pressCaseButton({ kind: '勇士组考核', id: merchant.guid, label: '通过' })).toBe('');
  expect(calculateBalance(merchant, 'wallet').minus(before).toFixed(2)).toBe('99.00');
  startApp('oa-index', { as: 'merchant' });
  await tap(user, '晋升勇士组');
  await waitForText('考核成功！');
  await waitForText('已完善');
});

test('the page of a diploma under review closes once the company has refused it', async () => {
  warriorOf('merchant').diploma.state = 'shenhezhong';
  const user = startApp('oa-check', { as: 'merchant' });
  await tap(user, '毕业证资料');
  await waitForText('毕业证资料审核中，请耐心等待~');
  await waitForRequests();
  pressCaseButton({ kind: '勇士毕业证', id: getDemoUser('merchant').guid, label: '退回', typed: '照片模糊' });
  // The decision was made outside the app. Loading the status again is how the open page learns of
  // it.
  refreshPaths(['Partner/warStatus']);
  await waitForText('审核失败');
  expect(joinWindowNames()).toBe('root promotionChecking');
});

test('the company can still accept a diploma after the assessment has failed', () => {
  const warrior = warriorOf('merchant');
  // The diploma and the assessment have separate states, so one can still be in review when the
  // other has failed.
  update(warrior, { state: 'fail', diploma: { ...warrior.diploma, state: 'shenhezhong' } });
  expect(pressCaseButton({ kind: '勇士毕业证', id: warrior.user, label: '通过' })).toBe('');
});

test('the page of an assessment stays open while the company has not decided in time', async () => {
  // Makes the time run out in each status reply, while the assessment itself remains undecided on
  // the server.
  replaceInResponses('warStatus', /"shen_miao":\d+/g, '"shen_miao":0');
  startApp('oa-check', { as: 'merchant' });
  await waitForText(/^考核已结束/);
  // Nothing signals that a window stays open, so the test waits in real time, long enough for a
  // delayed close to happen.
  await new Promise(resolve => {
    setTimeout(resolve, 1300);
  });
  expect(joinWindowNames()).toBe('root promotionChecking');
  await waitForText('审核失败');
});

test('the diploma form asks for a phone number if the server has none', async () => {
  replaceInResponses('warInfoBack', /"tel":"\d+"/g, '"tel":""');
  const user = startApp('oa-perfect-data');
  await waitForRequests();
  await tap(user, '提交审核');
  await expectToast('请输入正确的手机号');
});

test("a user who leaves after sending the diploma isn't taken to its review page", async () => {
  const user = startApp('oa-perfect-data');
  await tap(user, '上传毕业证');
  await user.click(await screen.findByText('照片'));
  await uploadPhoto(user);
  await vi.waitFor(() => expect(screen.queryByText('上传毕业证')).toBeNull());
  await tap(user, '提交审核');
  // Back may only be pressed once the server has the diploma. Otherwise the test would cover
  // leaving before sending, not after it.
  await vi.waitFor(() => expect(warriorOf('merchant').diploma.state).toBe('shenhezhong'));
  await waitForRequests();
  pressBack();
  // Gives a delayed move to the review page time to happen, so that its absence means something.
  await new Promise(resolve => {
    setTimeout(resolve, 1300);
  });
  expect(joinWindowNames()).toBe('root');
});

test('an assessment that expires below another page closes only its own page', async () => {
  const user = startApp('oa-index', { as: 'merchant' });
  // Set before the page opens. The 1.5 seconds leave time to cover the page with another window
  // before the assessment expires.
  warriorOf('merchant').end = Date.now() + 1500;
  await tap(user, '晋升勇士组');
  await waitForText('考核中…');
  openWin({ name: 'above', page: 'oa-pro-parter' });
  // `promotionChecking` has left the stack from below, while the window above it is still open.
  await vi.waitFor(() => expect(joinWindowNames()).toBe('root oaCenterIndex above'));
  await waitForRequests();
  pressBack();
  await tap(user, '晋升勇士组');
  await waitForText(/^考核期已结束/);
});

test('a partner who passes while the centre is open sees the success page on the second tap', async () => {
  const user = startApp('oa-index', { as: 'merchant' });
  await waitForText('晋升勇士组');
  // Changed after the centre has loaded, so the first tap still works with the old state and meets
  // an assessment that has ended.
  update(warriorOf('merchant'), { state: 'success' });
  await tap(user, '晋升勇士组');
  await waitForText(/^考核已结束/);
  // The requests have to finish before going back, so that the second tap finds the new state.
  await waitForRequests();
  pressBack();
  await tap(user, '晋升勇士组');
  await waitForText('考核成功！');
});

test("the success page of the assessment doesn't close by itself", async () => {
  update(warriorOf('merchant'), { state: 'success' });
  startApp('oa-check', { as: 'merchant', data: { checkStatus: 'success' } });
  await waitForText('考核成功！');
  await new Promise(resolve => {
    setTimeout(resolve, 1300);
  });
  expect(joinWindowNames()).toBe('root promotionChecking');
});
