import { screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { pressBack } from '@/engine/back';
import { sendEvent } from '@/engine/events';
import { phone } from '@/engine/phone';
import { windows } from '@/engine/windows';
import { failNow } from '../../../../standin/failure';
import { logIn, names, see, tap } from '../../../../tests/hand';
import { startApp } from '../../../../tests/phone';

const shops = () => document.querySelectorAll('.map-marker');
const opened = () => windows.at(-1)!.param as { data: object };

test('the big map shows the shops also without a position, hides and shows them, and leads to one', async () => {
  phone.position = 'none';
  const user = startApp('vtl-index-openbigwin');
  await vi.waitFor(() => expect(shops().length).toBeGreaterThan(5));
  await tap(user, '合作门店');
  await vi.waitFor(() => expect(shops()).toHaveLength(0));
  await tap(user, '合作门店');
  await vi.waitFor(() => expect(shops().length).toBeGreaterThan(5));
  await user.click(screen.getByTitle('老陈汽修'));
  expect(opened().data).toMatchObject({ business: '老陈汽修' });
  pressBack();
  pressBack();
  expect(names()).toBe('root');
});

test('a guest who taps the parking tile sees the photos once logged in, and again at the next tap', async () => {
  phone.permissions.location = true;
  const user = startApp('new-index-frame0', { as: 'guest' });
  await tap(user, '最近停车');
  await logIn(user);
  await screen.findByAltText('后置摄像头照片');
  pressBack();
  await tap(user, '最近停车');
  expect(opened().data).toEqual({ eye_device_id: 'eye-1' });
  await screen.findByAltText('后置摄像头照片');
});

test('who has logged in isn\'t told that there are no photos when the dashcams didn\'t come', async () => {
  phone.permissions.location = true;
  const user = startApp('new-index-frame0', { as: 'guest' });
  await screen.findByText('Vantrel介绍');
  await tap(user, '最近停车');
  failNow({ kind: 'silent', path: 'user/device' });
  vi.spyOn(console, 'error').mockImplementation(() => {});
  await logIn(user);
  const again = await see('没有加载出来，点击重试');
  expect(screen.queryByText('暂无照片')).toBeNull();
  failNow();
  await user.click(again);
  await screen.findByAltText('后置摄像头照片');
});

test('a guest who wants to buy the dashcam logs in first', async () => {
  const user = startApp('vtl-learn-more', { as: 'guest' });
  await tap(user, '立即购买');
  await vi.waitFor(() => expect(names()).toContain('login'));
});

test.each([
  ['成都市', /^温度:4-12°C$/],
  ['重庆市', /^温度:暂无$/],
])('today in %s', async (cityName, temperature) => {
  startApp('vtl-index-jrxx');
  await vi.waitFor(() => {
    sendEvent('changeCity', { cityName });
    screen.getByText(temperature);
    screen.getByText(/^今日限行：/);
  }, { interval: 100 });
});
