/*
 * Runs the dashcam panel and the pages reached from it in the whole app, against simulated
 * dashcams and their cloud. A test changes shared state such as `phone.wifi`, `events` or a
 * dashcam's settings, or sends an app event, and then waits for the screen to follow. Failures set
 * with `setServerFailure` last until they are reset, unless `times` limits them. Where nothing
 * should change, the test first waits for pending requests, because an early check would pass
 * without proving anything.
 */
import { screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { nextTick } from 'vue';
import { pressBack } from '@/engine/back';
import { dialog, toast } from '@/engine/dialogs';
import { subscribeTo, sendEvent } from '@/engine/events';
import { phone } from '@/engine/phone';
import { store } from '@/engine/store';
import { windows } from '@/engine/windows';
import { refreshPaths } from '@/widget/script/auto-refresh';
import { openInWin } from '@/widget/script/win';
import { dashcams, events } from '../../../standin/dashcams/devices';
import { simulatedEvents } from '../../../standin/dashcams/simulated-events';
import { type Failure, setServerFailure } from '../../../standin/failure';
import { answerDialogContaining, logIn, waitForText, tap, waitForRequests } from '../../../tests/actions';
import { getRequests, holdRequests, replaceInResponses } from '../../../tests/requests';
import { startApp } from '../../../tests/start-app';
import { hubParam } from './examples';

/**
 * Positions in `dashcams`. The first two belong to the ids `eye-1` and `eye-2` used below.
 */
const [ETC, PLAIN, MERCHANTS] = [0, 1, 2];
const getDashcam = (number: number) => dashcams[number]!;
/**
 * The last window is the one on top. The cast gives `param` the shape that the assertions read.
 */
const getTopWindow = () =>
  windows.at(-1) as unknown as { name: string; param: { page: string; title: string; data: Record<string, unknown> } };
/**
 * Compares the whole text and leaves the dialog open; a test that goes on has to press its button
 * itself.
 */
const expectDialog = (text: string) => vi.waitFor(() => expect(dialog.value?.text).toBe(text));
const getStateTexts = () => screen.getAllByText(/^状态:/).map(({ textContent }) => textContent.trim());

test('the dashcam slides and the hub show which dashcam the phone is connected to', async () => {
  const user = startApp('vtl-index-frame');
  await screen.findByText('川AD39201');
  expect(getStateTexts()).toEqual(['状态:未连接', '状态:未连接', '状态:未绑定']);
  phone.wifi = getDashcam(PLAIN).wifi;
  await vi.waitFor(() => expect(getStateTexts()).toEqual(['状态:未连接', '状态:已连接', '状态:未绑定']));
  // Each slide may have such a button; index 1 is the slide of 川AD39201, whose dashcam the phone
  // has just joined.
  await user.click(screen.getAllByText('连接设备')[1]!);
  expect(getTopWindow().param).toMatchObject({
    title: '我的设备',
    data: { id: 'eye-2', imei: getDashcam(PLAIN).imei, etc: 2, car_id: '2', carNum: '川AD39201', shebeistatus: 'YES' },
  });
  await screen.findByText('已连接', { selector: '.hub-device b' });
  await tap(user, 'Vantrel');
  expect(getTopWindow()).toMatchObject({
    name: 'vtl-recorder',
    param: { data: { eye_device_id: 'eye-2', bind_token: getDashcam(PLAIN).binding!.token } },
  });
  // This hotspot belongs to none of the cars on the slides, so the hub asks for a connection and
  // the second slide falls back to 未连接.
  phone.wifi = getDashcam(MERCHANTS).wifi;
  await screen.findByText('请先连接设备！');
  expect(getStateTexts()).toEqual(['状态:未连接', '状态:未连接', '状态:未绑定']);
});

test("a collision appears in its dashcam's messages, and the map gets the positions of the shown dashcam only", async () => {
  const moved = vi.fn();
  const stop = subscribeTo('locationchange', moved);
  const user = startApp('vtl-index-frame');
  await vi.waitFor(() => expect(screen.getAllByText('点击查看')).toHaveLength(3));
  // Empties the shared array in place. The rows on the screen stay until the panel loads its
  // messages again, which makes a reload visible as a change from 3 to 1.
  events.splice(0);
  simulatedEvents['停车被撞']!(getDashcam(ETC));
  simulatedEvents['驶出围栏']!(getDashcam(PLAIN));
  // The shown slide belongs to `eye-1`, so news about `eye-2` must not reload its messages: the
  // three old rows remain.
  sendEvent('refrsh_list', { eye_device_id: 'eye-2' });
  await waitForRequests();
  expect(screen.getAllByText('点击查看')).toHaveLength(3);
  sendEvent('refrsh_list', { eye_device_id: 'eye-1' });
  // Two events were created, but the one of the other dashcam isn't listed here.
  await vi.waitFor(() => expect(screen.getAllByText('点击查看')).toHaveLength(1));
  await tap(user, /停车看管/);
  expect(getTopWindow()).toMatchObject({
    name: 'vtl-info-detail',
    param: {
      data: {
        request_id: events.find(({ eye_device_id }) => eye_device_id === 'eye-1')!.request_id,
        eye_device_id: 'eye-1',
      },
    },
  });
  sendEvent('report_location', { type: getDashcam(PLAIN).uuid, lon: 1, lat: 2 });
  sendEvent('report_location', { type: getDashcam(ETC).uuid, lon: 3, lat: 4 });
  // Of the two reported positions only the second belongs to the shown dashcam, so exactly one is
  // passed on to the map.
  expect(moved).toHaveBeenCalledExactlyOnceWith({ type: getDashcam(ETC).uuid, lon: 3, lat: 4 });
  stop();
});

test('a resumed app loads missed messages and the parking place, without an error toast', async () => {
  const parked = vi.fn();
  const stop = subscribeTo('vtl-lastpark', parked);
  startApp('vtl-index-frame');
  await vi.waitFor(() => expect(screen.getAllByText('点击查看')).toHaveLength(3));
  // From here on the changes are made without an event that tells the panel; only `resume` makes
  // it catch up.
  sendEvent('closemqtt');
  events.splice(0);
  simulatedEvents['停车被撞']!(getDashcam(ETC));
  // Set before the simulated parking, so that the parking place has the coordinates expected at
  // the end.
  getDashcam(ETC).position = { long: 104.1, lat: 30.6 };
  simulatedEvents['熄火停车']!(getDashcam(ETC));
  // Forgets calls made while the panel opened; the later assertion can then be met only by what
  // follows.
  parked.mockClear();
  setServerFailure({ kind: 'refused', path: 'device/event' });
  sendEvent('resume');
  await waitForRequests();
  // A refused reload after resuming keeps the old rows and stays quiet, since the user hasn't
  // asked for anything.
  expect([toast.value, screen.getAllByText('点击查看').length]).toEqual([undefined, 3]);
  setServerFailure();
  sendEvent('resume');
  await vi.waitFor(() => expect(screen.getAllByText('点击查看')).toHaveLength(1));
  await vi.waitFor(() =>
    expect(parked).toHaveBeenCalledWith({ type: 'acc', uuid: getDashcam(ETC).uuid, lon: 104.1, lat: 30.6 }),
  );
  stop();
});

test("the dashcam's position is requested only while the map with it is shown", async () => {
  // Only intervals are faked, so a minute of polling passes at once while timeouts keep running in
  // real time.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  startApp('vtl-index-frame');
  await vi.waitFor(() => expect(screen.getAllByText('点击查看')).toHaveLength(3));
  const countRequestsInMinute = async () => {
    // Drops the requests recorded so far, so that the count covers this minute alone.
    vi.mocked(fetch).mockClear();
    vi.advanceTimersByTime(60_000);
    await waitForRequests();
    return getRequests('Device/location').length;
  };
  expect(await countRequestsInMinute()).toBeGreaterThan(0);
  // Covers the panel without closing it: polling has to pause here and start again after
  // `pressBack`.
  openInWin({ name: 'vtl-learn-more', page: 'vtl-learn-more', title: 'Vantrel介绍' });
  expect(await countRequestsInMinute()).toBe(0);
  pressBack();
  expect(await countRequestsInMinute()).toBeGreaterThan(0);
});

test('refused messages show a retry, not an empty list', async () => {
  setServerFailure({ kind: 'refused', path: 'device/event' });
  const user = startApp('vtl-index-frame');
  const again = await screen.findByText('加载失败，点击重试');
  // `queryByText` gives null for a missing text, where `getByText` would throw.
  expect(screen.queryByText('暂无收到任何消息~')).toBeNull();
  setServerFailure();
  await user.click(again);
  await vi.waitFor(() => expect(screen.getAllByText('点击查看')).toHaveLength(3));
});

test('a new user has to choose a car before binding a dashcam', async () => {
  const user = startApp('vtl-index-frame', { as: 'newcomer' });
  await screen.findByText('Vantrel介绍');
  await screen.findByText('暂无收到任何消息~');
  await tap(user, '连接设备');
  await tap(user, '立即绑定');
  await expectDialog('请先选择车辆');
  await user.click(screen.getByRole('button', { name: '确定' }));
  await screen.findByText('选择绑定车辆');
  // Leaves the choice without picking a car, so the tap on Vantrel still meets a user without a
  // dashcam.
  pressBack();
  await tap(user, 'Vantrel');
  await screen.findByText('请绑定设备！', { selector: '.dialog-toast' });
  // Keeps only the root window, which takes the user back to the panel.
  windows.splice(1);
  // Delivers a chosen car as the car page would. Binding now opens at once and receives car 9.
  sendEvent('bindaddcar', { car_id: '9', car_num: '川A00001', car_pro_sub: '' });
  await screen.findByText('川A00001');
  await tap(user, '连接设备');
  await tap(user, '立即绑定');
  expect(getTopWindow()).toMatchObject({ name: 'vtl-binding-device', param: { data: { car_id: '9' } } });
});

test('an owner who binds a dashcam without a chosen car goes on with the one that he picks', async () => {
  const user = startApp('vtl-shebei-fun', { data: { car_id: '', shebeistatus: 'NO' } });
  await tap(user, '立即绑定');
  await answerDialogContaining('请先选择车辆', 0);
  await tap(user, '川B5K718');
  // No second tap on 立即绑定 is needed: picking the car continues the interrupted binding with its
  // id.
  await vi.waitFor(() =>
    expect(getTopWindow()).toMatchObject({ name: 'vtl-binding-device', param: { data: { car_id: '3' } } }),
  );
});

test('a guest sees the dashcam panel and is asked to log in after tapping "连接设备"', async () => {
  const user = startApp('vtl-index-frame', { as: 'guest' });
  await screen.findByText('Vantrel介绍');
  await tap(user, '连接设备');
  await vi.waitFor(() => expect(windows.at(-1)!.name).toBe('login'));
});

// Each row names the entry that is tapped, the title of the page expected after the login and a
// text that appears there only with a dashcam's data.
test.each([
  ['连接设备', '我的设备', '未连接'],
  ['我的车辆', '我的爱车', '行驶轨迹'],
])('an owner who logs in after tapping "%s" sees the dashcam there', async (row, title, text) => {
  const user = startApp('vtl-index-frame', { as: 'guest' });
  await screen.findByText('Vantrel介绍');
  await tap(user, row);
  await logIn(user);
  await waitForText(title);
  await waitForText(text);
});

test('a merchant sees their own shop on the dashcam panel and can call it', async () => {
  const user = startApp('vtl-index-frame', { as: 'merchant' });
  await screen.findByText(/周一至周五 08:30-19:00/);
  await user.click(screen.getByLabelText('拨打电话'));
  expect(dialog.value?.title).toBe('拨打电话');
});

// The first failure has no path and hits every request; the second breaks only the list of
// dashcams.
test.each<[string, Failure]>([
  ['no server answers', { kind: 'silent' }],
  ['the list of dashcams fails to load', { kind: 'broken', path: 'user/device' }],
])('the dashcam panel offers a retry when %s', async (_, failure) => {
  setServerFailure(failure);
  const user = startApp('vtl-index-frame');
  await screen.findByText(/点击重试/);
  setServerFailure();
  await tap(user, /点击重试/);
  await screen.findByText('川A8Z66K');
});

test("while the dashcams' cloud doesn't answer, the panel shows the merchant and asks no server without end", async () => {
  setServerFailure({ kind: 'silent', path: 'user/device' });
  vi.spyOn(console, 'error').mockImplementation(() => {});
  startApp('vtl-index-frame', { as: 'merchant' });
  await screen.findByText(/周一至周五/);
  const retry = await screen.findByText(/点击重试/);
  await waitForRequests();
  // Asks for the list again while it still fails. If each failure caused another request, the wait
  // below would not settle; the retry must also remain the same element.
  refreshPaths(['user/device']);
  await waitForRequests();
  expect(retry.isConnected).toBe(true);
});

test('the dashcam panel shows the dashcams although the login check gets no answer', async () => {
  setServerFailure({ kind: 'silent', path: 'App/getIni' });
  startApp('vtl-index-frame');
  await screen.findByText('川A8Z66K');
});

test.each([
  [1, 'vtl-Recharge-shebei'],
  [2, 'vtl2-rechange-fw'],
])('for model %s, the fee reminder and the fee row open the same payment page', async (etc, name) => {
  const user = startApp('vtl-shebei-fun', { data: { ...hubParam, etc } });
  // Button 1 goes to the payment page, while button 0 in other tests just dismisses the reminder.
  await answerDialogContaining('还有5天到期', 1);
  await vi.waitFor(() => expect(getTopWindow().name).toBe(name));
  // The amount is a string with two decimals: "12.50" matches, but "12.5" or a number doesn't.
  expect(getTopWindow()).toMatchObject({
    param: { data: { id: 'eye-1', user_zova_money: expect.stringMatching(/^\d+\.\d\d$/) as string } },
  });
  // Leaves the root and the hub, so that the fee row is tried from the same place as the reminder.
  windows.splice(2);
  await tap(user, '服务费充值');
  expect(getTopWindow().name).toBe(name);
});

test('the guide shows the picture of the step that is tapped', async () => {
  const user = startApp('vtl-shebei-fun');
  // The reminder covers the hub and has to be dismissed before the guide can be opened.
  await answerDialogContaining('还有5天到期', 0);
  await tap(user, '操作介绍');
  expect((await screen.findByText('1')).getAttribute('aria-current')).toBe('step');
  // The picture has a page of its own, which may load later than the steps.
  await screen.findByAltText('第1步');
  await tap(user, '3');
  expect((await screen.findByAltText('第3步')).getAttribute('src')).toContain('3-');
});

test("the Wi-Fi page shows when the phone has joined the dashcam's hotspot", async () => {
  const user = startApp('vtl-wifi-link');
  await tap(user, '未连接');
  await user.click(await screen.findByRole('button', { name: getDashcam(ETC).wifi }));
  expect(phone.wifi).toBe(getDashcam(ETC).wifi);
  await screen.findByText('已连接');
});

test('of two dashcams, the Wi-Fi page shows only the expected one as connected', async () => {
  startApp('vtl-wifi-link', { data: { imei: getDashcam(ETC).imei } });
  phone.wifi = getDashcam(PLAIN).wifi;
  // The phone is on a dashcam's hotspot, but not on the one whose IMEI was passed, and that must
  // not count as connected.
  await screen.findByText('连接了其他设备');
  phone.wifi = getDashcam(ETC).wifi;
  await screen.findByText('已连接');
});

test('the Wi-Fi page still shows the connection when an older check fails late', async () => {
  startApp('vtl-wifi-link');
  await screen.findByText('未连接');
  const held = holdRequests('/hotspot/-/');
  // Makes sure that a check from before the connection is really under way; it can then end after
  // the newer one.
  await vi.waitUntil(() => held.length);
  phone.wifi = getDashcam(ETC).wifi;
  await screen.findByText('已连接');
  for (const goOn of held) goOn();
  await waitForRequests();
  // Throws if a late failure has replaced the newer result.
  screen.getByText('已连接');
});

test('the cloud switches follow changes made elsewhere, and a refused change is undone', async () => {
  const user = startApp('vtl-my-love-car');
  const isOn = (name: string) => screen.getByLabelText(name).getAttribute('aria-checked') === 'true';
  const [wifi, voice] = ['开机Wi-Fi设置', '语音唤醒Vantrel'] as const;
  await vi.waitFor(() => expect([isOn(wifi), isOn(voice)]).toEqual([true, true]));
  sendEvent('sync_setting', { uuid: getDashcam(PLAIN).uuid, data: {} });
  // The message for another dashcam is ignored by its `uuid`, so there is no request to wait for;
  // one tick lets a wrong change reach the screen.
  await nextTick();
  expect([isOn(wifi), isOn(voice)]).toEqual([true, true]);
  // The message has no Wi-Fi switch, and a missing switch counts as off. `voice_status` 1 means
  // on.
  sendEvent('sync_setting', { uuid: getDashcam(ETC).uuid, data: { voice_status: 1 } });
  await vi.waitFor(() => expect([isOn(wifi), isOn(voice)]).toEqual([false, true]));
  await tap(user, '设置WI-FI密码');
  await expectDialog('请打开wifi设置');
  await user.click(screen.getByRole('button', { name: '确定' }));

  setServerFailure({ kind: 'refused' });
  await user.click(screen.getByLabelText(wifi));
  await screen.findByText('服务器繁忙，请稍后再试');
  // The tapped switch shows the pending value while it is being saved; the refusal removes that
  // value and the saved one, off, shows again.
  expect(isOn(wifi)).toBe(false);
  setServerFailure();
  await user.click(screen.getByLabelText(voice));
  await expectDialog('语音唤醒已关闭');
  // The cloud stores 2 for off, not 0.
  expect(getDashcam(ETC).cloudSettings.voice_status).toBe(2);
});

test('cloud settings may arrive as strings, and a switch stays on although the reply is lost', async () => {
  // Turns `"voice_status":2` into `"voice_status":"2"`, and does the same for the fence's radius.
  // Comparisons with numbers hold only if the page converts the values.
  replaceInResponses('Device/setting', /"(\w+_(?:status|radius))":(\d+)/g, '"$1":"$2"');
  getDashcam(ETC).cloudSettings.voice_status = 2;
  const user = startApp('vtl-my-love-car');
  const getSwitchStates = () => screen.getAllByRole('switch').map(one => one.getAttribute('aria-checked'));
  await vi.waitFor(() => expect(getSwitchStates()).toEqual(['true', 'false']));
  // Set after the switches have loaded, because the path matches reading as well as saving. The
  // cloud applies the change but its answer is lost; the page then reads the settings again and
  // finds the new value there.
  setServerFailure({ kind: 'lost', path: 'Device/setting', times: 1 });
  await user.click(screen.getByLabelText('语音唤醒Vantrel'));
  await expectDialog('语音唤醒已开启');
  await user.click(screen.getByRole('button', { name: '确定' }));
  await tap(user, '电子围栏设置');
  await vi.waitFor(() =>
    expect(screen.getByRole('switch', { name: '电子围栏' }).getAttribute('aria-checked')).toBe('true'),
  );
});

test('a dashcam without ETC has no cloud switches', async () => {
  startApp('vtl-my-love-car', { data: { isbind: true, eye_device_id: 'eye-2', uuid: getDashcam(PLAIN).uuid, etc: 2 } });
  // Waits for the page itself; on an empty screen the missing switches would prove nothing.
  await screen.findByText('设置WI-FI密码');
  expect(screen.queryByRole('switch')).toBeNull();
});

const RULE = '8-20个字符，只支持大小写字母、数字，至少一个字母和一个数字';
// The limits are tried from both sides: `abc1234` has 7 characters and `a1234567890123456789x` has
// 21. `abc_12345` is long enough but contains an underscore. A repetition of `abcd` reports the
// rule, not a difference, so both fields are checked against the rule before they are compared.
test.each([
  ['', '', '密码不能为空'],
  ['abcdefgh', '', RULE],
  ['12345678', '', RULE],
  ['abc1234', '', RULE],
  ['abc_12345', '', RULE],
  ['a1234567890123456789x', '', RULE],
  ['abcd1234', '', '请填写确认密码'],
  ['abcd1234', 'abcd', RULE],
  ['abcd1234', 'abcd1235', '两次密码输入不同'],
  ['abcd1234', 'abcd1234', '密码设置成功'],
])('the hotspot password "%s", repeated as "%s", shows: %s', async (first, second, expected) => {
  const user = startApp('vtl-wifi-password');
  await screen.findByText('vantrel1001');
  // An empty string stands for a field that the user never touches.
  if (first) await user.type(screen.getByPlaceholderText('请输入设置的WI-FI密码'), first);
  if (second) await user.type(screen.getByPlaceholderText('请再次确认WI-FI密码'), second);
  await tap(user, '确定');
  await expectDialog(expected);
  // The password in the cloud changes only in the accepted case; after each other message the old
  // one must still be there.
  expect(getDashcam(ETC).cloudSettings.wifi_password).toBe(expected === '密码设置成功' ? second : 'vantrel1001');
});

test('leaving the binding result returns to the dashcam panel opened from "服务"', async () => {
  phone.permissions.location = true;
  const user = startApp('index');
  await tap(user, '服务');
  await user.click(await screen.findByRole('button', { name: 'Vantrel' }));
  // Waits until the panel has stored its dashcam, so that the result page opens over a loaded
  // panel.
  await vi.waitFor(() => expect(store.get('device_id')).toBe('eye-1'));
  openInWin({ name: 'vtl-bangding-success', page: 'vtl-bangding-success', title: '绑定成功', data: {} });
  await screen.findByText('绑定成功');
  pressBack();
  // One step back closes only the result. The panel, here named `olderindex`, is on top again,
  // with the services page below it.
  expect(windows.map(({ name }) => name)).toEqual(['root', 'services', 'olderindex']);
});
