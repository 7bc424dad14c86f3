/*
 * Operates the dashcam's settings pages and compares what the user sees with what the test dashcam
 * has stored. Each test sets the scene through shared state: the dashcam's `answers` and
 * `confirms`, the phone's `wifi`, and `setServerFailure` for lost, silent or refused requests.
 * Unbinding and changing the SIM card need two parties, first the dashcam and then the cloud,
 * whose confirmation comes as an event, through its list or not at all. Those tests wait until the
 * page is waiting before they move the clock.
 */
import { fireEvent, screen } from '@testing-library/vue';
import { expect, onTestFinished, test, vi } from 'vitest';
import { watch } from 'vue';
import { clearOverlays, dialog, progress, toast } from '@/engine/dialogs';
import { REQUEST_RETRY_PAUSES_MS } from '@/engine/host-headers';
import { sendEvent } from '@/engine/events';
import { phone } from '@/engine/phone';
import { windows } from '@/engine/windows';
import { openExample } from '@/screens/examples';
import { refreshPaths } from '@/widget/script/auto-refresh';
import { dashcams as userDashcams } from '@/widget/script/dashcam';
import { isListeningToDashcams } from '@/widget/script/dashcam/mqtt';
import { type Dashcam, dashcams } from '../../../../standin/dashcams/devices';
import { REFUSAL_REASON, setServerFailure } from '../../../../standin/failure';
import { update } from '../../../../standin/world';
import { answerDialogContaining, expectToast, waitForText, tap, waitForRequests } from '../../../../tests/actions';
import { speedUpTimers, waitSeconds } from '../../../../tests/fast-timers';
import { replaceInResponses } from '../../../../tests/requests';
import { startApp } from '../../../../tests/start-app';

speedUpTimers();

const getDashcam = (number = 0) => dashcams[number]!;
/**
 * Reads the switch as the user sees it. The tests compare it with `recorderSettings`, which is
 * what the dashcam has really taken.
 */
const isOn = (name: string) => screen.getByLabelText(name).getAttribute('aria-checked') === 'true';
/**
 * The version is part of the loaded settings, so its text shows that they have arrived and may be
 * changed.
 */
const waitForInfo = () => waitForText('V3.2.18');

test("a switch changes the dashcam's settings, and is undone if the dashcam refuses or is silent", async () => {
  const user = startApp('vtl-recorder-setting');
  // Taps a switch and closes the dialog that follows. Waiting for the dialog's text keeps two
  // changes from overlapping.
  const flip = async (name: string, text: string) => {
    await user.click(screen.getByLabelText(name));
    await answerDialogContaining(text, 0);
  };
  await waitForInfo();
  await flip('ADAS', 'ADAS已关闭');
  // Switching ADAS off takes its three reminders along. While it is off, a reminder can't be
  // switched on, as the next step shows.
  expect(getDashcam().recorderSettings).toMatchObject({ adas: 0, lane: 0, car: 0, stopgo: 0 });
  await flip('ADAS车道偏离提醒', '请先打开ADAS');
  await flip('ADAS', 'ADAS已打开');
  await flip('ADAS前车起步提醒', 'ADAS前车起步已关闭');
  expect(getDashcam().recorderSettings).toMatchObject({ adas: 1, lane: 1, car: 1, stopgo: 0 });
  await flip('后置摄像头', '后置摄像头关闭将无法进行车内录像');
  await flip('FM', 'FM已打开');
  expect(getDashcam().recorderSettings).toMatchObject({ fm: 1, pon: 0, frequency: 8800, fcamera: 0 });

  // Loses a single reply, so the request that follows gets through. The dashcam has switched FM
  // off although its answer is missing, and the switch must show that.
  setServerFailure({ kind: 'lost', path: '/device/', times: 1 });
  await flip('FM', 'FM已关闭');
  expect(isOn('FM')).toBe(false);
  getDashcam().answers = 'refuses';
  await user.click(screen.getByLabelText('ADAS'));
  await expectToast('设备忙，请稍后再试');
  // After the refusal the values are those from before the tap. The last one was switched off
  // earlier in this test.
  expect(['ADAS', 'ADAS车道偏离提醒', 'ADAS前车起步提醒'].map(isOn)).toEqual([true, true, false]);
  getDashcam().answers = 'silent';
  await flip('录音', '录音设置失败');
  expect(isOn('录音')).toBe(true);
  // Moves the phone to the hotspot of another dashcam. The command must not reach that one, so its
  // `audio` still has to be 1 at the end.
  phone.wifi = getDashcam(2).wifi;
  await vi.waitFor(() => expect(userDashcams.connectedImei).toBe(''));
  await user.click(screen.getByLabelText('录音'));
  await expectToast('请连接设备wifi');
  expect(isOn('录音')).toBe(true);
  expect(getDashcam(2).recorderSettings.audio).toBe(1);
});

test('the settings work with a dashcam that sends numbers as strings and its IMEI as a number', async () => {
  // These values reveal missing conversions: the string "0" counts as true, which would show the
  // sound as on, and "3" + 1 gives "31" instead of 4.
  update(getDashcam().recorderSettings, { audio: 0, volume: 3 });
  // Turns `"volume":3` into `"volume":"3"`. The IMEI is sent in quotes and so isn't matched here;
  // the next line takes its quotes away.
  replaceInResponses('/device/', /"(\w+)":(\d+)(?=[,}])/g, '"$1":"$2"');
  replaceInResponses('/device/', /"imei":"(\d+)"/g, '"imei":$1');
  const user = startApp('vtl-recorder-setting');
  await waitForInfo();
  expect(['录音', '电子狗'].map(isOn)).toEqual([false, true]);
  await user.click(document.querySelector('.van-stepper__plus')!);
  await vi.waitFor(() => expect(getDashcam().recorderSettings.volume).toBe(4));
  await vi.waitFor(() => expect(userDashcams.connectedImei).toBe(getDashcam().imei));
});

test('switches tapped in quick succession are sent one after the other', async () => {
  startApp('vtl-recorder-setting');
  await waitForInfo();
  // Clicks directly without waiting, so that the three taps come before the first reply. The
  // dialogs then have to appear in the order of the taps.
  for (const name of ['ADAS前车起步提醒', 'ADAS车道偏离提醒', '电子狗']) screen.getByLabelText(name).click();
  for (const text of ['ADAS前车起步已打开', 'ADAS车道偏离已关闭', '电子狗已关闭'])
    await answerDialogContaining(text, 0);
  // If a later command carried values from before the earlier ones, it would undo them. Here the
  // three changes all hold.
  expect(getDashcam().recorderSettings).toMatchObject({ adas: 1, stopgo: 1, lane: 0, car: 1, dogs: 0 });
});

test.each([
  ['vtl-recorder-setting', '', 'V3.2.18'],
  ['vtl-change-FM', '确定更换', '88.0'],
  ['vtl-collision-sensitivity', '完成', '60'],
] as const)('%s sends no changes until the settings of the dashcam have loaded', async (page, saveText, loadedText) => {
  getDashcam().answers = 'silent';
  const user = startApp(page);
  await waitForText(/点击重试/);
  await waitForRequests();
  // Forgets the requests made while loading, so that the check below sees just those that the tap
  // causes.
  vi.mocked(fetch).mockClear();
  // On this page the tap on a switch is itself the change. The other two pages send theirs with a
  // button.
  if (page === 'vtl-recorder-setting') await user.click(screen.getByLabelText('电子狗'));
  if (page === 'vtl-change-FM') await user.type(screen.getByRole('textbox'), '88');
  if (page !== 'vtl-recorder-setting') await tap(user, saveText);
  await expectToast('请连接设备wifi');
  // Asking for the settings again is allowed; a request without `"info"` in its body would be a
  // change.
  expect(vi.mocked(fetch).mock.calls.filter(([, sent]) => !String(sent?.body).includes('"info"'))).toEqual([]);
  clearOverlays();
  getDashcam().answers = 'usual';
  await tap(user, /点击重试/);
  await waitForText(loadedText);
  await waitForRequests();
  expect(toast.value).toBeUndefined();
});

test('the FM page says why its settings fail to load when it opens, but not after a reload in the background', async () => {
  startApp('vtl-change-FM');
  await waitForText('88.0');
  getDashcam().answers = 'silent';
  // Reloads the settings as a background refresh would. Nobody has asked for it, so its failure
  // stays silent, while opening the page anew below shows the reason.
  refreshPaths(['info']);
  await waitSeconds(1);
  await waitForRequests();
  expect(toast.value).toBeUndefined();
  startApp('vtl-change-FM');
  await expectToast('请连接设备wifi');
});

test('a tap changes the volume, and a refused change is undone', async () => {
  getDashcam().recorderSettings.volume = 13;
  const user = startApp('vtl-recorder-setting');
  await waitForInfo();
  const [less, more] = ['minus', 'plus'].map(name => document.querySelector(`.van-stepper__${name}`)!) as [
    Element,
    Element,
  ];
  // Three taps from 13 would lead to 16, but the volume ends at 15.
  for (let i = 0; i < 3; i++) await user.click(more);
  await vi.waitFor(() => expect(getDashcam().recorderSettings.volume).toBe(15));
  getDashcam().answers = 'refuses';
  await user.click(less);
  await expectToast('设备忙，请稍后再试');
  // The refused step to 14 is taken back on the screen too.
  expect(screen.getByRole('spinbutton').getAttribute('aria-valuenow')).toBe('15');
});

test.each([0, 1])(
  'the user formats the memory card and restores the factory settings (%i replies lost)',
  async lost => {
    const confirm = async (question: string) => {
      // Waits for the question before the failure is set, so that the lost reply is that of the
      // command and not of an earlier request.
      await vi.waitUntil(() => dialog.value);
      if (lost) setServerFailure({ kind: 'lost', path: '/device/', times: lost });
      await answerDialogContaining(question, 0);
    };
    getDashcam().recorderSettings.volume = 2;
    const user = startApp('vtl-recorder-setting');
    await tap(user, '格式化存储卡');
    // Answer 1 declines, and the recordings must still be there. Answer 0 below confirms.
    await answerDialogContaining('是否格式化存储卡', 1);
    expect(getDashcam().normal).not.toEqual([]);
    await tap(user, '格式化存储卡');
    await confirm('是否格式化存储卡');
    await answerDialogContaining('格式化储存卡中请勿随意关闭设备', 0);
    expect(getDashcam().normal).toEqual([]);
    await tap(user, '恢复出厂设置');
    await confirm('是否恢复出厂设置');
    await answerDialogContaining('恢复出厂设置成功', 0);
    // The page shows 8 in place of the 2 set above, so it has loaded the settings again after the
    // reset.
    await vi.waitFor(() => expect(screen.getByRole('spinbutton').getAttribute('aria-valuenow')).toBe('8'));
  },
);

/**
 * Moves what `Date.now()` returns. Timers run on as usual, because the tests that use this fake
 * only `Date`.
 */
const advanceClock = (addedSeconds: number) => vi.setSystemTime(Date.now() + addedSeconds * 1000);

// Each row gives the way the cloud confirms, the text shown, whether the dashcam is gone, and a
// path that stops answering. The two failures differ: in the third row the list still names the
// dashcam, in the fourth the list can't be had at all.
test.each<[Dashcam['confirms'], string, boolean, string?]>([
  ['at once', '解绑成功', true],
  ['list', '解绑成功', true],
  ['never', '解绑失败请检查网络重试', false],
  ['never', '解绑失败请重试', false, 'user/device'],
])('unbinding a dashcam with the cloud\'s confirmation "%s" shows "%s"', async (confirms, text, gone, failingPath) => {
  vi.useFakeTimers({ toFake: ['Date'] });
  const user = startApp('vtl-recorder-setting');
  await vi.waitFor(() => expect(userDashcams.list).toHaveLength(2));
  getDashcam().confirms = confirms;
  await waitForInfo();
  // An event sent before the app listens would be lost, and the test would then take the way
  // through the list.
  if (confirms === 'at once') await vi.waitFor(() => expect(isListeningToDashcams()).toBe(true));
  await tap(user, '解除绑定');
  await answerDialogContaining('是否解除绑定', 0);
  await vi.waitFor(() => expect(progress.title).toBe('解绑中'));
  if (confirms === 'list') await vi.waitFor(() => expect(getDashcam().binding).toBeUndefined());
  // Set only now, because the page needed the same path earlier to load the list of dashcams.
  if (failingPath) {
    setServerFailure({ kind: 'silent', path: failingPath });
  }
  // The wait for the cloud counts from its own start and looks at the clock after pauses of one
  // second. A jump before that start would shorten nothing, so one pause has to pass first.
  await waitSeconds(1.1);
  if (confirms !== 'at once') advanceClock(gone ? 15 : 60);
  await answerDialogContaining(text, 0);
  expect(progress.shown).toBe(false);
  expect(windows.map(({ name }) => name)).toEqual(gone ? ['root'] : ['root', 'vtl-recorder-setting']);
  if (gone) await vi.waitFor(() => expect(userDashcams.list).toHaveLength(1));
});

test.each([
  // Pause between retries in ms, expected toasts. The cloud knows after 800 ms
  [1, ['请连接设备wifi']],
  [450, []],
])('unbinding with lost replies and retries after %s ms succeeds once the cloud confirms it', async (pause, texts) => {
  // Changes the shared array in place, since the code that retries reads the same one. With 1 ms
  // the retries are over before the cloud knows, and a toast appears; pauses of 450 ms reach past
  // 800 ms with the second one.
  REQUEST_RETRY_PAUSES_MS.fill(pause);
  const toastTexts = new Set<string>();
  // `sync` catches a toast that is replaced or removed before Vue's next update. The set keeps
  // each text once.
  const stop = watch(
    toast,
    now => {
      if (now) toastTexts.add(now.text);
    },
    { flush: 'sync' },
  );
  // Runs after a failed test too, so that neither the long pauses nor the watcher reach the next
  // test.
  onTestFinished(() => {
    REQUEST_RETRY_PAUSES_MS.fill(1);
    stop();
  });
  const user = startApp('vtl-recorder-setting');
  await vi.waitFor(() => expect(isListeningToDashcams()).toBe(true));
  await waitForInfo();
  await tap(user, '解除绑定');
  await vi.waitUntil(() => dialog.value);
  setServerFailure({ kind: 'lost', path: '/device/', times: 1 });
  await answerDialogContaining('是否解除绑定', 0);
  await answerDialogContaining('解绑成功', 0);
  expect([...toastTexts]).toEqual(texts);
  expect(progress.shown).toBe(false);
  await vi.waitFor(() => expect(userDashcams.list).toHaveLength(1));
});

test('who has gone on to another page still learns of a late unbinding', async () => {
  startApp('vtl-recorder-setting');
  await waitForInfo();
  // Puts another page on top of the settings before the event arrives. The page below must still
  // hear it.
  openExample('vtl-change-FM');
  sendEvent('device_unbind_success');
  await answerDialogContaining('解绑成功', 0);
});

// Each row gives the way of confirmation, the text, the windows open at the end, and whether the
// dashcam's reply gets lost. Only the event closes the page; after a confirmation through the list
// it stays open and shows the new number.
test.each<[Dashcam['confirms'], string, string[], boolean?]>([
  ['at once', '设置成功', ['root']],
  ['list', '设置成功', ['root', 'vtl-change-sim']],
  ['list', '设置成功', ['root', 'vtl-change-sim'], true],
  ['never', '设置失败', ['root', 'vtl-change-sim']],
])(
  'changing the SIM card with the cloud\'s confirmation "%s" shows "%s"',
  async (confirms, text, openWindows, isLost) => {
    vi.useFakeTimers({ toFake: ['Date'] });
    const user = startApp('vtl-change-sim');
    getDashcam().confirms = confirms;
    await waitForText('14402611001');
    if (confirms === 'at once') await vi.waitFor(() => expect(isListeningToDashcams()).toBe(true));
    const field = screen.getByRole('textbox');
    // Seven digits are too few for a card number. The four typed next make it eleven.
    await user.type(field, '1440261');
    await tap(user, '发送验证码');
    await expectToast('请输入正确卡号');
    await user.type(field, '9999');
    await tap(user, '确定更换');
    await expectToast('未发送验证码');
    await tap(user, '发送验证码');
    await expectToast('验证码已发送到设备，请点“确定更换”');
    // The code belongs to the number it was sent for. A twelfth digit makes it invalid, and
    // removing the digit makes it count again.
    await user.type(field, '8');
    await tap(user, '确定更换');
    await expectToast('未发送验证码');
    await user.type(field, '{Backspace}');
    if (isLost) {
      const originalFetch = vi.mocked(fetch).getMockImplementation()!;
      vi.mocked(fetch).mockImplementation((url, sent) => {
        // Sets the failure at the moment the command leaves. Set earlier, the single loss could
        // hit another request to the dashcam.
        if (String(sent?.body).includes('csim')) setServerFailure({ kind: 'lost', path: '/device/', times: 1 });
        return originalFetch(url, sent);
      });
    }
    await tap(user, '确定更换');
    await vi.waitFor(() => expect(progress.title).toBe('设置中'));
    if (confirms === 'list') await vi.waitFor(() => expect(getDashcam().sim.number).toBe('14402619999'));
    await waitSeconds(1.1);
    if (confirms !== 'at once') advanceClock(31);
    await answerDialogContaining(text, 0);
    await vi.waitFor(() => expect(windows.map(({ name }) => name)).toEqual(openWindows));
    if (openWindows[1]) await waitForText(confirms === 'list' ? '14402619999' : '14402611001');
  },
);

test('a second SIM change counts only once the cloud lists the new number, also if it sends numbers', async () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  // The cloud's number then arrives without quotes, so comparing it strictly with the typed text
  // would find no match.
  replaceInResponses('user/device', /"sim_number":"(\d+)"/g, '"sim_number":$1');
  const user = startApp('vtl-change-sim');
  await waitForText('14402611001');
  const changeNumber = async (number: string, confirms: Dashcam['confirms'], text: string) => {
    getDashcam().confirms = confirms;
    await user.type(screen.getByRole('textbox'), number);
    // Accepts either label, as the button's text isn't the same at both attempts.
    await tap(user, /^(发送|获取)验证码$/);
    await expectToast('验证码已发送到设备，请点“确定更换”');
    await tap(user, '确定更换');
    await vi.waitFor(() => expect(progress.title).toBe('设置中'));
    if (confirms === 'list') await vi.waitFor(() => expect(getDashcam().sim.number).toBe(number));
    await waitSeconds(1.1);
    advanceClock(31);
    await answerDialogContaining(text, 0);
  };
  await changeNumber('14402619998', 'list', '设置成功');
  // The list already differs from the number at the start because of the first change. Success
  // must therefore depend on the number typed now, and the first attempt's result must not carry
  // over.
  await changeNumber('14402619999', 'never', '设置失败');
});

test('a refused SIM number shows the reason and can be corrected at once', async () => {
  const user = startApp('vtl-change-sim');
  await user.type(await screen.findByRole('textbox'), '14402619999');
  // Refuses once. The second tap on the same button has to work without a waiting time in between.
  setServerFailure({ kind: 'refused', path: 'sendBindSMS', times: 1 });
  await tap(user, '发送验证码');
  await expectToast(REFUSAL_REASON);
  await tap(user, '发送验证码');
  await expectToast('验证码已发送到设备，请点“确定更换”');
});

test('the SIM card can be changed only on the hotspot of its own dashcam', async () => {
  const user = startApp('vtl-change-sim');
  await user.type(await screen.findByRole('textbox'), '14402619999');
  await tap(user, '发送验证码');
  await expectToast('验证码已发送到设备，请点“确定更换”');
  // The phone is on a hotspot, but on that of another dashcam. Without a hotspot, as in the next
  // step, the advice is a different one.
  phone.wifi = getDashcam(2).wifi;
  await tap(user, '确定更换');
  await expectToast('请连接当前绑定设备的wifi热点');
  phone.wifi = '';
  await tap(user, '确定更换');
  await expectToast('请连接设备wifi');
});

// The frequency is stored as a hundred times the typed value, with digits after the first decimal
// cut off and not rounded: 99.75 becomes 99.7 and is saved as 9970. 88 and 108 are both still
// accepted, 87.9 and 108.1 are not.
test.each([
  ['88', 8800],
  ['108', 10800],
  ['101.567', 10150],
  ['99.75', 9970],
  ['108.1', undefined],
  ['87.9', undefined],
  ['abc', undefined],
  ['', undefined],
])('the FM frequency "%s" is saved as %s (undefined: refused)', async (typed, sent) => {
  getDashcam().recorderSettings.frequency = 10000;
  const user = startApp('vtl-change-FM');
  await waitForText('100.0');
  if (typed) await user.type(screen.getByRole('textbox'), typed);
  // The field shows the shortened value before saving. Multiplying decimals can leave a tiny
  // error, so the comparison allows for one.
  if (sent) expect(Number(screen.getByRole<HTMLInputElement>('textbox').value) * 100).toBeCloseTo(sent);
  await tap(user, '确定更换');
  if (sent) await answerDialogContaining('FM设置成功', 0);
  else await expectToast('请输入正确FM频率');
  // A refused entry leaves the 10000 set at the start.
  expect(getDashcam().recorderSettings.frequency).toBe(sent ?? 10000);
});

test('a tap on a bar sets the collision sensitivity, and "完成" saves it', async () => {
  const user = startApp('vtl-collision-sensitivity');
  await waitForText('60');
  // Without a layout the bars would have no width to measure a tap against. With this one, a tap
  // at 150 lies at (150 - 100) / 200, a quarter of the bar, and a tap at 300 at its right end.
  vi.spyOn(HTMLElement.prototype, 'getBoundingClientRect').mockReturnValue({ left: 100, width: 200 } as DOMRect);
  await fireEvent.click(screen.getByLabelText('停车监控灵敏度').parentElement!, { clientX: 150 });
  await fireEvent.click(screen.getByLabelText('紧急救援灵敏度').parentElement!, { clientX: 300 });
  await tap(user, '完成');
  await answerDialogContaining('确认设置', 0);
  await answerDialogContaining('碰撞灵敏度设置成功', 0);
  expect(getDashcam().recorderSettings).toMatchObject({ thst: 5, thspg: 40, thsps: 99 });
});
