import { fireEvent, screen } from '@testing-library/vue';
import { expect, onTestFinished, test, vi } from 'vitest';
import { watch } from 'vue';
import { clearDialogs, dialog, progress, toast } from '@/engine/dialogs';
import { AGAIN_MS } from '@/engine/host-headers';
import { phone } from '@/engine/phone';
import { windows } from '@/engine/windows';
import { dashcams as own } from '@/widget/script/dashcam';
import { isListening } from '@/widget/script/dashcam/mqtt';
import { answerTo, changeAnswers, says, see, tap } from '../../../../tests/hand';
import { quiet } from '../../../../tests/pages';
import { hurry, seconds } from '../../../../tests/hurry';
import { startApp } from '../../../../tests/phone';
import { type Dashcam, dashcams } from '../../../../standin/dashcams/world';
import { failNow } from '../../../../standin/failure';

hurry();

const cam = (number = 0) => dashcams[number]!;
const isOn = (name: string) => screen.getByLabelText(name).getAttribute('aria-checked') === 'true';
const isKnown = () => see('V3.2.18');

test('switches go to the dashcam, take along what depends on them, and go back when it refuses or is silent', async () => {
  const user = startApp('vtl-recorder-setting');
  const flip = async (name: string, text: string) => {
    await user.click(screen.getByLabelText(name));
    await answerTo(text, 0);
  };
  await isKnown();
  await flip('ADAS', 'ADAS已关闭');
  expect(cam().recorder).toMatchObject({ adas: 0, lane: 0, car: 0, stopgo: 0 });
  await flip('ADAS车道偏离提醒', '请打开ADSA');
  await flip('ADAS', 'ADAS已打开');
  await flip('ADAS前车起步提醒', 'ADAS前车起步已关闭');
  expect(cam().recorder).toMatchObject({ adas: 1, lane: 1, car: 1, stopgo: 0 });
  await flip('后置摄像头', '后置摄像头关闭将无法进行车内录像');
  await flip('FM', 'FM已打开');
  expect(cam().recorder).toMatchObject({ fm: 1, pon: 0, frequency: 8800, fcamera: 0 });

  vi.spyOn(console, 'error').mockImplementation(() => {});
  failNow({ kind: 'lost', path: '/device/', times: 1 });
  await flip('FM', 'FM已关闭');
  expect(isOn('FM')).toBe(false);
  cam().answers = 'refuses';
  await user.click(screen.getByLabelText('ADAS'));
  await says('设备忙，请稍后再试');
  expect(['ADAS', 'ADAS车道偏离提醒', 'ADAS前车起步提醒'].map(isOn)).toEqual([true, true, false]);
  cam().answers = 'silent';
  await flip('录音', '录音设置失败');
  expect(isOn('录音')).toBe(true);
  phone.wifi = cam(2).wifi;
  await vi.waitFor(() => expect(own.connected).toBe(''));
  await user.click(screen.getByLabelText('录音'));
  await says('请连接设备wifi');
  expect(isOn('录音')).toBe(true);
  expect(cam(2).recorder.audio).toBe(1);
});

test('a dashcam that writes its numbers as texts, and its IMEI as a number, is known by it, and what is off at it shows so', async () => {
  Object.assign(cam().recorder, { audio: 0, volume: 3 });
  changeAnswers('/device/', /"(\w+)":(\d+)(?=[,}])/g, '"$1":"$2"');
  changeAnswers('/device/', /"imei":"(\d+)"/g, '"imei":$1');
  const user = startApp('vtl-recorder-setting');
  await isKnown();
  expect(['录音', '电子狗'].map(isOn)).toEqual([false, true]);
  await user.click(document.querySelector('.van-stepper__plus')!);
  await vi.waitFor(() => expect(cam().recorder.volume).toBe(4));
  await vi.waitFor(() => expect(own.connected).toBe(cam().imei));
});

test('a switch that is tapped while another is under way waits its turn, and knows what the one before has changed', async () => {
  startApp('vtl-recorder-setting');
  await isKnown();
  for (const name of ['ADAS前车起步提醒', 'ADAS车道偏离提醒', '电子狗']) screen.getByLabelText(name).click();
  for (const text of ['ADAS前车起步已打开', 'ADAS车道偏离已关闭', '电子狗已关闭']) await answerTo(text, 0);
  expect(cam().recorder).toMatchObject({ adas: 1, stopgo: 1, lane: 0, car: 1, dogs: 0 });
});

test.each([['vtl-recorder-setting', '电子狗', 'V3.2.18'], ['vtl-change-FM', undefined, '88.0'], ['vtl-collision-sensitivity', '停车监控灵敏度', '60']] as const)(
  '%s can change nothing before the dashcam has told its values, and complains only if it doesn\'t', async (page, control, known) => {
    cam().answers = 'silent';
    const user = startApp(page);
    await see(/点击重试/);
    await quiet();
    vi.mocked(fetch).mockClear();
    if (control) await user.click(screen.getByLabelText(control)); else await tap(user, /点击重试/);
    await says('请连接设备wifi');
    expect(vi.mocked(fetch).mock.calls.filter(([, sent]) => !String(sent?.body).includes('"info"'))).toEqual([]);
    clearDialogs();
    cam().answers = 'usual';
    await tap(user, /点击重试/);
    await see(known);
    await quiet();
    expect(toast.value).toBeUndefined();
  },
);

test('the volume follows the taps and goes back when it is refused', async () => {
  cam().recorder.volume = 13;
  const user = startApp('vtl-recorder-setting');
  await isKnown();
  const [less, more] = ['minus', 'plus'].map(name => document.querySelector(`.van-stepper__${name}`)!) as [Element, Element];
  for (let i = 0; i < 3; i++) await user.click(more);
  await vi.waitFor(() => expect(cam().recorder.volume).toBe(15));
  cam().answers = 'refuses';
  await user.click(less);
  await says('设备忙，请稍后再试');
  expect(screen.getByRole('spinbutton').getAttribute('aria-valuenow')).toBe('15');
});

test.each([0, 1])('the card is emptied and the factory settings come back, once confirmed, also when %i answers are lost', async lost => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const confirm = async (question: string) => {
    await vi.waitUntil(() => dialog.value);
    if (lost) failNow({ kind: 'lost', path: '/device/', times: lost });
    await answerTo(question, 0);
  };
  cam().recorder.volume = 2;
  const user = startApp('vtl-recorder-setting');
  await tap(user, '格式化存储卡');
  await answerTo('是否格式化存储卡', 1);
  expect(cam().normal).not.toEqual([]);
  await tap(user, '格式化存储卡');
  await confirm('是否格式化存储卡');
  await answerTo('格式化储存卡中请勿随意关闭设备', 0);
  expect(cam().normal).toEqual([]);
  await tap(user, '恢复出厂设置');
  await confirm('是否恢复出厂设置');
  await answerTo('恢复出厂设置成功', 0);
  await vi.waitFor(() => expect(screen.getByRole('spinbutton').getAttribute('aria-valuenow')).toBe('8'));
});

/** The clock goes on by itself, and the page finds it there at its next look. */
const pass = (passed: number) => vi.setSystemTime(Date.now() + passed * 1000);

test.each<[Dashcam['confirms'], string, boolean, string?]>([
  ['at once', '解绑成功', true],
  ['list', '解绑成功', true],
  ['never', '解绑失败请检查网络重试', false],
  ['never', '解绑失败请重试', false, 'user/device'],
])('an unbinding that the cloud confirms %s: %s', async (confirms, text, gone, fails) => {
  vi.useFakeTimers({ toFake: ['Date'] });
  const user = startApp('vtl-recorder-setting');
  await vi.waitFor(() => expect(own.list).toHaveLength(2));
  cam().confirms = confirms;
  await isKnown();
  if (confirms === 'at once') await vi.waitFor(() => expect(isListening()).toBe(true));
  await tap(user, '解除绑定');
  await answerTo('是否解除绑定', 0);
  await vi.waitFor(() => expect(progress.title).toBe('解绑中'));
  if (confirms === 'list') await vi.waitFor(() => expect(cam().bound).toBeUndefined());
  if (fails) {
    vi.spyOn(console, 'error').mockImplementation(() => {});
    failNow({ kind: 'silent', path: fails });
  }
  await seconds(1.1);
  if (confirms !== 'at once') pass(gone ? 15 : 60);
  await answerTo(text, 0);
  expect(progress.shown).toBe(false);
  expect(windows.map(({ name }) => name)).toEqual(gone ? ['root'] : ['root', 'vtl-recorder-setting']);
  if (gone) await vi.waitFor(() => expect(own.list).toHaveLength(1));
});

test.each([
  // How long the phone tries before it gives up, and what the user reads then: the cloud hears of it after 800 ms
  [1, ['请连接设备wifi']],
  [450, []],
])('an unbinding whose answer was lost twice, %s ms apart, ends when the cloud knows of it', async (pause, texts) => {
  AGAIN_MS.fill(pause);
  const told = new Set<string>();
  const stop = watch(toast, now => { if (now) told.add(now.text); }, { flush: 'sync' });
  onTestFinished(() => {
    AGAIN_MS.fill(1);
    stop();
  });
  const user = startApp('vtl-recorder-setting');
  await vi.waitFor(() => expect(isListening()).toBe(true));
  await isKnown();
  vi.spyOn(console, 'error').mockImplementation(() => {});
  await tap(user, '解除绑定');
  await vi.waitUntil(() => dialog.value);
  failNow({ kind: 'lost', path: '/device/', times: 1 });
  await answerTo('是否解除绑定', 0);
  await answerTo('解绑成功', 0);
  expect([...told]).toEqual(texts);
  expect(progress.shown).toBe(false);
  await vi.waitFor(() => expect(own.list).toHaveLength(1));
});

test.each<[Dashcam['confirms'], string, string[], boolean?]>([
  ['at once', '设置成功', ['root']],
  ['list', '设置成功', ['root', 'vtl-change-sim']],
  ['list', '设置成功', ['root', 'vtl-change-sim'], true],
  ['never', '设置失败', ['root', 'vtl-change-sim']],
])('a new SIM card that the cloud confirms %s: %s', async (confirms, text, left, isLost) => {
  vi.useFakeTimers({ toFake: ['Date'] });
  const user = startApp('vtl-change-sim');
  cam().confirms = confirms;
  await see('14402611001');
  if (confirms === 'at once') await vi.waitFor(() => expect(isListening()).toBe(true));
  const field = screen.getByRole('textbox');
  await user.type(field, '1440261');
  await tap(user, '发送验证码');
  await says('请输入正确卡号');
  await user.type(field, '9999');
  await tap(user, '确定更换');
  await says('未发送验证码');
  await tap(user, '发送验证码');
  await says('验证码已发送');
  await user.type(field, '8');
  await tap(user, '确定更换');
  await says('未发送验证码');
  await user.type(field, '{Backspace}');
  if (isLost) {
    vi.spyOn(console, 'error').mockImplementation(() => {});
    const usual = vi.mocked(fetch).getMockImplementation()!;
    vi.mocked(fetch).mockImplementation((url, sent) => {
      if (String(sent?.body).includes('csim')) failNow({ kind: 'lost', path: '/device/', times: 1 });
      return usual(url, sent);
    });
  }
  await tap(user, '确定更换');
  await vi.waitFor(() => expect(progress.title).toBe('设置中'));
  if (confirms === 'list') await vi.waitFor(() => expect(cam().sim.number).toBe('14402619999'));
  await seconds(1.1);
  if (confirms !== 'at once') pass(31);
  await answerTo(text, 0);
  await vi.waitFor(() => expect(windows.map(({ name }) => name)).toEqual(left));
  if (left[1]) await see(confirms === 'list' ? '14402619999' : '14402611001');
});

test('a new SIM card goes to its own dashcam only', async () => {
  const user = startApp('vtl-change-sim');
  await user.type(await screen.findByRole('textbox'), '14402619999');
  await tap(user, '发送验证码');
  await says('验证码已发送');
  phone.wifi = cam(2).wifi;
  await tap(user, '确定更换');
  await says('请连接当前绑定设备的wifi热点');
  phone.wifi = '';
  await tap(user, '确定更换');
  await says('请连接设备wifi');
});

test.each([
  ['88', 8800], ['108', 10800], ['101.567', 10150], ['99.75', 9970], ['108.1', undefined], ['87.9', undefined], ['abc', undefined], ['', undefined],
])('the frequency "%s" is sent as %s', async (typed, sent) => {
  cam().recorder.frequency = 10000;
  const user = startApp('vtl-change-FM');
  await see('100.0');
  if (typed) await user.type(screen.getByRole('textbox'), typed);
  if (sent) expect(Number(screen.getByRole<HTMLInputElement>('textbox').value) * 100).toBeCloseTo(sent);
  await tap(user, '确定更换');
  if (sent) await answerTo('FM设置成功', 0); else await says('请输入正确FM频率');
  expect(cam().recorder.frequency).toBe(sent ?? 10000);
});

test('a tap on a bar chooses how sensitive the dashcam is, and "完成" sends it', async () => {
  const user = startApp('vtl-collision-sensitivity');
  await see('60');
  vi.spyOn(HTMLElement.prototype, 'getBoundingClientRect').mockReturnValue({ left: 100, width: 200 } as DOMRect);
  await fireEvent.click(screen.getByLabelText('停车监控灵敏度'), { clientX: 150 });
  await fireEvent.click(screen.getByLabelText('紧急救援灵敏度'), { clientX: 300 });
  await tap(user, '完成');
  await answerTo('确认设置', 0);
  await answerTo('碰撞灵敏度设置成功', 0);
  expect(cam().recorder).toMatchObject({ thst: 5, thspg: 40, thsps: 99 });
});
