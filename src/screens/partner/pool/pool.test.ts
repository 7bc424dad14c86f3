import { expect, test, vi } from 'vitest';
import { bonusPoolAnswers } from '../../../../standin/bonus-pool';
import { accountUser } from '../../../../standin/world';
import { says, see, tap, top } from '../../../../tests/hand';
import { startApp } from '../../../../tests/phone';

const month = new Date().getMonth() + 1;
const asked = () => vi.mocked(fetch).mock.calls.filter(([url]) => String(url).endsWith('bonusNum')).length;

test('a partner goes from city to city by menu and by button, and learns what each asks for', async () => {
  const user = startApp('win-cash');
  await see(`${month}月成都市分红池`);
  await see(`${month}月完成以下推广任务即获得一份分红：`);
  expect(top().getAllByText(/^\d、/).map(line => line.textContent)).toEqual(['1、本月新增直推会员5名;', '2、本月新增伞下会员20名;', '3、本月新增Sorbel互助车辆10名;']);
  const [, , direct] = top().getAllByRole('button', { name: '说明' });
  await user.click(direct!);
  await see('由您直接邀请、当月购买会员套餐的用户');
  await user.click(direct!);
  await vi.waitFor(() => expect(top().queryByRole('note')).toBeNull());

  await tap(user, '切换分红池', '绵阳市');
  await see(`${month}月完成以下推广任务即可再获得一份分红：`);
  expect(top().queryByText('查看绵阳市分红池')).toBeNull();
  await tap(user, '查看德阳市分红池');
  await see('本月暂无推广任务');
  expect(top().queryByText('任务进度：')).toBeNull();
});

test('two quick refreshes ask once, and a city that is gone gives way to the first', async () => {
  const user = startApp('win-cash');
  await tap(user, '查看绵阳市分红池');
  const whole = bonusPoolAnswers['Bonus/bonusNum']({ userGuid: '' }, { user: accountUser('partner') });
  const answered = vi.mocked(fetch).getMockImplementation()!;
  vi.mocked(fetch).mockImplementation(async (url, init) => String(url).endsWith('bonusNum')
    ? Response.json({ status: 200, msg: '', ...whole, ...'ret' in whole && { ret: whole.ret.slice(0, 2) } }) : answered(url, init));
  const before = asked();
  await tap(user, '刷新', '刷新');
  await says('数据加载中,请不要快速点击');
  await see(`${month}月成都市分红池`);
  expect(asked()).toBe(before + 1);
});
