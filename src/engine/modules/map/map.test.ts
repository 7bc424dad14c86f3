import userEvent from '@testing-library/user-event';
import { render, screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { cityCentres } from '../../../../standin/cities';
import { expectCrash } from '../../../../tests/console';
import { createBrowserPosition, simulateGeolocation } from '../../../../tests/geolocation';
import { startApp } from '../../../../tests/start-app';
import AppScreen from '../../AppScreen.vue';
import { locate, locateExactly } from '../../device';
import { dialog, progress } from '../../dialogs';
import { getPageContext, runForPage } from '../../page-context';
import type * as Phone from '../../phone';
import { phone } from '../../phone';
import { openWin, type DynamicPage, resetWindows, windows } from '../../windows';
import { getArrowPoints } from './arrows';
import { startNavigation } from './navigation';
import { lookUpAddress, calculateDistance, lookUpPosition, searchNearby } from './places';

const browser = vi.hoisted(() => ({ isIos: false }));
vi.mock('../../phone', async original => ({
  ...(await original<typeof Phone>()),
  get isIos() {
    return browser.isIos;
  },
}));

const chengdu = { lat: 30.5728, lng: 104.0668 };

test('the address of a position has all its parts, also where a district has no city above it', async () => {
  expect(await lookUpAddress(chengdu)).toEqual({
    address: '四川省成都市武侯区天府大道北段1700号',
    province: '四川省',
    city: '成都市',
    district: '武侯区',
    adcode: '510107',
    township: '桂溪街道',
    street: '天府大道北段',
    number: '1700号',
  });
  expect(await lookUpAddress({ lat: 29.56, lng: 106.55 })).toMatchObject({
    province: '重庆市',
    city: '重庆市',
    district: '渝中区',
  });
  const town = {
    formatted_address: '湖北省仙桃市',
    addressComponent: {
      province: '湖北省',
      city: [],
      district: '仙桃市',
      adcode: '429004',
      township: [],
      streetNumber: { street: [], number: [] },
    },
  };
  vi.mocked(fetch).mockResolvedValueOnce(Response.json({ status: '1', info: 'OK', regeocode: town }));
  expect(await lookUpAddress({ lat: 30.3, lng: 113.4 })).toMatchObject({
    city: '仙桃市',
    township: '',
    street: '',
    number: '',
  });
});

test('the map stand-in finds every known city by its name and by its position', async () => {
  for (const { city } of cityCentres) expect((await lookUpAddress((await lookUpPosition(city))!))?.city).toBe(city);
});

test.each(['life-map', 'business-lists-screen'] as const)(
  '%s says that the phone looks for its position',
  async page => {
    let stopLooking: (() => void) | undefined;
    simulateGeolocation({
      getCurrentPosition: (_, fail) => {
        stopLooking = () => fail!({ code: 3 } as GeolocationPositionError);
      },
    });
    startApp(page);
    await vi.waitFor(() => expect([progress.shown, progress.title]).toEqual([true, '正在定位']));
    (await vi.waitUntil(() => stopLooking))();
    await vi.waitUntil(() => !progress.shown);
  },
);

test('browser positions in mainland China are converted to GCJ-02, panel positions are not', async () => {
  const getPosition = vi.fn<Geolocation['getCurrentPosition']>();
  simulateGeolocation({ getCurrentPosition: getPosition });
  const at = (latitude: number, longitude: number) =>
    getPosition.mockImplementationOnce(done => done({ coords: { latitude, longitude } } as GeolocationPosition));
  for (const [city, lat, lng, onMap] of [
    ['北京', 39.911954, 116.377817, { lat: 39.913345, lng: 116.384047 }],
    ['上海', 31.177428, 121.527211, { lat: 31.175304, lng: 121.531542 }],
    ['深圳', 22.543847, 113.912316, { lat: 22.540796, lng: 113.917176 }],
    ['香港', 22.297, 114.172],
    ['上水', 22.502, 114.128],
    ['澳门', 22.19, 113.5435],
    ['台北', 25.03, 121.56],
    ['首尔', 37.57, 126.98],
    ['河内', 21.03, 105.85],
  ] as const) {
    at(lat, lng);
    expect([city, Math.round(calculateDistance((await locate())!, onMap ?? { lat, lng }))]).toEqual([city, 0]);
  }
  phone.position = chengdu;
  expect(await locate()).toEqual(chengdu);
});

test.each([
  // Accuracies in metres: of the positions from GPS, and of the one that is used
  [[2000, 60], 60],
  [[2000, 800], 800],
  [[], 1500],
])('of the positions that are exact to %j metres, a rescue gets that of %s', async (accuracies, used) => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  simulateGeolocation({
    watchPosition(report) {
      for (const accuracy of accuracies) report(createBrowserPosition(accuracy));
      return 1;
    },
    getCurrentPosition: report => report(createBrowserPosition(1500)),
  });
  const position = locateExactly();
  await vi.advanceTimersByTimeAsync(8000);
  expect(await position).toEqual({ lat: 22.297, lng: 114.172, accuracy: used });
});

test.each([
  ['prompt', 'Android', { lat: 22.297, lng: 114.172 }],
  ['granted', 'Android', undefined],
  ['prompt', 'iOS', undefined],
] as const)('a timeout while the permission is "%s" on %s gives the position %j', async (state, system, expected) => {
  browser.isIos = system === 'iOS';
  const getCurrentPosition = vi.fn<Geolocation['getCurrentPosition']>(report => report(createBrowserPosition(10)));
  getCurrentPosition.mockImplementationOnce((_, fail) => fail!({ code: 3, TIMEOUT: 3 } as GeolocationPositionError));
  simulateGeolocation({ getCurrentPosition }, state);
  expect(await locate()).toEqual(expected);
});

test('code after a position still belongs to the page that asked for it, below another window', async () => {
  resetWindows({});
  for (const name of ['root', 'shop']) openWin({ name, page: 'none' as DynamicPage });
  const [root] = windows;
  const { page } = await runForPage(root!, root!, async () => {
    await locate();
    return getPageContext();
  });
  expect(page).toBe(root);
});

test('places nearby come in pages, the nearest first', async () => {
  const found = (await searchNearby('', chengdu))!;
  expect(found.length).toBeGreaterThan(3);
  expect(found.map(({ metres }) => metres)).toEqual(found.map(({ metres }) => metres).sort((a, b) => a - b));
  expect(await searchNearby('', chengdu, { page: 99 })).toEqual([]);
});

test('navigation tells the user how it ended, and a throttled one refuses a quick second start', async () => {
  resetWindows({});
  openWin({ name: 'root', page: 'none' as DynamicPage });
  render(AppScreen);
  const hand = userEvent.setup();
  const shop = { ...chengdu, name: '天府三街店' };
  const endNavigation = async (button: string, message: string) => {
    await hand.click(await screen.findByRole('button', { name: button }));
    await screen.findByText(message);
    await hand.click(screen.getByRole('button', { name: '确定' }));
  };

  void startNavigation(shop, { isThrottled: true });
  await screen.findByText(/前往 天府三街店/);
  void startNavigation(shop, { isThrottled: true });
  await screen.findByText('请勿频繁操作！');
  await endNavigation('退出导航', '退出导航');
  await vi.waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());

  void startNavigation({ lat: 0, lng: 0 });
  await screen.findByText('获取地理位置失败');
  await hand.click(screen.getByRole('button', { name: '确定' }));
  phone.permissions.location = false;
  void startNavigation(shop);
  await screen.findByText('定位服务未开启');
  await hand.click(screen.getByRole('button', { name: '确定' }));
  void startNavigation(shop, { hidesResult: true });
  await screen.findByText('定位服务未开启');
  await hand.click(screen.getByRole('button', { name: '确定' }));
  void startNavigation(shop, { from: chengdu });
  await endNavigation('导航出错', '未知错误');
  const quietOne = startNavigation(shop, { from: chengdu, hidesResult: true });
  await hand.click(await screen.findByRole('button', { name: '退出导航' }));
  await quietOne;
  expect(dialog.value).toBeUndefined();
  await expectCrash('none');
});

test('the arrows on a route stay evenly spaced around its corners', () => {
  const places = getArrowPoints(
    [
      { x: 0, y: 0 },
      { x: 0, y: 0 },
      { x: 30, y: 0 },
      { x: 30, y: 50 },
    ],
    20,
  );
  expect(places.map(({ x, y, angle }) => [x, y, Math.round((angle * 180) / Math.PI)])).toEqual([
    [10, 0, 0],
    [30, 0, 0],
    [30, 20, 90],
    [30, 40, 90],
  ]);
});
