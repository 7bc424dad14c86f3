import { expect, test, vi } from 'vitest';
import { expectToast, waitForText, tap, getTopWindowQueries } from '../../../../tests/actions';
import { editResponses, getRequests } from '../../../../tests/requests';
import { startApp } from '../../../../tests/start-app';

/**
 * `getMonth` counts from 0, so January gives 0 + 1 = 1.
 */
const month = new Date().getMonth() + 1;
const countRequests = () => getRequests('bonusNum').length;

test('a partner switches between the bonus pools of the cities and sees their tasks', async () => {
  const user = startApp('win-cash');
  await waitForText(`${month}月成都市分红池`);
  await waitForText(`${month}月完成以下推广任务即获得一份分红：`);
  expect(
    getTopWindowQueries()
      .getAllByText(/^\d、/)
      .map(line => line.textContent?.trim()),
  ).toEqual(['1、本月新增直推会员5名;', '2、本月新增伞下会员20名;', '3、本月新增Sorbel互助车辆10名;']);
  // Skips the first two explanation buttons; a second click on the third closes its note again.
  const [, , direct] = getTopWindowQueries().getAllByRole('button', { name: '说明' });
  await user.click(direct!);
  await waitForText('由您直接邀请、当月购买会员套餐的用户');
  await user.click(direct!);
  await vi.waitFor(() => expect(getTopWindowQueries().queryByRole('note')).toBeNull());

  await tap(user, '切换分红池', '绵阳市');
  await waitForText(`${month}月完成以下推广任务即可再获得一份分红：`);
  expect(getTopWindowQueries().queryByText('查看绵阳市分红池')).toBeNull();
  await tap(user, '查看德阳市分红池');
  await waitForText('本月暂无推广任务');
  expect(getTopWindowQueries().queryByText('任务进度：')).toBeNull();
});

test('a double refresh sends one request, and the first city replaces a removed one', async () => {
  const user = startApp('win-cash');
  await tap(user, '查看绵阳市分红池');
  editResponses('Bonus/bonusNum', reply => {
    // Keeps two cities. 绵阳市, open at this moment, must not be among them, or the fallback isn't
    // tested.
    reply.ret = reply.ret.slice(0, 2);
  });
  // Counted after the page has loaded, so only the refresh adds to it.
  const before = countRequests();
  await tap(user, '刷新', '刷新');
  await expectToast('数据加载中,请不要快速点击');
  await waitForText(`${month}月成都市分红池`);
  expect(countRequests()).toBe(before + 1);
});
