import { expect, test, vi } from 'vitest';
import { pressBack } from '@/engine/back';
import { failNow } from '../../../../standin/failure';
import { answerTo, names, see, tap, top } from '../../../../tests/hand';
import { startApp } from '../../../../tests/phone';

test('each count of the community opens its list, and a member can be called from the profile', async () => {
  const user = startApp('oa-my-community');
  await see('113');
  for (const kind of ['合伙人', '活跃会员', '待激活会员', '用户']) {
    const count = (await see(kind)).querySelector('b')!.textContent;
    expect(Number(count)).toBeGreaterThan(0);
    await tap(user, kind);
    await see(`(${count}人)`);
    expect(top().getAllByRole('button').filter(button => button.querySelector('.face'))).toHaveLength(Number(count));
    pressBack();
  }
  const more = (section: number) => vi.waitFor(() => user.click(top().getAllByText('更多')[section]!));
  await more(0);
  await see('温馨提示：列表中Mirelo头像为已加入Sorbel用户。');
  expect(top().getAllByAltText('已加入Sorbel').length).toBeGreaterThan(1);
  pressBack();

  await more(1);
  await tap(user, '杨立群');
  await see('杨立群的资料');
  await tap(user, '电话');
  await answerTo('138', 1);
});

test('refused counts and lists are no empty ones, and can be asked for again', async () => {
  failNow({ kind: 'unable', path: 'Partner/', times: 4 });
  const user = startApp('oa-my-community');
  await vi.waitFor(() => expect(top().getAllByText(/点击重试/)).toHaveLength(4));
  expect(top().getAllByText('--')).toHaveLength(5);
  expect(top().queryByText('暂无用户')).toBeNull();
  for (let left = 3; left >= 0; left--) {
    await tap(user, /点击重试/);
    await vi.waitFor(() => expect(top().queryAllByText(/点击重试/)).toHaveLength(left));
  }
  await see('113');
});

test('the plan\'s invitees of one day', async () => {
  const user = startApp('oa-my-community');
  await see('我的直推');
  await user.click(top().getAllByText('更多')[2]!);
  await see('(8人)');
  expect(['苏思远', '欧阳清风汽车生活服务部（高新店）', '陈浩然'].map(name => top().getByText(name).style.color)).toEqual(['#c98a00', '#e5392e', '']);
  await tap(user, '-年-月-日', '取消');
  await see('(8人)');
  await tap(user, '-年-月-日', '确定');
  await see('(1人)');
  await see('赵诗雨');
  await vi.waitFor(() => expect(names()).toBe('root myCommunity srb-activeMembers'));
});
