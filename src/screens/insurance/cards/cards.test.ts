import { screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { pressBack } from '@/engine/back';
import { apiProxy } from '../../../../host/app';
import { setServerFailure } from '../../../../standin/failure';
import {
  answerDialogContaining,
  joinWindowNames,
  expectToast,
  waitForText,
  tap,
  getTopWindowQueries,
} from '../../../../tests/actions';
import { startApp } from '../../../../tests/start-app';

test("the user activates a new card on the issuer's page before binding it", async () => {
  const user = startApp('ds-index');
  await tap(user, '订单号:RVN20260003', '立即激活', '验证卡片');
  await expectToast('请输入16位卡号');
  await user.type(getTopWindowQueries().getByPlaceholderText('请输入16位卡号'), '6228260000202633');
  await user.type(getTopWindowQueries().getByPlaceholderText('请输入卡背面的8位密码'), '8866003');
  await tap(user, '验证卡片');
  await expectToast('请输入8位密码');
  await user.type(getTopWindowQueries().getByPlaceholderText('请输入卡背面的8位密码'), '3');
  await tap(user, '验证卡片');
  await answerDialogContaining('该卡还没有激活，是否去激活？', 0);
  await answerDialogContaining('激活以后，请返回这里', 0);
  await vi.waitFor(() => expect(joinWindowNames()).toMatch(/web$/));
  const page = await (await apiProxy.request('/web/ravonne/6228260000202633')).text();
  await apiProxy.request(/href="([^"]+)"/.exec(page)![1]!);
  pressBack();
  await tap(user, '验证卡片');
  await answerDialogContaining('绑定成功', 0);
  await vi.waitFor(() => expect(joinWindowNames()).toBe('root dsIndex'));
  await vi.waitFor(() => expect(getTopWindowQueries().getAllByText('生效中')).toHaveLength(2));
  await waitForText('3套');
  expect(JSON.stringify(localStorage)).not.toContain('88660033');
});

test('a card shows as active although the reply to its binding is lost', async () => {
  const user = startApp('ds-index');
  await tap(user, '订单号:RVN20260002', '立即激活');
  await user.type(getTopWindowQueries().getByPlaceholderText('请输入16位卡号'), '6228260000202622');
  await user.type(getTopWindowQueries().getByPlaceholderText('请输入卡背面的8位密码'), '88660022');
  setServerFailure({ kind: 'lost', path: 'bindRvn', times: 1 });
  await tap(user, '验证卡片');
  await vi.waitFor(() => expect(screen.getAllByText('生效中')).toHaveLength(2));
  await screen.findByText('已激活');
  await answerDialogContaining('绑定成功', 0);
  await vi.waitFor(() => expect(joinWindowNames()).toBe('root dsIndex'));
});
