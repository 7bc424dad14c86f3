import { expect, test } from 'vitest';
import { pressCaseButton } from '../../../../standin/decisions';
import { demoGuids } from '../../../../standin/world';
import { joinWindowNames, waitForText, tap, getTopWindowQueries } from '../../../../tests/actions';
import { getRequests } from '../../../../tests/requests';
import { startApp } from '../../../../tests/start-app';

test('the points page stops loading at the first empty response and opens its rules', async () => {
  const user = startApp('index-frame0', { as: 'partner' });
  await tap(user, '推广积分');
  await waitForText('没有更多了');
  getTopWindowQueries().getByText('290');
  // One request brings the rows and the second comes back empty; a third would mean that loading
  // went on.
  expect(getRequests('myPoint')).toHaveLength(2);
  await tap(user, '积分规则');
  await waitForText('一、参与对象');
  expect(joinWindowNames()).toBe('root user_integral intergral_guize');
});

/**
 * The numbers add up to the goals in the rules: 6 + 4 = 10 vip and 2 + 3 = 5 partners.
 */
const missing = ['已邀请6位vip，还差4位vip可获得奖励', '已邀请2位合伙人，还差3位合伙人可获得奖励'];
test.each([
  ['partner', [], '距离结束还有49天', missing, '当前还未获得奖励，请继续加油！'],
  [
    'partner',
    ['邀请达标'],
    '距离结束还有49天',
    ['已邀请成功获得奖励，请尽快联系客服'],
    '您已获得奖励，请尽快联系Mirelo养车公司，领取奖励！',
  ],
  [
    'merchant',
    ['活动延期', '邀请达标'],
    '距离结束还有30天',
    ['已邀请成功获得奖励，可继续邀请'],
    '您已获得奖励，请尽快联系Mirelo养车公司，领取奖励！',
  ],
  ['partner', ['活动结束'], '已结束', missing, '本次活动已结束，感谢您的参与！'],
] as const)(
  'the campaign page of the %s after the decisions %j shows "%s"',
  async (as, decisions, header, states, result) => {
    // Pressed before the app starts, so the page's first load already reflects them.
    for (const label of decisions)
      expect(pressCaseButton({ kind: '合伙人奖励活动', id: demoGuids[as], label })).toBe('');
    const user = startApp('oa-index', { as });
    await tap(user, 'Saffrel');
    await waitForText(header);
    for (const state of states) await waitForText(state);
    await user.click(getTopWindowQueries().getByRole('button', { name: '活动规则' }));
    await waitForText(result);
    await waitForText('1.活动期内邀请10位vip和5位合伙人，奖励现金2000元');
    await tap(user, '了解详情');
    expect(joinWindowNames()).toBe('root oaCenterIndex sfl_detail web');
  },
);
