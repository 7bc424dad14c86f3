import { screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { dialog } from '@/engine/dialogs';
import { store } from '@/engine/store';
import { callPage, windows } from '@/engine/windows';
import { setServerFailure } from '../../../../standin/failure';
import {
  pressDialogButton,
  joinWindowNames,
  expectToast,
  waitForText,
  tap,
  getTopWindowQueries,
  waitForRequests,
} from '../../../../tests/actions';
import { getRequests } from '../../../../tests/requests';
import { startApp } from '../../../../tests/start-app';

const field = (hint: string) => getTopWindowQueries().getByPlaceholderText<HTMLTextAreaElement>(hint);
const expectText = (hint: string, text: string | RegExp) => vi.waitFor(() => expect(field(hint).value).toMatch(text));

test('the user navigates from the current place to a suggested place in another city', async () => {
  const user = startApp('drive-nagative');
  await expectText('请输入出发地', /^四川省成都市/);
  await tap(user, '开始导航');
  await expectToast('请输入目的地');
  await user.type(field('请输入目的地'), '洪崖');
  await tap(user, '洪崖洞');
  expect(field('请输入目的地').value).toBe('洪崖洞');
  await tap(user, '开始导航');
  await screen.findByText('前往 洪崖洞');
  await user.click(screen.getByText('取消路线'));
  expect(await pressDialogButton()).toBe('线路取消');
});

test('places in the city of the destination are suggested first, once the user stops typing', async () => {
  const user = startApp('drive-nagative', { data: { index: 0, lon: 106.55, lat: 29.56 } });
  await expectText('请输入出发地', /^重庆市/);
  await user.type(field('请输入目的地'), '加油站');
  const [first] = await vi.waitFor(() => getTopWindowQueries().getAllByText(/^..市.+区 .+号$/));
  expect(first!.textContent).toMatch(/^重庆市/);
  expect(getRequests('inputtips')).toHaveLength(1);
});

test('an unknown destination shows an error, and each end of the route has its own city', async () => {
  const user = startApp('drive-nagative');
  await expectText('请输入出发地', /./);
  await user.type(field('请输入目的地'), '没有这个地方{Enter}');
  await expectToast('查询不到该地址的具体位置');
  await user.click(getTopWindowQueries().getByLabelText('目的城市'));
  await tap(user, '重庆市');
  await vi.waitFor(() => expect(joinWindowNames()).toBe('root driveNagative'));
  expect([
    getTopWindowQueries().getByLabelText('出发城市').textContent,
    getTopWindowQueries().getByLabelText('目的城市').textContent,
  ]).toEqual(['成都市', '重庆市']);
  callPage('driveNagative', 'driveNagative', 'beginNavigation', '解放碑');
  await screen.findByText('前往 解放碑');
});

test("late suggestions aren't shown after the user has cleared the field", async () => {
  const user = startApp('drive-nagative');
  await expectText('请输入出发地', /./);
  setServerFailure({ kind: 'slow', path: 'inputtips' });
  vi.useFakeTimers({ toFake: ['setTimeout'], shouldAdvanceTime: true });
  await user.type(field('请输入目的地'), '锦');
  await vi.advanceTimersByTimeAsync(500);
  await user.clear(field('请输入目的地'));
  await vi.advanceTimersByTimeAsync(4000);
  vi.useRealTimers();
  await waitForRequests();
  expect(getTopWindowQueries().queryByText('锦里')).toBeNull();
});

test('a tap on a nearby place fills in the destination of a route', async () => {
  const user = startApp('drive-nearby');
  await tap(user, '顺源加油站');
  expect(windows.at(-1)).toMatchObject({ name: 'driveNagative', param: { data: { index: 1, startLon: 104.0668 } } });
  await expectText('请输入目的地', '四川省成都市成华区二仙桥东路30号');
  expect(getTopWindowQueries().getAllByText('城市')).toHaveLength(2);
  await tap(user, '开始导航');
  await screen.findByText(/^前往 四川省/);
});

test('a tap on "开始导航" requests a missing start address again', async () => {
  setServerFailure({ kind: 'silent', path: 'regeo' });
  const user = startApp('drive-nearby');
  await tap(user, '美食', '蜀香火锅', '开始导航');
  await expectToast('请输入出发地');
  setServerFailure();
  await tap(user, '开始导航');
  await screen.findByText(/^前往 四川省/);
});

test('another category replaces the list of nearby places, even while the old one is loading', async () => {
  const user = startApp('drive-nearby');
  await tap(user, '停车场', '美食');
  await waitForText('巴蜀小馆');
  await waitForRequests();
  expect(getTopWindowQueries().queryByText(/停车场$|加油站$/, { selector: '.van-cell *' })).toBeNull();
  // One of the seven has no address.
  expect(getTopWindowQueries().getAllByText(/km$/)).toHaveLength(6);
});

test('ordering a taxi needs a valid phone number', async () => {
  const user = startApp('drive-taxi');
  await user.type(await screen.findByPlaceholderText('手机号码'), '1380000');
  await tap(user, '开始行程');
  await expectToast('请输入正确的手机号码');
  expect(store.get('driveTel')).toBeUndefined();
  await user.type(screen.getByPlaceholderText('手机号码'), '0009{Enter}');
  await screen.findByText('联系电话 13800000009');
  await user.click(screen.getByText('取消'));
  await vi.waitFor(() => expect(dialog.value).toBeUndefined());
});
