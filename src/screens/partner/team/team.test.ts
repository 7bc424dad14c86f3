/*
 * Drives the team pages as a user would, against a simulated server, and reads the results from
 * the rendered page. The matrix and the older tree are held to the same rules: opening a person
 * replaces the branch at that depth, and a failed request leaves the shown people alone. A failure
 * set without `times` stays in force until `setServerFailure()` clears it, so the order of the
 * steps matters.
 */
import { expect, test, vi } from 'vitest';
import { dialog } from '@/engine/dialogs';
import { setServerFailure } from '../../../../standin/failure';
import {
  answerDialogContaining,
  getTopWindowQueries,
  joinWindowNames,
  expectToast,
  waitForText,
  tap,
  waitForRequests,
} from '../../../../tests/actions';
import { startApp } from '../../../../tests/start-app';

const texts = (selector: string) => [...document.querySelectorAll(selector)].map(({ textContent }) => textContent);

test('the team matrix opens level by level, only for the person tapped last', async () => {
  const user = startApp('oa-index', { as: 'partner' });
  await tap(user, '团队矩阵');
  // One list of names for each column. A column without people gives an empty list, not a missing
  // one.
  const columns = () =>
    [...document.querySelectorAll('.level')].map(level =>
      [...level.querySelectorAll('b')].map(({ textContent }) => textContent),
    );
  const chosen = () => texts('.chosen b');
  await tap(user, '苏思远', '周若曦');
  await vi.waitFor(() => expect(columns()[2]).toEqual(['徐浩然', '司马相如的成都老茶馆小分队', '马晓峰']));
  expect(chosen()).toEqual(['苏思远', '周若曦']);
  // A tap in the third column opens nothing further, so two people stay chosen.
  await tap(user, '徐浩然');
  expect(chosen()).toHaveLength(2);

  // Holds back the reply for the first of the next two taps, so that it arrives after the reply
  // for the second.
  setServerFailure({ kind: 'slow', path: 'socialNextLevel', times: 1 });
  // Only `setTimeout` is faked, and it still moves on with real time, so the page keeps working
  // while the delay can be skipped.
  vi.useFakeTimers({ toFake: ['setTimeout'], shouldAdvanceTime: true });
  await tap(user, '林子涵', '孙欣妍');
  await vi.waitFor(() => expect(columns().slice(1)).toEqual([['梁梦瑶'], []]));
  await vi.advanceTimersByTimeAsync(3000);
  vi.useRealTimers();
  await waitForRequests();
  // The late reply has arrived by now and must not replace the column of the person tapped last.
  expect(columns()[1]).toEqual(['梁梦瑶']);

  setServerFailure({ kind: 'unable', path: 'socialNextLevel' });
  await tap(user, '林子涵');
  await expectToast('服务器繁忙，请稍后再试');
  expect(columns()[1]).toEqual(['梁梦瑶']);
  expect(chosen()).toEqual(['孙欣妍']);

  setServerFailure();
  const figure = () => [...document.querySelectorAll('.level')][1]!.querySelectorAll('i')[1]!;
  // Tapping the figure shows its name and also fills the next column, which was empty until then.
  await user.click(figure());
  await expectToast('矩阵人数');
  await vi.waitFor(() => expect(columns()[2]).not.toEqual([]));
});

test('the purchases of the matrix hide mobile numbers, but not landline numbers', async () => {
  const user = startApp('oa-new-tree');
  await tap(user, '本月矩阵累计消费(单)');
  await waitForText('028-85550126');
  const numbers = getTopWindowQueries()
    .getAllByText(/^[\d*-]{11,}$/)
    .map(({ textContent }) => textContent);
  // Turns each masked mobile number into one word, so the set shrinks to two entries. An unmasked
  // number would stay as it is and make the comparison fail.
  const shown = new Set(numbers.map(number => number.replace(/^138\*{4}\d{4}$/, 'masked')));
  expect(shown).toEqual(new Set(['masked', '028-85550126']));
  await waitForText('未知');
});

test('the community tree keeps one branch open on each level, and the inviter can be called', async () => {
  const user = startApp('oa-new-tree');
  await tap(user, '旧版社群树');
  await waitForText('何建业');
  // The start of the label changes with the state, so only its end is matched. `waitFor` tries
  // again while the icon isn't there yet.
  const toggle = (name: string) => vi.waitFor(() => user.click(document.querySelector(`[aria-label$="${name}"]`)!));
  const countPeople = (depth: number) =>
    [...document.querySelectorAll('.tree .level')][depth]?.querySelectorAll('li').length;
  const opened = () =>
    [...document.querySelectorAll('[aria-expanded=true]')].map(icon => icon.getAttribute('aria-label'));
  await vi.waitFor(() => expect(countPeople(0)).toBe(15));
  await toggle('苏思远');
  await vi.waitFor(() => expect(countPeople(1)).toBe(8));
  await toggle('周若曦');
  await vi.waitFor(() => expect(countPeople(2)).toBe(3));
  await toggle('陈浩然');
  await vi.waitFor(() => expect(opened()).toEqual(['收起陈浩然']));
  // Both branches below the first level are gone: three invitees replace the eight, and the third
  // level no longer exists, hence undefined.
  expect([countPeople(1), countPeople(2)]).toEqual([3, undefined]);

  setServerFailure({ kind: 'silent', path: 'teamSecond' });
  await toggle('陈浩然');
  await answerDialogContaining('网络故障', 0);
  expect(countPeople(1)).toBe(3);
  setServerFailure();
  await toggle('陈浩然');
  await vi.waitFor(() => expect(countPeople(1)).toBeUndefined());
  await toggle('刘美玲');
  // A person without invitees is still marked as open.
  await expectToast('刘美玲还没有邀请用户');
  expect(opened()).toEqual(['收起刘美玲']);

  const getBorderColour = (name: string) =>
    [...document.querySelectorAll<HTMLElement>('.tree .person')].find(({ textContent }) =>
      textContent.startsWith(name),
    )!.style.borderColor;
  // The colours that `roles` lists for code 5 with lock YES, code 5 with lock NO, and code 10.
  expect(['李佳怡', '周雨桐', '张建国'].map(getBorderColour)).toEqual(['#6384f4', '#7ed321', '#FDAEBC']);
  await tap(user, '何建业');
  await vi.waitFor(() => expect(dialog.value).toMatchObject({ title: '拨打电话', text: '13800009001' }));
  expect(joinWindowNames()).toBe('root newTree groupTree');
});

test('team management lists shareholders and service providers in the order of the response', async () => {
  const user = startApp('oa-index', { as: 'partner' });
  await tap(user, '团队管理');
  await waitForText('用户昵称：林子涵');
  // A set keeps the order in which values first appear, so this checks the order of the groups as
  // well.
  expect([...new Set(texts('header > i'))]).toEqual(['直推股东', '城市下股东', '服务商', '股东服务商']);
  expect(texts('.card dd').slice(0, 3)).toEqual(['20\u00a0个', '0\u00a0个', '2\u00a0名']);
  await tap(user, '13800020000');
  await answerDialogContaining('13800020000', 1);
});
