import { screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { coupons } from '../../../../standin/coupons';
import { failNow } from '../../../../standin/failure';
import { startApp } from '../../../../tests/phone';
import { answer, names, says, see, tap } from '../../../../tests/hand';

test('a used free wash is reviewed once, with phrases of one mood, and the review can be deleted', async () => {
  const user = startApp('business-carwash-evaluate');
  await tap(user, '环境整洁。', '速度一般，', '等候较久。', '提交评价');
  expect(await answer()).toBe('评价成功');
  const coupon = coupons.find(({ guid }) => guid === 'coupon-YU20268815')!;
  expect(coupon.is_comment).toBe('YES');

  startApp('business-carwash-evalutedetail', { data: { guid: coupon.guid } });
  await see('速度一般，等候较久。');
  await tap(user, '删除该评论');
  expect(await answer()).toBe('确认删除评论？');
  expect(await answer()).toBe('删除成功');
  await vi.waitFor(() => expect(coupon.is_comment).toBe('NO'));
});

test('a review whose answer is lost is sent once, and a deletion whose answer is lost is looked up', async () => {
  const user = startApp('user-my-coupon');
  await tap(user, /^已使用\(/, '去评价');
  vi.spyOn(console, 'error').mockImplementation(() => {});
  failNow({ kind: 'lost', path: 'add_comment', times: 1 });
  await tap(user, '提交评价');
  await vi.waitFor(() => expect(screen.queryByText('去评价')).toBeNull());
  await tap(user, '提交评价');
  expect(await answer()).toBe('评价成功');
  await vi.waitFor(() => expect(names()).toBe('root userMyCoupon'));

  await tap(user, '查看评价');
  failNow({ kind: 'lost', path: 'del_comment', times: 1 });
  await tap(user, '删除该评论');
  await answer();
  expect(await answer()).toBe('删除成功');
  await vi.waitFor(() => expect(names()).toBe('root userMyCoupon'));
  await see('去评价');
});

test('a review that gets no answer is not silent', async () => {
  const user = startApp('business-carwash-evaluate');
  await see('环境整洁。');
  vi.spyOn(console, 'error').mockImplementation(() => {});
  failNow({ kind: 'silent', path: 'add_comment' });
  await tap(user, '提交评价');
  await says('网络故障,请稍后再试。');
});
