import { screen } from '@testing-library/vue';
import * as leaflet from 'leaflet';
import { expect, test, vi } from 'vitest';
import { sendEvent } from '@/engine/events';
import { phone } from '@/engine/phone';
import { dashcams } from '../../../../standin/dashcams/devices';
import { setServerFailure } from '../../../../standin/failure';
import { answerDialogContaining, expectToast, waitForRequests } from '../../../../tests/actions';
import { startApp } from '../../../../tests/start-app';

const [ETC, PLAIN] = [0, 1];
const getDashcam = (index: number) => dashcams[index]!;
const getFence = ({
  cloudSettings: { electric_fence_status, electric_fence_long, electric_fence_lat, electric_fence_radius },
}: (typeof dashcams)[number]) => [
  electric_fence_status,
  electric_fence_long,
  electric_fence_lat,
  electric_fence_radius,
];
const findSwitch = () => screen.findByRole('switch', { name: '电子围栏' });
const isOn = async () => (await findSwitch()).getAttribute('aria-checked') === 'true';
const countCircles = () => document.querySelectorAll('.map-ground path').length;
const getRadiusField = () => screen.getByPlaceholderText(/请输入围栏范围/);
const [lon, lat] = [104.2, 30.7];

test('a fence is moved to the centre of the map, and a refused change is undone', async () => {
  const user = startApp('vtl-electronic-fence-set');
  await screen.findByText('电子围栏600米');
  expect(await isOn()).toBe(true);
  const confirm = async () => user.click(await screen.findByRole('button', { name: '确定' }));
  await confirm();
  await answerDialogContaining('请输入电子围栏范围', 0);
  await user.type(getRadiusField(), '99');
  await confirm();
  await expectToast('电子围栏范围最低100米');
  await user.clear(getRadiusField());
  await user.type(getRadiusField(), '100');
  sendEvent('Mapdingwei', { lon, lat });
  setServerFailure({ kind: 'refused' });
  await confirm();
  await answerDialogContaining('服务器繁忙', 0);
  await screen.findByText('电子围栏600米');
  setServerFailure();
  await confirm();
  await answerDialogContaining('设置成功', 0);
  expect(getFence(getDashcam(ETC))).toEqual([1, lon, lat, 100]);
  await screen.findByText('电子围栏100米');

  sendEvent('sync_setting', {
    uuid: getDashcam(PLAIN).uuid,
    data: { ...getDashcam(ETC).cloudSettings, electric_fence_status: 2 },
  });
  expect(await isOn()).toBe(true);
  // Changes the cloud's data too, as its message about the last change may still come.
  getDashcam(ETC).cloudSettings.electric_fence_status = 2;
  sendEvent('sync_setting', { uuid: getDashcam(ETC).uuid, data: getDashcam(ETC).cloudSettings });
  await vi.waitFor(async () => expect(await isOn()).toBe(false));
  await confirm();
  await answerDialogContaining('请开启电子围栏', 0);
  // A message about the switch has no position.
  sendEvent('sync_setting', { uuid: getDashcam(ETC).uuid, data: { electric_fence_status: 2 } });
  sendEvent('Mapdingwei', { lon: 104.3, lat: 30.8 });
  await user.click(await findSwitch());
  await answerDialogContaining('设置成功', 0);
  expect(getFence(getDashcam(ETC))).toEqual([1, lon, lat, 100]);
});

test('the map stays where the user has moved it when the fence is only switched off', async () => {
  const showPlace = vi.spyOn(leaflet.Map.prototype, 'setView');
  const user = startApp('vtl-electronic-fence-set');
  await screen.findByText('电子围栏600米');
  await waitForRequests();
  (showPlace.mock.contexts[0] as leaflet.Map).setView([lat, lon], 12);
  showPlace.mockClear();
  await user.click(await findSwitch());
  await answerDialogContaining('设置成功', 0);
  expect([await isOn(), showPlace.mock.calls.length]).toEqual([false, 0]);
  await screen.findByText('电子围栏600米（未开启）');
});

test('a fence that failed to load is loaded again before its range can be changed', async () => {
  setServerFailure({ kind: 'refused', path: 'Device/setting' });
  const user = startApp('vtl-electronic-fence-set');
  const confirm = async () => user.click(await screen.findByRole('button', { name: '确定' }));
  await findSwitch();
  await waitForRequests();
  setServerFailure();
  await confirm();
  await expectToast('操作太快请重试');
  await screen.findByText('电子围栏600米');
});

test('the first fence is set around the centre of the map, even without a phone position', async () => {
  phone.position = 'none';
  const user = startApp('vtl-electronic-fence-set', { data: { eye_device_id: 'eye-2', uuid: 'VT26110002' } });
  await findSwitch();
  await waitForRequests();
  expect(countCircles()).toBe(0);
  sendEvent('Mapdingwei', { lon, lat });
  setServerFailure({ kind: 'refused' });
  await user.click(await findSwitch());
  await answerDialogContaining('服务器繁忙', 0);
  expect([await isOn(), countCircles()]).toEqual([false, 0]);
  // The change works, but its answer is lost.
  setServerFailure({ kind: 'lost', path: 'Device/setting', times: 1 });
  await user.click(await findSwitch());
  await answerDialogContaining('设置成功', 0);
  expect([await isOn(), countCircles()]).toEqual([true, 1]);
  expect(getFence(getDashcam(PLAIN))).toEqual([1, lon, lat, 500]);
});

test("a fence that hasn't loaded yet isn't overwritten", async () => {
  setServerFailure({ kind: 'silent', path: 'Device/setting' });
  const user = startApp('vtl-electronic-fence-set');
  await findSwitch();
  await waitForRequests();
  setServerFailure();
  await user.click(await findSwitch());
  await expectToast('操作太快请重试');
  await screen.findByText('电子围栏600米');
  expect(getFence(getDashcam(ETC))[3]).toBe(600);
});
