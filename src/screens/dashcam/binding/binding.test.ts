import { screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { pressBack } from '@/engine/back';
import { progress } from '@/engine/dialogs';
import { sendEvent } from '@/engine/events';
import { phone } from '@/engine/phone';
import { openInWin } from '@/widget/script/win';
import { bindRequests, dashcams } from '../../../../standin/dashcams/devices';
import { vehicles } from '../../../../standin/vehicles';
import { demoGuids, update } from '../../../../standin/world';
import { answerDialogContaining, joinWindowNames, expectToast, tap, waitForRequests } from '../../../../tests/actions';
import { replaceInResponses } from '../../../../tests/requests';
import { startApp } from '../../../../tests/start-app';

const NEW_ETC = 3;
/**
 * Index of a dashcam whose binding asks for a SIM number and a code, unlike the one at NEW_ETC.
 */
const UNKNOWN_SIM = 4;
const getDashcam = (index: number) => dashcams[index]!;
/** Fills in the form, except for the SIM card. */
async function prepare(index: number) {
  // Set before the app starts, so that the phone is already on this dashcam's hotspot when the
  // page opens.
  phone.wifi = getDashcam(index).wifi;
  const user = startApp('vtl-binding-device');
  const number = await screen.findByPlaceholderText('扫码不成功时可手动输入');
  await waitForRequests();
  await user.type(number, getDashcam(index).imei);
  await user.click(screen.getByRole('checkbox'));
  return user;
}

test("a new user chooses a car, joins the dashcam's hotspot, scans its number and binds it", async () => {
  const user = startApp('vtl-index-frame', { as: 'newcomer' });
  await screen.findByText('Vantrel介绍');
  sendEvent('bindaddcar', { car_id: '', car_num: '', car_pro_sub: '' });
  // The copy supplies the remaining fields; the new id 90 is the car expected in the binding at
  // the end.
  vehicles.push({ ...vehicles[2]!, id: '90', car_guid: 'car-90', user: demoGuids.newcomer, car_num: '川A90909' });
  openInWin({ name: 'vtl-openCarInfo', page: 'public/vtl-pb-choose', title: '我的车辆', data: {} });
  await tap(user, '川A90909');
  await answerDialogContaining('确认将绑定此车辆？', 0);
  await vi.waitFor(() => expect(joinWindowNames()).toBe('root'));
  await screen.findByText('川A90909');
  await tap(user, '连接设备');
  await tap(user, '立即绑定');
  await expectToast('请连接记录仪Wi-Fi热点');

  // From here on the device list carries etc as text instead of a number, so the pages after the
  // binding have to cope with that form.
  replaceInResponses('user/device', '"etc":1', '"etc":"1"');
  // Another user's dashcam.
  phone.wifi = getDashcam(2).wifi;
  await waitForRequests();
  await tap(user, '去扫描');
  // The phone is still on the hotspot of dashcam 2, so this number doesn't match and is rejected.
  // After the switch of Wi-Fi the same number passes, and the unticked disclaimer is the next
  // obstacle.
  await user.type(await screen.findByLabelText('编号'), getDashcam(NEW_ETC).imei);
  await user.click(screen.getByText('使用编号'));
  await user.click(screen.getByRole('button', { name: '绑定设备' }));
  await expectToast('请输入正确的设备号');
  phone.wifi = getDashcam(NEW_ETC).wifi;
  await waitForRequests();
  await user.click(screen.getByRole('button', { name: '绑定设备' }));
  await expectToast('请勾选免责声明');
  await user.click(screen.getByRole('checkbox'));
  await user.click(screen.getByRole('button', { name: '绑定设备' }));
  await screen.findByText('Mirelo养车定制全合成机油4L');
  expect(getDashcam(NEW_ETC).binding).toMatchObject({ user: demoGuids.newcomer, car: '90' });
  await tap(user, '优惠券');
  await screen.findByText('定制全合成机油券');
  await screen.findByText('认购券');
  pressBack();
  await tap(user, '进入Vantrel');
  expect(joinWindowNames()).toBe('root');
  await vi.waitFor(() => expect(screen.queryByText('Vantrel介绍')).toBeNull());
});

test('an unknown SIM card needs a code sent to the dashcam, which is valid only for that card', async () => {
  const user = await prepare(UNKNOWN_SIM);
  await user.click(screen.getByRole('button', { name: '绑定设备' }));
  await expectToast('请输入sim卡号');
  const sim = await screen.findByPlaceholderText('请输入sim卡号');
  // Ten digits are rejected as malformed. Adding 6 gives 14402611006, which is well formed but not
  // the card in this dashcam; replacing the 6 with 5 gives the right one, 14402611005.
  await user.type(sim, '1440261100');
  await tap(user, '发送');
  await expectToast('请输入正确卡号');
  await user.type(sim, '6');
  await tap(user, '发送');
  await answerDialogContaining('该号码不在这台设备中');
  await user.type(sim, '{Backspace}5');
  await user.click(screen.getByRole('button', { name: '绑定设备' }));
  await expectToast('请发送验证码到设备');
  await tap(user, '发送');
  await expectToast('验证码已发送到该设备');
  // The number becomes 144026110056, for which no code was sent.
  await user.type(sim, '6');
  await user.click(screen.getByRole('button', { name: '绑定设备' }));
  // Without this wait the next check could pass merely because the answer hadn't arrived yet.
  await waitForRequests();
  expect(getDashcam(UNKNOWN_SIM).binding).toBeUndefined();
  // Back to the number the code was sent for, which binds without sending another.
  await user.type(sim, '{Backspace}');
  await user.click(screen.getByRole('button', { name: '绑定设备' }));
  await screen.findByText('进入Vantrel');
  expect(getDashcam(UNKNOWN_SIM)).toMatchObject({ binding: { car: '3' }, sim: { number: '14402611005' } });
  expect(screen.queryByText('100股认购券')).toBeNull();
});

test('a tap on "绑定设备" checks again whether the phone has joined the dashcam\'s hotspot', async () => {
  getDashcam(NEW_ETC).answers = 'silent';
  const user = await prepare(NEW_ETC);
  await user.click(screen.getByRole('button', { name: '绑定设备' }));
  await expectToast('请连接记录仪Wi-Fi热点');
  getDashcam(NEW_ETC).answers = 'usual';
  await user.click(screen.getByRole('button', { name: '绑定设备' }));
  await vi.waitFor(() => expect(getDashcam(NEW_ETC).binding).toBeDefined());
});

test.each([
  ['a binding that the dashcam refuses shows the reason', { answers: 'refuses' }, 0, '设备忙，请稍后再试'],
  [
    'the binding succeeds if the dashcam is already bound to this car',
    { binding: { user: demoGuids.owner, car: '3', token: '', since: 0 } },
    0,
    '进入Vantrel',
  ],
  ['the binding fails if the dashcam stops responding', { answers: 'silent' }, 30, '设备绑定失败请重新绑定'],
  ['the binding succeeds once the cloud lists the dashcam', { confirms: 'list' }, 20, '进入Vantrel'],
  ['the binding times out if the cloud never confirms it', { confirms: 'never' }, 65, '绑定超时请重新绑定'],
] as const)('%s', async (_, behaviour, seconds, text) => {
  // The fake clock also moves along with real time, so that the polling of findBy and waitFor goes
  // on.
  vi.useFakeTimers({ shouldAdvanceTime: true });
  try {
    const user = await prepare(NEW_ETC);
    // Applied after the page has opened: a dashcam silent from the start would stop at the hotspot
    // message, and a car with a dashcam is turned away on opening.
    update(getDashcam(NEW_ETC), behaviour);
    await user.click(screen.getByRole('button', { name: '绑定设备' }));
    // One second at a time, so that replies are handled before later timers fire. The 30 seconds
    // pass the 20 seconds of patience, 20 pass the first look at the cloud's list after 16, and 65
    // pass the last one after 61.
    for (let passed = 0; passed < seconds; passed++) {
      await vi.advanceTimersByTimeAsync(1000);
      await waitForRequests();
    }
    await screen.findByText(text);
    expect(progress.shown).toBe(false);
    // Only the timeout row goes on: a late confirmation still opens the success page, and a second
    // one doesn't open it again.
    if (!text.includes('超时')) return;
    sendEvent('device_bind_success');
    sendEvent('device_bind_success');
    expect(joinWindowNames()).toBe('root vtl-binding-device vtl-bangding-success');
  } finally {
    // Restored even if a check fails, or the fake clock would leak into the tests that follow.
    vi.useRealTimers();
  }
});

test('binding succeeds at the second attempt when the first binding token has expired', async () => {
  vi.useFakeTimers({ shouldAdvanceTime: true });
  try {
    const user = await prepare(UNKNOWN_SIM);
    await user.type(await screen.findByPlaceholderText('请输入sim卡号'), '14402611005');
    await tap(user, '发送');
    await expectToast('验证码已发送到该设备');
    // Expires the request made by sending the code, so the first attempt can't complete.
    bindRequests[0]!.expires = 0;
    await user.click(screen.getByRole('button', { name: '绑定设备' }));
    for (let passed = 0; passed < 30; passed++) {
      await vi.advanceTimersByTimeAsync(1000);
      await waitForRequests();
    }
    // Closing the message leaves the form filled in, so a second tap on the button is enough.
    await answerDialogContaining('设备绑定失败请重新绑定', 0);
    await user.click(screen.getByRole('button', { name: '绑定设备' }));
    await screen.findByText('进入Vantrel');
    expect(getDashcam(UNKNOWN_SIM).binding).toMatchObject({ car: '3' });
  } finally {
    vi.useRealTimers();
  }
});

test("a dashcam with incomplete data in the cloud doesn't keep the user from binding another", async () => {
  const user = await prepare(NEW_ETC);
  getDashcam(NEW_ETC).binding = { user: demoGuids.owner, car: '3', token: '', since: 0 };
  // Inserts an entry without device_info before the closing bracket. The leading comma needs a
  // list that isn't empty. As the last entry it is the first one findLast meets, and the lookup
  // has to skip it to reach the entry for car 3.
  replaceInResponses('user/device', /\]\}$/g, ',{"eye_device_id":"eye-0","bind_token":"x"}]}');
  await user.click(screen.getByRole('button', { name: '绑定设备' }));
  await screen.findByText('进入Vantrel');
});

test("a car that already has a dashcam can't be bound to another one", async () => {
  startApp('vtl-binding-device', { data: { car_id: '1' } });
  await answerDialogContaining('该车辆已绑定记录仪', 0);
  await vi.waitFor(() => expect(joinWindowNames()).toBe('root'));
});

test('a refused car shows the reason, and closing the page opens the car list', async () => {
  const user = startApp('public/vtl-pb-common-status');
  await screen.findByText('添加车辆失败，该车牌已添加');
  await tap(user, '关闭');
  await screen.findByText('川B5K718');
  // The status page stays in the stack, beneath the car list.
  expect(joinWindowNames()).toBe('root commonStatus vtl-pb-choose');
});
