import { screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { pressBack } from '@/engine/back';
import { progress } from '@/engine/dialogs';
import { sendEvent } from '@/engine/events';
import { phone } from '@/engine/phone';
import { openInWin } from '@/widget/script/win';
import { bindRequests, dashcams } from '../../../../standin/dashcams/world';
import { vehicles } from '../../../../standin/vehicles';
import { accounts } from '../../../../standin/world';
import { answerTo, changeAnswers, names, says, tap } from '../../../../tests/hand';
import { quiet } from '../../../../tests/pages';
import { startApp } from '../../../../tests/phone';

const NEW_ETC = 3, UNKNOWN_SIM = 4;
const cam = (place: number) => dashcams[place]!;
/** Everything but the SIM card, ready for the button. */
async function prepare(place: number) {
  phone.wifi = cam(place).wifi;
  const user = startApp('vtl-binding-device');
  const number = await screen.findByPlaceholderText('扫码不成功时可手动输入');
  await quiet();
  await user.type(number, cam(place).imei);
  await user.click(screen.getByRole('checkbox'));
  return user;
}

test('from the box to the home panel: a car is added and chosen, the right hotspot joined, the number scanned, and the dashcam bound', async () => {
  const user = startApp('vtl-index-frame', { as: 'newcomer' });
  await screen.findByText('Vantrel介绍');
  sendEvent('bindaddcar', { car_id: '', car_num: '', car_pro_sub: '' });
  vehicles.push({ ...vehicles[2]!, id: '90', car_guid: 'car-90', user: accounts.newcomer, car_num: '川A90909' });
  openInWin({ name: 'vtl-openCarInfo', page: 'public/vtl-pb-choose', title: '我的车辆', data: {} });
  await tap(user, '川A90909');
  await answerTo('确认将绑定此车辆？', 0);
  await vi.waitFor(() => expect(names()).toBe('root'));
  await screen.findByText('川A90909');
  await tap(user, '连接设备');
  await tap(user, '立即绑定');
  await says('请连接记录仪Wi-Fi热点');

  changeAnswers('user/device', '"etc":1', '"etc":"1"');
  // Somebody else's dashcam is nearer.
  phone.wifi = cam(2).wifi;
  await quiet();
  await tap(user, '去扫描');
  await user.type(await screen.findByLabelText('编号'), cam(NEW_ETC).imei);
  await user.click(screen.getByText('使用编号'));
  await user.click(screen.getByRole('button', { name: '绑定设备' }));
  await says('请输入正确的设备号');
  phone.wifi = cam(NEW_ETC).wifi;
  await quiet();
  await user.click(screen.getByRole('button', { name: '绑定设备' }));
  await says('请勾选免责声明');
  await user.click(screen.getByRole('checkbox'));
  await user.click(screen.getByRole('button', { name: '绑定设备' }));
  await screen.findByText('Mirelo养车定制全合成机油4L');
  expect(cam(NEW_ETC).bound).toMatchObject({ user: accounts.newcomer, car: '90' });
  await tap(user, '优惠券');
  await screen.findByText('定制全合成机油券');
  await screen.findByText('认购券');
  pressBack();
  await tap(user, '进入Vantrel');
  expect(names()).toBe('root');
  await vi.waitFor(() => expect(screen.queryByText('Vantrel介绍')).toBeNull());
});

test('a SIM card that the cloud doesn\'t know is proved by a code, which counts only for its number', async () => {
  const user = await prepare(UNKNOWN_SIM);
  await user.click(screen.getByRole('button', { name: '绑定设备' }));
  await says('请输入sim卡号');
  const sim = await screen.findByPlaceholderText('请输入sim卡号');
  await user.type(sim, '1440261100');
  await tap(user, '发送');
  await says('请输入正确卡号');
  await user.type(sim, '5');
  await user.click(screen.getByRole('button', { name: '绑定设备' }));
  await says('请发送验证码到设备');
  await tap(user, '发送');
  await says('验证码已发送到该设备');
  await user.type(sim, '6');
  await user.click(screen.getByRole('button', { name: '绑定设备' }));
  await quiet();
  expect(cam(UNKNOWN_SIM).bound).toBeUndefined();
  await user.type(sim, '{Backspace}');
  await user.click(screen.getByRole('button', { name: '绑定设备' }));
  await screen.findByText('进入Vantrel');
  expect(cam(UNKNOWN_SIM)).toMatchObject({ bound: { car: '3' }, sim: { number: '14402611005' } });
  expect(screen.queryByText('100股认购券')).toBeNull();
});

test('a hotspot that the phone has joined without a word is noticed by the tap', async () => {
  cam(NEW_ETC).answers = 'silent';
  const user = await prepare(NEW_ETC);
  await user.click(screen.getByRole('button', { name: '绑定设备' }));
  await says('请连接记录仪Wi-Fi热点');
  cam(NEW_ETC).answers = 'usual';
  await user.click(screen.getByRole('button', { name: '绑定设备' }));
  await vi.waitFor(() => expect(cam(NEW_ETC).bound).toBeDefined());
});

test.each([
  ['a refusal is told', { answers: 'refuses' }, 0, '设备忙，请稍后再试'],
  ['a dashcam that refuses since it is bound to this car already is done', { bound: { user: accounts.owner, car: '3', token: '', since: 0 } }, 0, '进入Vantrel'],
  ['a dashcam that falls silent is given up', { answers: 'silent' }, 30, '设备绑定失败请重新绑定'],
  ['the cloud\'s list counts too', { confirms: 'list' }, 20, '进入Vantrel'],
  ['a binding that the cloud never hears of ends', { confirms: 'never' }, 65, '绑定超时请重新绑定'],
] as const)('%s', async (_, behaviour, seconds, text) => {
  vi.useFakeTimers({ shouldAdvanceTime: true });
  try {
    const user = await prepare(NEW_ETC);
    Object.assign(cam(NEW_ETC), behaviour);
    await user.click(screen.getByRole('button', { name: '绑定设备' }));
    for (let passed = 0; passed < seconds; passed++) {
      await vi.advanceTimersByTimeAsync(1000);
      await quiet();
    }
    await screen.findByText(text);
    expect(progress.shown).toBe(false);
    if (!text.includes('超时')) return;
    sendEvent('device_bind_success');
    sendEvent('device_bind_success');
    expect(names()).toBe('root vtl-binding-device vtl-bangding-success');
  } finally { vi.useRealTimers(); }
});

test('a dashcam whose token has run out is bound at the next try', async () => {
  vi.useFakeTimers({ shouldAdvanceTime: true });
  try {
    const user = await prepare(UNKNOWN_SIM);
    await user.type(await screen.findByPlaceholderText('请输入sim卡号'), '14402611005');
    await tap(user, '发送');
    await says('验证码已发送到该设备');
    bindRequests[0]!.expires = 0;
    await user.click(screen.getByRole('button', { name: '绑定设备' }));
    for (let passed = 0; passed < 30; passed++) {
      await vi.advanceTimersByTimeAsync(1000);
      await quiet();
    }
    await answerTo('设备绑定失败请重新绑定', 0);
    await user.click(screen.getByRole('button', { name: '绑定设备' }));
    await screen.findByText('进入Vantrel');
    expect(cam(UNKNOWN_SIM).bound).toMatchObject({ car: '3' });
  } finally { vi.useRealTimers(); }
});

test('a dashcam of the user of which the cloud knows nothing more doesn\'t keep another from being bound', async () => {
  const user = await prepare(NEW_ETC);
  cam(NEW_ETC).bound = { user: accounts.owner, car: '3', token: '', since: 0 };
  changeAnswers('user/device', /\]\}$/g, ',{"eye_device_id":"eye-0","bind_token":"x"}]}');
  await user.click(screen.getByRole('button', { name: '绑定设备' }));
  await screen.findByText('进入Vantrel');
});

test('a car that has a dashcam already isn\'t bound again', async () => {
  startApp('vtl-binding-device', { data: { car_id: '1' } });
  await answerTo('该车辆已绑定记录仪', 0);
  await vi.waitFor(() => expect(names()).toBe('root'));
});

test('a refused car shows why, and the way on leads to a fresh list', async () => {
  const user = startApp('public/vtl-pb-common-status');
  await screen.findByText('添加车辆失败，该车牌已添加');
  await tap(user, '关闭');
  await screen.findByText('川B5K718');
  expect(names()).toBe('root commonStatus vtl-pb-choose');
});
