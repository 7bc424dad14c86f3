/*
 * Tests what the home tiles lead to: the large map with its repair shops, the parking photos, the
 * purchase of a dashcam and the information for today. Several tests begin as a guest and check
 * that the login comes first and that the wanted page follows it. Windows are checked through
 * their names and the parameters of the topmost one.
 */
import { screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { pressBack } from '@/engine/back';
import { sendEvent } from '@/engine/events';
import { phone } from '@/engine/phone';
import { windows } from '@/engine/windows';
import { setServerFailure } from '../../../../standin/failure';
import { logIn, joinWindowNames, waitForText, tap } from '../../../../tests/actions';
import { startApp } from '../../../../tests/start-app';

const getMarkers = () => document.querySelectorAll('.map-marker');
/**
 * Read anew at each call, because the topmost window changes during a test.
 */
const getTopParam = () => windows.at(-1)!.param as { data: object };

test('the large map shows and hides repair shops, even without a phone position', async () => {
  phone.position = 'none';
  const user = startApp('vtl-index-openbigwin');
  await vi.waitFor(() => expect(getMarkers().length).toBeGreaterThan(5));
  await tap(user, '合作门店');
  await vi.waitFor(() => expect(getMarkers()).toHaveLength(0));
  expect(screen.getByText('合作门店').getAttribute('aria-pressed')).toBe('false');
  await tap(user, '合作门店');
  await vi.waitFor(() => expect(getMarkers().length).toBeGreaterThan(5));
  // A marker carries the shop's name as its title, and a click opens a window for that shop. The
  // first step back closes it, the second closes the map.
  await user.click(screen.getByTitle('老陈汽修'));
  expect(getTopParam().data).toMatchObject({ business: '老陈汽修' });
  pressBack();
  pressBack();
  expect(joinWindowNames()).toBe('root');
});

test('a guest who taps the parking tile logs in and then sees the parking photos', async () => {
  phone.permissions.location = true;
  const user = startApp('new-index-frame0', { as: 'guest' });
  await tap(user, '最近停车');
  await logIn(user);
  await screen.findByAltText('后置摄像头照片');
  pressBack();
  await tap(user, '最近停车');
  // Once logged in, the tile passes the id of the user's dashcam to the page.
  expect(getTopParam().data).toEqual({ eye_device_id: 'eye-1' });
  await screen.findByAltText('后置摄像头照片');
});

test('after the login, the parking photos offer a retry if the list of dashcams fails to load', async () => {
  phone.permissions.location = true;
  const user = startApp('new-index-frame0', { as: 'guest' });
  await screen.findByText('Vantrel介绍');
  await tap(user, '最近停车');
  // Set after the tap and before the login, so that the list fails just when the login makes it
  // available.
  setServerFailure({ kind: 'silent', path: 'user/device' });
  await logIn(user);
  const again = await waitForText('加载失败，点击重试');
  // A failed load must not look like a car without photos.
  expect(screen.queryByText('暂无照片')).toBeNull();
  setServerFailure();
  await user.click(again);
  await screen.findByAltText('后置摄像头照片');
});

test('a guest who wants to buy the dashcam logs in first', async () => {
  const user = startApp('vtl-learn-more', { as: 'guest' });
  await tap(user, '立即购买');
  await vi.waitFor(() => expect(joinWindowNames()).toContain('login'));
});

test.each([
  ['成都市', /^温度:4-12°C$/],
  ['重庆市', /^温度:暂无$/],
])('the tile for today shows temperature and driving restrictions of %s', async (cityName, temperature) => {
  setServerFailure({ kind: 'retyped' });
  startApp('vtl-index-jrxx');
  await vi.waitFor(
    () => {
      // The event is sent again with each attempt, since one sent before the tile listens would
      // have no effect. The `getByText` calls throw until the texts are there, which triggers the
      // next attempt after 100 ms.
      sendEvent('changeCity', { cityName });
      screen.getByText(temperature);
      screen.getByText(/^今日限行：/);
    },
    { interval: 100 },
  );
});
