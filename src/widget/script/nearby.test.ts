import { screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { sendEvent } from '@/engine/events';
import { phone } from '@/engine/phone';
import { store } from '@/engine/store';
import { waitForRequests } from '../../../tests/actions';
import { startApp } from '../../../tests/start-app';

const MINUTE_MS = 60_000;
const chengdu = { lat: 30.5728, lng: 104.0668 };
const chongqing = { lat: 29.56, lng: 106.55 };
/** The phone sleeps, and wakes up elsewhere. */
async function sleep(minutes: number, position: typeof chengdu) {
  await waitForRequests();
  store.set('lat', chengdu.lat);
  store.set('lng', chengdu.lng);
  vi.mocked(fetch).mockClear();
  sendEvent('pause');
  phone.position = position;
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + minutes * MINUTE_MS });
  sendEvent('resume');
  await waitForRequests();
}
const getRequestTexts = (path: string) =>
  vi
    .mocked(fetch)
    .mock.calls.filter(([url]) => String(url).includes(path))
    .map(([url, sent]) => decodeURIComponent(`${String(url)} ${String(sent?.body)}`));

test.each([
  ['index', 'App/index', 'lat=29.56'],
  ['new-index-frame0', 'latLngGasList', '重庆市'],
  ['addOil', 'latLngGasList', '重庆市'],
  ['cardian', 'queryStationSummaries', '106.55'],
  ['life-map', 'getAllBusinessList', 'lat=29.56'],
  ['drive-nearby', 'place/around', '106.55'],
] as const)('after a drive, %s shows what is near the phone now', async (page, path, place) => {
  phone.permissions.location = true;
  startApp(page);
  await vi.waitFor(() => expect(getRequestTexts(path)).not.toHaveLength(0));
  await sleep(6, chongqing);
  await vi.waitFor(() => expect(getRequestTexts(path).at(-1)).toContain(place));
});

test('after a drive, the map itself is where the phone is', async () => {
  vi.spyOn(HTMLElement.prototype, 'clientWidth', 'get').mockReturnValue(390);
  vi.spyOn(HTMLElement.prototype, 'clientHeight', 'get').mockReturnValue(844);
  startApp('life-map');
  await screen.findByTitle('巷口咖啡');
  expect(screen.queryByTitle('山城老火锅')).toBeNull();
  await sleep(6, chongqing);
  await screen.findByTitle('山城老火锅');
});

test.each([
  ['for a moment', 4, chongqing],
  ['near by', 6, { lat: 30.5728, lng: 104.0768 }],
])('the map of fuel stations stays as it is for a user who was away %s', async (_, minutes, position) => {
  phone.permissions.location = true;
  startApp('new-index-frame0');
  await vi.waitFor(() => expect(getRequestTexts('latLngGasList')).not.toHaveLength(0));
  await sleep(minutes, position);
  expect(getRequestTexts('latLngGasList')).toEqual([]);
});
