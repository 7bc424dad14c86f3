import { screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { pressBack } from '@/engine/back';
import { dialog, toast } from '@/engine/dialogs';
import { listenTo, sendEvent } from '@/engine/events';
import { phone } from '@/engine/phone';
import { store } from '@/engine/store';
import { windows } from '@/engine/windows';
import { openInWin } from '@/widget/script/win';
import { changeAnswers, logIn, see, tap } from '../../../tests/hand';
import { startApp } from '../../../tests/phone';
import { quiet } from '../../../tests/pages';
import { happenings } from '../../../standin/dashcams/happenings';
import { dashcams as all, events } from '../../../standin/dashcams/world';
import { failNow } from '../../../standin/failure';
import { hubParam } from './examples';

const [ETC, PLAIN, MERCHANTS] = [0, 1, 2];
const cam = (number: number) => all[number]!;
const opened = () => windows.at(-1) as unknown as { name: string; param: { page: string; title: string; data: Record<string, unknown> } };
const says = (text: string) => vi.waitFor(() => expect(dialog.value?.text).toBe(text));
const states = () => screen.getAllByText(/^状态:/).map(({ textContent }) => textContent.trim());

test('slides and hub follow the phone from the own hotspot to a stranger\'s and to none', async () => {
  const user = startApp('vtl-index-frame');
  await screen.findByText('川AD39201');
  expect(states()).toEqual(['状态:未连接', '状态:未连接', '状态:未绑定']);
  phone.wifi = cam(PLAIN).wifi;
  await vi.waitFor(() => expect(states()).toEqual(['状态:未连接', '状态:已连接', '状态:未绑定']));
  await user.click(screen.getAllByText('连接设备')[1]!);
  expect(opened().param).toMatchObject({ title: '我的设备', data: { id: 'eye-2', imei: cam(PLAIN).imei, etc: 2, car_id: '2', carNum: '川AD39201', shebeistatus: 'YES' } });
  await screen.findByText('已连接', { selector: '.hub-device b' });
  await tap(user, 'Vantrel');
  expect(opened()).toMatchObject({ name: 'vtl-recorder', param: { data: { eye_device_id: 'eye-2', bind_token: cam(PLAIN).bound!.token } } });
  phone.wifi = cam(MERCHANTS).wifi;
  await screen.findByText('请先连接设备！');
  expect(states()).toEqual(['状态:未连接', '状态:未连接', '状态:未绑定']);
});

test('a knock shows among the messages of its dashcam, and a drive moves the car on the map', async () => {
  const moved = vi.fn();
  const stop = listenTo('locationchange', moved);
  const user = startApp('vtl-index-frame');
  await vi.waitFor(() => expect(screen.getAllByText('点击查看')).toHaveLength(3));
  events.splice(0);
  happenings['停车被撞']!(cam(ETC));
  happenings['驶出围栏']!(cam(PLAIN));
  sendEvent('refrsh_list', { eye_device_id: 'eye-2' });
  await quiet();
  expect(screen.getAllByText('点击查看')).toHaveLength(3);
  sendEvent('refrsh_list', { eye_device_id: 'eye-1' });
  await vi.waitFor(() => expect(screen.getAllByText('点击查看')).toHaveLength(1));
  await tap(user, /停车看管/);
  expect(opened()).toMatchObject({ name: 'vtl-info-detail', param: { data: { request_id: events.find(({ eye_device_id }) => eye_device_id === 'eye-1')!.request_id, eye_device_id: 'eye-1' } } });
  sendEvent('report_location', { type: cam(PLAIN).uuid, lon: 1, lat: 2 });
  sendEvent('report_location', { type: cam(ETC).uuid, lon: 3, lat: 4 });
  expect(moved).toHaveBeenCalledExactlyOnceWith({ type: cam(ETC).uuid, lon: 3, lat: 4 });
  stop();
});

test('a phone that wakes up finds the knock and the parking place that it has missed, and bothers nobody when it can\'t', async () => {
  const parked = vi.fn();
  const stop = listenTo('vtl-lastpark', parked);
  startApp('vtl-index-frame');
  await vi.waitFor(() => expect(screen.getAllByText('点击查看')).toHaveLength(3));
  sendEvent('closemqtt');
  events.splice(0);
  happenings['停车被撞']!(cam(ETC));
  cam(ETC).place = { long: 104.1, lat: 30.6 };
  happenings['熄火停车']!(cam(ETC));
  parked.mockClear();
  failNow({ kind: 'refused', path: 'device/event' });
  sendEvent('resume');
  await quiet();
  expect([toast.value, screen.getAllByText('点击查看').length]).toEqual([undefined, 3]);
  failNow();
  sendEvent('resume');
  await vi.waitFor(() => expect(screen.getAllByText('点击查看')).toHaveLength(1));
  await vi.waitFor(() => expect(parked).toHaveBeenCalledWith({ type: 'acc', uuid: cam(ETC).uuid, lon: 104.1, lat: 30.6 }));
  stop();
});

test('messages that the cloud refuses to tell are asked for again, and not said to be none', async () => {
  failNow({ kind: 'refused', path: 'device/event' });
  const user = startApp('vtl-index-frame');
  const again = await screen.findByText('没有加载出来，点击重试');
  expect(screen.queryByText('暂无收到任何消息~')).toBeNull();
  failNow();
  await user.click(again);
  await vi.waitFor(() => expect(screen.getAllByText('点击查看')).toHaveLength(3));
});

test('a new user is introduced to the dashcam, chooses a car and goes on to bind one', async () => {
  const user = startApp('vtl-index-frame', { as: 'newcomer' });
  await screen.findByText('Vantrel介绍');
  await screen.findByText('暂无收到任何消息~');
  await tap(user, '连接设备');
  await tap(user, '立即绑定');
  await says('请先选择车辆');
  await user.click(screen.getByRole('button', { name: '确定' }));
  await tap(user, 'Vantrel');
  await screen.findByText('请绑定设备！', { selector: '.dialog-toast' });
  windows.splice(1);
  sendEvent('bindaddcar', { car_id: '9', car_num: '川A00001', car_pro_sub: '' });
  await screen.findByText('川A00001');
  await tap(user, '连接设备');
  await tap(user, '立即绑定');
  expect(opened()).toMatchObject({ name: 'vtl-binding-device', param: { data: { car_id: '9' } } });
});

test('a guest sees the panel too, and is asked to log in', async () => {
  const user = startApp('vtl-index-frame', { as: 'guest' });
  await screen.findByText('Vantrel介绍');
  await tap(user, '连接设备');
  await vi.waitFor(() => expect(windows.at(-1)!.name).toBe('login'));
});

test.each([
  ['连接设备', '我的设备', '未连接'],
  ['我的车辆', '我的爱车', '行驶轨迹'],
])('an owner who logs in from "%s" finds the own dashcam there', async (row, title, text) => {
  const user = startApp('vtl-index-frame', { as: 'guest' });
  await screen.findByText('Vantrel介绍');
  await tap(user, row);
  await logIn(user);
  await see(title);
  await see(text);
});

test('a merchant finds the own shop, and calls it', async () => {
  const user = startApp('vtl-index-frame', { as: 'merchant' });
  await screen.findByText(/周一至周五 08:30-19:00/);
  await user.click(screen.getByLabelText('拨打电话'));
  expect(dialog.value?.title).toBe('拨打电话');
});

test('a login that has lapsed ends, and without an answer there is another try', async () => {
  failNow({ kind: 'silent', path: 'App/getIni' });
  failNow({ kind: 'broken', path: 'user/device' });
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const user = startApp('vtl-index-frame');
  await screen.findByText(/点击重试/);
  failNow();
  await tap(user, /点击重试/);
  await screen.findByText('川A8Z66K');
});

test.each([
  [1, 'vtl-Recharge-shebei'],
  [2, 'vtl2-rechange-fw'],
])('the fee of model %s is paid on its own page, from the reminder as from the row', async (etc, name) => {
  const user = startApp('vtl-shebei-fun', { data: { ...hubParam, etc } });
  await tap(user, '立即充值');
  expect(opened()).toMatchObject({ name, param: { data: { id: 'eye-1', user_zova_money: expect.stringMatching(/^\d+\.\d\d$/) as string } } });
  windows.splice(2);
  await tap(user, '服务费充值');
  expect(opened().name).toBe(name);
});

test('the guide shows the picture of the step that is tapped', async () => {
  const user = startApp('vtl-shebei-fun');
  await screen.findByText(/还有5天到期/);
  await tap(user, '操作介绍');
  await tap(user, '3');
  expect((await screen.findByAltText('第3步')).getAttribute('src')).toContain('3-');
});

test('the link page says whether the phone is on the own dashcam', async () => {
  const user = startApp('vtl-wifi-link');
  await tap(user, '未连接');
  await user.click(await screen.findByRole('button', { name: cam(ETC).wifi }));
  expect(phone.wifi).toBe(cam(ETC).wifi);
  await screen.findByText('已连接');
});

test('the cloud\'s switches follow what was set elsewhere, and go back when they are refused', async () => {
  const user = startApp('vtl-my-love-car');
  const isOn = (name: string) => screen.getByLabelText(name).getAttribute('aria-checked') === 'true';
  const [wifi, voice] = ['开机Wi-Fi设置', '语音唤醒Vantrel'] as const;
  await vi.waitFor(() => expect([isOn(wifi), isOn(voice)]).toEqual([true, true]));
  sendEvent('sync_setting', { uuid: cam(PLAIN).uuid, data: {} });
  expect(isOn(wifi)).toBe(true);
  sendEvent('sync_setting', { uuid: cam(ETC).uuid, data: { voice_status: 1 } });
  await vi.waitFor(() => expect([isOn(wifi), isOn(voice)]).toEqual([false, true]));
  await tap(user, '设置WI-FI密码');
  await says('请打开wifi设置');
  await user.click(screen.getByRole('button', { name: '确定' }));

  failNow({ kind: 'refused' });
  await user.click(screen.getByLabelText(wifi));
  await screen.findByText('服务器繁忙，请稍后再试');
  expect(isOn(wifi)).toBe(false);
  failNow();
  await user.click(screen.getByLabelText(voice));
  await says('语音唤醒已关闭');
  expect(cam(ETC).setting.voice_status).toBe(2);
});

test('settings that the cloud writes as texts are on at "1"; one that is set, though its answer was lost, is found to be so', async () => {
  changeAnswers('Device/setting', /"(\w+_(?:status|radius))":(\d+)/g, '"$1":"$2"');
  cam(ETC).setting.voice_status = 2;
  const user = startApp('vtl-my-love-car');
  const states = () => screen.getAllByRole('switch').map(one => one.getAttribute('aria-checked'));
  await vi.waitFor(() => expect(states()).toEqual(['true', 'false']));
  vi.spyOn(console, 'error').mockImplementation(() => {});
  failNow({ kind: 'lost', path: 'Device/setting', times: 1 });
  await user.click(screen.getByLabelText('语音唤醒Vantrel'));
  await says('语音唤醒已开启');
  await user.click(screen.getByRole('button', { name: '确定' }));
  await tap(user, '电子围栏设置');
  await vi.waitFor(() => expect(screen.getByRole('switch', { name: '电子围栏' }).getAttribute('aria-checked')).toBe('true'));
});

test('a plain dashcam has no such switches', async () => {
  startApp('vtl-my-love-car', { data: { isbind: true, eye_device_id: 'eye-2', uuid: cam(PLAIN).uuid, etc: 2 } });
  await screen.findByText('设置WI-FI密码');
  expect(screen.queryByRole('switch')).toBeNull();
});

const RULE = '8-20个字符，只支持大小写字母、数字，至少一个字母和一个数字';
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
])('the hotspot\'s password "%s", again "%s": %s', async (first, second, answer) => {
  const user = startApp('vtl-wifi-password');
  await screen.findByText('vantrel1001');
  if (first) await user.type(screen.getByPlaceholderText('请输入设置的WI-FI密码'), first);
  if (second) await user.type(screen.getByPlaceholderText('请再次确认WI-FI密码'), second);
  await tap(user, '确定');
  await says(answer);
  expect(cam(ETC).setting.wifi_password).toBe(answer === '密码设置成功' ? second : 'vantrel1001');
});

test('from the services to the panel under the map, and back there from a page that closes everything', async () => {
  phone.permissions.location = true;
  const user = startApp('index');
  await tap(user, '服务');
  await user.click(await screen.findByRole('button', { name: 'Vantrel' }));
  await vi.waitFor(() => expect(store.get('device_id')).toBe('eye-1'));
  openInWin({ name: 'vtl-bangding-success', page: 'vtl-bangding-success', title: '绑定成功', data: {} });
  await screen.findByText('绑定成功');
  pressBack();
  expect(windows.map(({ name }) => name)).toEqual(['root', 'services', 'olderindex']);
});
