import { screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { coupons } from '../../../../standin/coupons';
import { setServerFailure } from '../../../../standin/failure';
import { pressDialogButton, joinWindowNames, expectToast, waitForText, tap } from '../../../../tests/actions';
import { startApp } from '../../../../tests/start-app';

test("a wash review can't mix good and bad phrases, and can be deleted", async () => {
  const user = startApp('business-carwash-evaluate');
  await tap(user, '环境整洁', '速度一般', '等候较久', '提交评价');
  expect(await pressDialogButton()).toBe('评价成功');
  const coupon = coupons.find(({ guid }) => guid === 'coupon-YU20268815')!;
  expect(coupon.is_comment).toBe('YES');

  startApp('business-carwash-evalutedetail', { data: { guid: coupon.guid } });
  await waitForText('速度一般，等候较久。');
  await tap(user, '删除该评论');
  expect(await pressDialogButton()).toBe('确认删除评论？');
  expect(await pressDialogButton()).toBe('删除成功');
  await vi.waitFor(() => expect(coupon.is_comment).toBe('NO'));
});

test('a wash review and its deletion succeed although their replies are lost', async () => {
  const user = startApp('user-my-coupon');
  await tap(user, /^已使用\(/, '去评价');
  setServerFailure({ kind: 'lost', path: 'add_comment', times: 1 });
  await tap(user, '提交评价');
  await vi.waitFor(() => expect(screen.queryByText('去评价')).toBeNull());
  await tap(user, '提交评价');
  expect(await pressDialogButton()).toBe('评价成功');
  await vi.waitFor(() => expect(joinWindowNames()).toBe('root userMyCoupon'));

  await tap(user, '查看评价');
  setServerFailure({ kind: 'lost', path: 'del_comment', times: 1 });
  await tap(user, '删除该评论');
  await pressDialogButton();
  expect(await pressDialogButton()).toBe('删除成功');
  await vi.waitFor(() => expect(joinWindowNames()).toBe('root userMyCoupon'));
  await waitForText('去评价');
});

test('a wash review that gets no response shows a network error', async () => {
  const user = startApp('business-carwash-evaluate');
  await waitForText('环境整洁');
  setServerFailure({ kind: 'silent', path: 'add_comment' });
  await tap(user, '提交评价');
  await expectToast('网络故障,请稍后再试。');
});
