import { fireEvent, screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { dialog, toast } from '@/engine/dialogs';
import { listenTo } from '@/engine/events';
import { dashcams } from '../../../../standin/dashcams/world';
import { tracks } from '../../../../standin/dashcams/tracks';
import { failNow } from '../../../../standin/failure';
import { answerTo, see } from '../../../../tests/hand';
import { quiet } from '../../../../tests/pages';
import { startApp } from '../../../../tests/phone';
import { distanceText, durationText } from './track';

const rows = () => screen.queryAllByRole('button', { name: /^起点/ });

test('all tracks show with their places, one opens on the map, and a long press deletes one', async () => {
  const user = startApp('vtl-run-track-list');
  await vi.waitFor(() => expect(rows()).toHaveLength(11));
  await see('暂无更多行车轨迹');
  expect(rows()[2]!.textContent).toMatch(/终点/);
  await vi.waitFor(() => expect(screen.getAllByText(/四川省/)).toHaveLength(21));
  const asked = vi.mocked(fetch).mock.calls.map(([url]) => String(url)).filter(url => url.includes('regeo'));
  expect(new Set(asked).size).toBe(asked.length);

  const [first] = rows();
  let fewest = rows().length;
  const watcher = new MutationObserver(() => { fewest = Math.min(fewest, rows().length); });
  watcher.observe(document.body, { childList: true, subtree: true });
  await fireEvent.pointerDown(first!, { isPrimary: true });
  await vi.waitUntil(() => dialog.value);
  // Its answer is lost.
  vi.spyOn(console, 'error').mockImplementation(() => {});
  failNow({ kind: 'lost', path: 'stroke', times: 1 });
  await answerTo('确定删除该行驶轨迹', 0);
  await fireEvent.pointerUp(first!);
  await vi.waitFor(() => expect(rows()).toHaveLength(10));
  await quiet();
  watcher.disconnect();
  // A list that is empty for a moment jumps to its top.
  expect([fewest, rows().length]).toEqual([10, 10]);
  expect(tracks.some(({ request_id }) => request_id === 'track-1')).toBe(false);
  expect(toast.value).toBeUndefined();
  await user.click(rows()[0]!);
  await see('17分');
  await see('1.75公里');
  await vi.waitFor(() => expect(document.querySelectorAll('.map-ground path')).toHaveLength(1));
});

test('recording is switched in the header; a refused switch goes back, and the list with it', async () => {
  const told = vi.fn();
  const stop = listenTo('run-track', told);
  const user = startApp('vtl-run-track-list');
  await vi.waitFor(() => expect(rows()).not.toHaveLength(0));
  const toggle = screen.getByRole('switch');
  failNow({ kind: 'refused', path: 'Device/setting' });
  await user.click(toggle);
  await answerTo('设置失败', 0);
  expect(toggle.getAttribute('aria-checked')).toBe('true');
  await vi.waitFor(() => expect(rows()).not.toHaveLength(0));
  failNow();
  await user.click(toggle);
  await answerTo('设置成功', 0);
  await see('请在右上角打开行驶轨迹');
  expect(dashcams[0]!.setting.stroke_status).toBe(2);
  expect(told.mock.calls).toEqual([[{ getTrackSwitch: true }], [{ getTrackSwitch: false }]]);
  stop();
});

test('a switch whose answer is lost shows what the cloud has', async () => {
  const user = startApp('vtl-run-track-list');
  await vi.waitFor(() => expect(rows()).not.toHaveLength(0));
  vi.spyOn(console, 'error').mockImplementation(() => {});
  failNow({ kind: 'lost', path: 'Device/setting', times: 1 });
  await user.click(screen.getByRole('switch'));
  await answerTo('设置成功', 0);
  await see('请在右上角打开行驶轨迹');
  expect(screen.getByRole('switch').getAttribute('aria-checked')).toBe('false');
});

test('a drive that didn\'t come offers one other try, for the map and its summary', async () => {
  failNow({ kind: 'silent', path: 'stroke' });
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const user = startApp('vtl-run-track-detail');
  const again = await screen.findByText('没有加载出来，点击重试');
  await quiet();
  expect(screen.getAllByText('没有加载出来，点击重试')).toHaveLength(1);
  failNow();
  await user.click(again);
  await see('1.75公里');
});

test('nothing is asked for while recording is off', async () => {
  const user = startApp('vtl-run-track-list', { data: { eye_device_id: 'eye-2', getTrackSwitch: false } });
  await see('请在右上角打开行驶轨迹');
  await quiet();
  expect(vi.mocked(fetch).mock.calls.filter(([url]) => String(url).includes('stroke'))).toEqual([]);
  await user.click(screen.getByRole('switch'));
  await answerTo('设置成功', 0);
  await see('暂无任何行车轨迹');
});

test.each([[59 * 60 + 59, '59分'], [2 * 3600 + 300, '2时5分'], [26 * 3600, '26时0分']])('%i seconds are %s', (seconds, text) => expect(durationText(seconds)).toBe(text));
test.each([[12345, '12.35公里'], [1005, '1.01公里'], [0, '0.00公里']])('%i metres are %s', (metres, text) => expect(distanceText(metres)).toBe(text));
