/*
 * Tests the community page and the lists it opens: counts that agree with their lists, retries
 * after refused requests, and the filter by day. Expected numbers such as 113 and 8 come from the
 * demo data and change with it.
 */
import { expect, test, vi } from 'vitest';
import { pressBack } from '@/engine/back';
import { setServerFailure } from '../../../../standin/failure';
import {
  answerDialogContaining,
  joinWindowNames,
  waitForText,
  tap,
  getTopWindowQueries,
} from '../../../../tests/actions';
import { startApp } from '../../../../tests/start-app';

test('each count of the community opens its list, and a member can be called from the profile', async () => {
  const user = startApp('oa-my-community');
  await waitForText('113');
  for (const kind of ['合伙人', '活跃会员', '待激活会员', '用户']) {
    // Read from the page rather than fixed, then compared with both the heading and the number of
    // rows in the list.
    const count = (await waitForText(kind)).querySelector('b')!.textContent;
    expect(Number(count)).toBeGreaterThan(0);
    await tap(user, kind);
    await waitForText(`(${count}人)`);
    expect(
      getTopWindowQueries()
        .getAllByRole('button')
        .filter(button => button.querySelector('.face')),
    ).toHaveLength(Number(count));
    // Returns to the community page, where the next kind is tapped.
    pressBack();
  }
  // All sections label their link 更多, so only the position tells them apart. The wait repeats
  // until that link exists.
  const tapMore = (section: number) =>
    vi.waitFor(() => user.click(getTopWindowQueries().getAllByText('更多')[section]!));
  await tapMore(0);
  await waitForText('温馨提示：列表中Mirelo头像为已加入Sorbel用户。');
  expect(getTopWindowQueries().getAllByAltText('已加入Sorbel').length).toBeGreaterThan(1);
  pressBack();

  await tapMore(1);
  await tap(user, '杨立群');
  await waitForText('杨立群的资料');
  await tap(user, '电话');
  await answerDialogContaining('138', 1);
});

test('refused community counts and lists offer a retry instead of looking empty', async () => {
  // Four refusals: one for the counts and one for each of the three lists.
  setServerFailure({ kind: 'unable', path: 'Partner/', times: 4 });
  const user = startApp('oa-my-community');
  await vi.waitFor(() => expect(getTopWindowQueries().getAllByText(/点击重试/)).toHaveLength(4));
  // One placeholder for each of the five counts: the total and four types.
  expect(getTopWindowQueries().getAllByText('--')).toHaveLength(5);
  expect(getTopWindowQueries().queryByText('暂无用户')).toBeNull();
  // Each retry must mend only its own section, so the number of retry links falls 3, 2, 1, 0.
  for (let retriesLeft = 3; retriesLeft >= 0; retriesLeft--) {
    await tap(user, /点击重试/);
    await vi.waitFor(() => expect(getTopWindowQueries().queryAllByText(/点击重试/)).toHaveLength(retriesLeft));
  }
  await waitForText('113');
});

test("the list of the plan's invitees can be filtered by day", async () => {
  const user = startApp('oa-my-community');
  await waitForText('我的直推');
  await user.click(getTopWindowQueries().getAllByText('更多')[2]!);
  await waitForText('(8人)');
  // The colours warn of a low balance in the plan. A name without a warning has no inline colour.
  expect(
    ['苏思远', '欧阳清风汽车生活服务部（高新店）', '陈浩然'].map(
      name => getTopWindowQueries().getByText(name).style.color,
    ),
  ).toEqual(['var(--van-warning-color)', 'var(--van-danger-color)', '']);
  // Cancelling the day picker must keep all 8 people, while confirming narrows the list to 1.
  await tap(user, '-年-月-日', '取消');
  await waitForText('(8人)');
  await tap(user, '-年-月-日', '确定');
  await waitForText('(1人)');
  await waitForText('赵诗雨');
  await vi.waitFor(() => expect(joinWindowNames()).toBe('root myCommunity srb-activeMembers'));
});
