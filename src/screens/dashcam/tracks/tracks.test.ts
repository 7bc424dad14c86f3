import { fireEvent, screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { dialog, toast } from '@/engine/dialogs';
import { subscribeTo } from '@/engine/events';
import { formatPosition } from '@/engine/modules/map/places';
import { dashcams } from '../../../../standin/dashcams/devices';
import { tracks } from '../../../../standin/dashcams/tracks';
import { setServerFailure } from '../../../../standin/failure';
import { answerDialogContaining, waitForText, waitForRequests } from '../../../../tests/actions';
import { answerWith, getRequests } from '../../../../tests/requests';
import { startApp } from '../../../../tests/start-app';
import { formatKilometres, formatDuration, getStartPosition } from './track';

const getRows = () => screen.queryAllByRole('button', { name: /^起点/ });

test('the user opens a track on the map and deletes one with a long press', async () => {
  const user = startApp('vtl-run-track-list');
  await vi.waitFor(() => expect(getRows()).toHaveLength(11));
  await waitForText('暂无更多行车轨迹');
  expect(getRows()[2]!.textContent).toMatch(/终点/);
  await vi.waitFor(() => expect(screen.getAllByText(/四川省/)).toHaveLength(21));
  const urls = vi
    .mocked(fetch)
    .mock.calls.map(([url]) => String(url))
    .filter(url => url.includes('regeo'));
  expect(new Set(urls).size).toBe(urls.length);

  const [first] = getRows();
  let lowestCount = getRows().length;
  const watcher = new MutationObserver(() => {
    lowestCount = Math.min(lowestCount, getRows().length);
  });
  watcher.observe(document.body, { childList: true, subtree: true });
  await fireEvent.pointerDown(first!, { isPrimary: true });
  await vi.waitUntil(() => dialog.value);
  setServerFailure({ kind: 'lost', path: 'stroke', times: 1 });
  await answerDialogContaining('确定删除该行驶轨迹', 0);
  await fireEvent.pointerUp(first!);
  await vi.waitFor(() => expect(getRows()).toHaveLength(10));
  await waitForRequests();
  watcher.disconnect();
  // A list that is empty for a moment jumps to its top.
  expect([lowestCount, getRows().length]).toEqual([10, 10]);
  expect(tracks.some(({ request_id }) => request_id === 'track-1')).toBe(false);
  expect(toast.value).toBeUndefined();
  await user.click(getRows()[0]!);
  await waitForText('17分');
  await waitForText('1.75公里');
  await vi.waitFor(() => expect(document.querySelectorAll('.map-ground path')).toHaveLength(1));
});

test("the end of a track has its address although the start isn't found", async () => {
  const start = formatPosition(getStartPosition(tracks[0]!)!);
  answerWith(encodeURIComponent(start), { status: '0', info: 'ERROR' });
  startApp('vtl-run-track-list');
  await vi.waitFor(() => expect(getRows()[0]!.textContent).toContain('四川省'));
});

const countAddressRequests = () => getRequests('regeo').length;

test('places that are less than 100 m apart are looked up only once', async () => {
  tracks.forEach((track, i) => {
    const shift = i * 0.00001;
    Object.assign(track, { start_long: 104.0661 + shift, start_lat: 30.5731, end_long: 104.0901, end_lat: 30.5901 });
  });
  startApp('vtl-run-track-list');
  await vi.waitFor(() => expect(screen.getAllByText(/四川省/)).toHaveLength(2 * tracks.length));
  await waitForRequests();
  expect(countAddressRequests()).toBe(2);
});

test('a refused address ends the search for further ones until more tracks are loaded', async () => {
  setServerFailure({ kind: 'refused', path: 'regeo' });
  startApp('vtl-run-track-list');
  await vi.waitFor(() => expect(getRows()).toHaveLength(tracks.length));
  await waitForRequests();
  expect(countAddressRequests()).toBeGreaterThan(0);
  expect(countAddressRequests()).toBeLessThan(tracks.length);
});

test('the switch in the header turns track recording off, and a refused change is undone', async () => {
  const handler = vi.fn();
  const stop = subscribeTo('run-track', handler);
  const user = startApp('vtl-run-track-list');
  await vi.waitFor(() => expect(getRows()).not.toHaveLength(0));
  const toggle = screen.getByRole('switch');
  setServerFailure({ kind: 'refused', path: 'Device/setting' });
  await user.click(toggle);
  await answerDialogContaining('设置失败', 0);
  expect(toggle.getAttribute('aria-checked')).toBe('true');
  await vi.waitFor(() => expect(getRows()).not.toHaveLength(0));
  setServerFailure();
  await user.click(toggle);
  await answerDialogContaining('设置成功', 0);
  await waitForText('请在右上角打开行驶轨迹');
  expect(dashcams[0]!.cloudSettings.stroke_status).toBe(2);
  expect(handler.mock.calls).toEqual([[{ getTrackSwitch: true }], [{ getTrackSwitch: false }]]);
  stop();
});

test('the recording switch shows its new state although the reply is lost', async () => {
  const user = startApp('vtl-run-track-list');
  await vi.waitFor(() => expect(getRows()).not.toHaveLength(0));
  setServerFailure({ kind: 'lost', path: 'Device/setting', times: 1 });
  await user.click(screen.getByRole('switch'));
  await answerDialogContaining('设置成功', 0);
  await waitForText('请在右上角打开行驶轨迹');
  expect(screen.getByRole('switch').getAttribute('aria-checked')).toBe('false');
});

test('a track that fails to load offers a single retry for its map and summary', async () => {
  setServerFailure({ kind: 'silent', path: 'stroke' });
  const user = startApp('vtl-run-track-detail');
  const again = await screen.findByText('加载失败，点击重试');
  await waitForRequests();
  expect(screen.getAllByText('加载失败，点击重试')).toHaveLength(1);
  setServerFailure();
  await user.click(again);
  await waitForText('1.75公里');
});

test('no tracks are requested while track recording is off', async () => {
  const user = startApp('vtl-run-track-list', { data: { eye_device_id: 'eye-2', getTrackSwitch: false } });
  await waitForText('请在右上角打开行驶轨迹');
  await waitForRequests();
  expect(getRequests('stroke')).toEqual([]);
  await user.click(screen.getByRole('switch'));
  await answerDialogContaining('设置成功', 0);
  await waitForText('暂无任何行车轨迹');
});

test.each([
  [59 * 60 + 59, '59分'],
  [2 * 3600 + 300, '2时5分'],
  [26 * 3600, '26时0分'],
])('a duration of %i seconds is shown as %s', (seconds, text) => expect(formatDuration(seconds)).toBe(text));
test.each([
  [12345, '12.35公里'],
  [1005, '1.01公里'],
  [0, '0.00公里'],
])('a distance of %i metres is shown as %s', (metres, text) => expect(formatKilometres(metres)).toBe(text));
