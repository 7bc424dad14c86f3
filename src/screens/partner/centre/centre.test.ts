import { screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { sendEvent } from '@/engine/events';
import { store } from '@/engine/store';
import { failNow } from '../../../../standin/failure';
import { accountUser } from '../../../../standin/world';
import { quiet } from '../../../../tests/pages';
import { startApp } from '../../../../tests/phone';
import { answer, names, see, tap, top } from '../../../../tests/hand';
import { runFunction } from './functions';
import type { PartnerHome } from './requests';

test.each([
  ['NO', 'zhifu', 'promotion'], ['NO', 'fail', 'promotionFail'], ['YES', 'checking', 'promotionChecking'], ['YES', 'success', 'promotionSuccess'],
  ['NO', 'checking', ''], ['YES', 'fail', ''],
] as const)('a partner who is a warrior: %s, and at %s, comes to “%s”', async (is_yongshi, yongshiStatus, opened) => {
  startApp('oa-index');
  const home = { user: { is_yongshi }, yongshiStatus } as PartnerHome;
  runFunction({ name: 'jinshengy', title: '', img: '' }, { home, opener: { winName: 'oaCenterIndex', frameName: '' } });
  expect(names()).toBe(`root oaCenterIndex ${opened}`.trim());
  await quiet();
});

test('a partner sees the campaign, the income of the city and all functions; a member only what is for members', async () => {
  const user = startApp('oa-index');
  await see('城市总收益(元)');
  await see('还有49天');
  expect(top().getByText('已邀请2位合伙人').parentElement!.textContent).toContain('40%');
  await tap(user, '保证金');
  expect(await answer()).toContain('退回钱包');
  await tap(user, '可转出(元)');
  expect(names()).toBe('root oaCenterIndex withdrawal');

  startApp('oa-index', { as: 'owner' });
  await see('会员');
  await quiet();
  for (const hidden of ['晋升勇士组', '城市总收益(元)', /已邀请/]) expect(top().queryByText(hidden)).toBeNull();
});

test('another try after an outage brings the campaign too', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  failNow({ kind: 'silent' });
  const user = startApp('oa-index');
  await see('没有加载出来，点击重试');
  failNow();
  await tap(user, '没有加载出来，点击重试');
  await see('我的收入');
  await see('还有49天');
});

test('a guest sees the centre after the login, and a failed assessment shows at once', async () => {
  startApp('oa-index', { as: 'guest' });
  await see(/^登录后/);
  const partner = accountUser('partner');
  store.set('userGuid', partner.guid);
  store.set('user_token', partner.token);
  sendEvent('loginggo');
  await see('苏晴');
  partner.name = '苏小晴';
  sendEvent('warriorFail');
  await screen.findByText('苏小晴');
});
