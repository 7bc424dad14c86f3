import { screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { dialog } from '@/engine/dialogs';
import { store } from '@/engine/store';
import { run, windows } from '@/engine/windows';
import { failNow } from '../../../../standin/failure';
import { answer, names, says, see, tap, top } from '../../../../tests/hand';
import { quiet } from '../../../../tests/pages';
import { startApp } from '../../../../tests/phone';

const field = (hint: string) => top().getByPlaceholderText<HTMLTextAreaElement>(hint);
const filled = (hint: string, text: string | RegExp) => vi.waitFor(() => expect(field(hint).value).toMatch(text));

test('a way from here to a suggestion in another city', async () => {
  const user = startApp('drive-nagative');
  await filled('请输入出发地', /^四川省成都市/);
  await tap(user, '开始导航');
  await says('请输入目的地');
  await user.type(field('请输入目的地'), '洪崖');
  await tap(user, '洪崖洞');
  expect(field('请输入目的地').value).toBe('洪崖洞');
  await tap(user, '开始导航');
  await screen.findByText('前往 洪崖洞');
  await user.click(screen.getByText('取消路线'));
  expect(await answer()).toBe('线路取消');
});

test('an address that nobody knows leads nowhere, and another city is chosen for one end alone', async () => {
  const user = startApp('drive-nagative');
  await filled('请输入出发地', /./);
  await user.type(field('请输入目的地'), '没有这个地方{Enter}');
  await says('查询不到该地址的具体位置');
  await user.click(top().getByLabelText('目的城市'));
  await tap(user, '重庆市');
  await vi.waitFor(() => expect(names()).toBe('root driveNagative'));
  expect([top().getByLabelText('出发城市').textContent, top().getByLabelText('目的城市').textContent]).toEqual(['成都市', '重庆市']);
  run('driveNagative', 'driveNagative', 'beginNavigation', '解放碑');
  await screen.findByText('前往 解放碑');
});

test('an emptied field shows no suggestion that comes late', async () => {
  const user = startApp('drive-nagative');
  await filled('请输入出发地', /./);
  failNow({ kind: 'slow', path: 'inputtips' });
  vi.useFakeTimers({ toFake: ['setTimeout'], shouldAdvanceTime: true });
  await user.type(field('请输入目的地'), '锦');
  await user.clear(field('请输入目的地'));
  await vi.advanceTimersByTimeAsync(4000);
  vi.useRealTimers();
  await quiet();
  expect(top().queryByText('锦里')).toBeNull();
});

test('a place nearby is one tap from its route', async () => {
  const user = startApp('drive-nearby');
  await tap(user, '顺源加油站');
  expect(windows.at(-1)).toMatchObject({ name: 'driveNagative', param: { data: { index: 1, startLon: 104.0668 } } });
  await filled('请输入目的地', '四川省成都市成华区二仙桥东路30号');
  expect(top().getAllByText('城市')).toHaveLength(2);
  await tap(user, '开始导航');
  await screen.findByText(/^前往 四川省/);
});

test('addresses that did not come are asked for again with the tap that needs them', async () => {
  failNow({ kind: 'silent', path: 'regeo' });
  const user = startApp('drive-nearby');
  await tap(user, '美食', '蜀香火锅', '开始导航');
  await says('请输入出发地');
  failNow();
  await tap(user, '开始导航');
  await screen.findByText(/^前往 四川省/);
});

test('a new kind of places replaces the list, also while the old one is on its way', async () => {
  const user = startApp('drive-nearby');
  await tap(user, '停车场', '美食');
  await see('巴蜀小馆');
  await quiet();
  expect(top().queryByText(/停车场$|加油站$/, { selector: '.van-cell *' })).toBeNull();
  // One of the seven has no address.
  expect(top().getAllByText(/km$/)).toHaveLength(6);
});

test('a ride needs a number that the driver can ring, and keeps it', async () => {
  const user = startApp('drive-taxi');
  await user.type(await screen.findByPlaceholderText('手机号码'), '1380000');
  await tap(user, '开始行程');
  await says('请输入正确的手机号码');
  expect(store.get('driveTel')).toBeUndefined();
  await user.type(screen.getByPlaceholderText('手机号码'), '0009{Enter}');
  await screen.findByText('联系电话 13800000009');
  await user.click(screen.getByText('取消'));
  await vi.waitFor(() => expect(dialog.value).toBeUndefined());
});
