import { screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { pressBack } from '@/engine/back';
import { app } from '../../../../host/app';
import { failNow } from '../../../../standin/failure';
import { answerTo, names, says, see, tap, top } from '../../../../tests/hand';
import { startApp } from '../../../../tests/phone';

test('a card that the issuer has yet to activate is activated there, then bound', async () => {
  const user = startApp('ds-index');
  await tap(user, '订单号:RVN20260003', '立即激活', '验证卡片');
  await says('请输入16位卡号');
  await user.type(top().getByPlaceholderText('请输入16位卡号'), '6228260000202633');
  await user.type(top().getByPlaceholderText('请输入卡背面的8位密码'), '8866003');
  await tap(user, '验证卡片');
  await says('请输入8位密码');
  await user.type(top().getByPlaceholderText('请输入卡背面的8位密码'), '3');
  await tap(user, '验证卡片');
  await answerTo('该卡还没有激活，是否去激活？', 0);
  await answerTo('激活以后，请返回这里', 0);
  await vi.waitFor(() => expect(names()).toMatch(/web$/));
  const page = await (await app.request('/web/ravonne/6228260000202633')).text();
  await app.request(/href="([^"]+)"/.exec(page)![1]!);
  pressBack();
  await tap(user, '验证卡片');
  await answerTo('绑定成功', 0);
  await vi.waitFor(() => expect(names()).toBe('root dsIndex'));
  await vi.waitFor(() => expect(top().getAllByText('生效中')).toHaveLength(2));
  await see('3套');
  expect(JSON.stringify(localStorage)).not.toContain('88660033');
});

test('a card that was bound without an answer is in force, on the pages below too', async () => {
  const user = startApp('ds-index');
  await tap(user, '订单号:RVN20260002', '立即激活');
  await user.type(top().getByPlaceholderText('请输入16位卡号'), '6228260000202622');
  await user.type(top().getByPlaceholderText('请输入卡背面的8位密码'), '88660022');
  vi.spyOn(console, 'error').mockImplementation(() => {});
  failNow({ kind: 'lost', path: 'bindRvn', times: 1 });
  await tap(user, '验证卡片');
  await vi.waitFor(() => expect(screen.getAllByText('生效中')).toHaveLength(2));
  await screen.findByText('已激活');
  await answerTo('绑定成功', 0);
  await vi.waitFor(() => expect(names()).toBe('root dsIndex'));
});
