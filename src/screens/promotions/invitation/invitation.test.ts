import { screen, within } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { pressBack } from '@/engine/back';
import { dialog, toast } from '@/engine/dialogs';
import { windows } from '@/engine/windows';
import { pressCaseButton } from '../../../../standin/decisions';
import { setServerFailure } from '../../../../standin/failure';
import { answerDialogContaining, pressButton, waitForRequests } from '../../../../tests/actions';
import { editResponses, getRequests, holdRequests } from '../../../../tests/requests';
import { startApp } from '../../../../tests/start-app';

/**
 * Returns the names in the order of the page, so comparing them checks the sorting as well.
 */
const getRewardNames = () => [...document.querySelectorAll('.reward-text > b')].map(({ textContent }) => textContent);
/**
 * Compares the whole name, because "手机支架" is also the beginning of two other rewards.
 */
const getRewardRow = (name: string) =>
  within(
    [...document.querySelectorAll<HTMLElement>('.reward')].find(line => line.querySelector('b')!.textContent === name)!,
  );
/**
 * Takes the first entry, which relies on the records being listed with the newest first. The limit
 * to `.grounded` matters because the catalogue uses the class `.reward` too.
 */
const getLatestRecord = () => within(document.querySelector<HTMLElement>('.grounded .reward')!);

test('the user exchanges a reward once, changes its address and confirms its receipt', async () => {
  const user = startApp('menberIvitation/index/index');
  await user.click(await screen.findByText('奖励兑换'));
  await pressButton(user, '搜索');
  await screen.findByText('商品不能为空');
  await user.type(screen.getByLabelText('商品'), '支架');
  await pressButton(user, '搜索');
  await vi.waitFor(() => expect(getRewardNames()).toEqual(['手机支架', '手机支架（升级款）', '手机支架（礼盒装）']));
  // Emptying the field is enough to bring back the full list. The search button isn't pressed
  // here.
  await user.clear(screen.getByLabelText('商品'));
  await vi.waitFor(() => expect(getRewardNames()[0]).toBe('车载香薰'));
  await user.type(screen.getByLabelText('商品'), '支架');
  await pressButton(user, '搜索');
  await vi.waitFor(() => expect(getRewardNames()[0]).toBe('手机支架'));
  await user.click(screen.getByText('会员数排序'));
  await vi.waitFor(() => expect(getRewardNames()[0]).toBe('手机支架（礼盒装）'));

  await user.click(getRewardRow('手机支架').getByText('立即兑换'));
  const submit = await screen.findByRole('button', { name: '提交' });
  // Two direct clicks without an await between them reach the button before the page can react to
  // a reply. Exactly one request may result.
  submit.click();
  submit.click();
  await screen.findByText('兑换成功，礼品将在15天内发出');
  expect(getRequests('activity/getReward')).toHaveLength(1);
  // The same user starts with 17 members, as a later test shows. 12 left means that 5 were spent,
  // and a second exchange would have left 7.
  await vi.waitFor(() => expect(document.querySelector('.redeem footer b')?.textContent).toBe('12'));
  // The list must keep the sorting and the search text when it is loaded again. Requests for
  // further pages are passed over, since only page 1 marks a fresh start of the list.
  expect(
    Object.fromEntries(getRequests('activity/activityRewards').findLast(form => form.get('page') === '1')!),
  ).toMatchObject({ member_sort: 'DESC', reward_name: '支架' });
  await pressButton(user, '关闭');

  await pressButton(user, '兑换记录');
  await vi.waitFor(() => expect(getLatestRecord().getByText('手机支架')).toBeTruthy());
  await user.click(getLatestRecord().getByText('修改地址'));
  await user.clear(await screen.findByPlaceholderText('请输入您的姓名'));
  await pressButton(user, '提交');
  await screen.findByText('姓名不能为空');
  await user.type(screen.getByPlaceholderText('请输入您的姓名'), '林先生');
  await pressButton(user, '提交');
  await screen.findByText('地址已修改');
  await pressButton(user, '关闭');

  // Plays the part of the staff and sends the gift of the record just made. The page isn't told,
  // so the records are closed and opened again to show the new status.
  pressCaseButton({ kind: '活动礼品', id: 'log-4', label: '发货' });
  pressBack();
  await pressButton(user, '兑换记录');
  await vi.waitFor(() => expect(getLatestRecord().getByText('已发货')).toBeTruthy());
  await user.click(getLatestRecord().getByText('物流详情'));
  await screen.findByText('暂无物流信息，请稍后再查');
  await pressButton(user, '关闭');
  await user.click(getLatestRecord().getByText('确认收货'));
  await pressButton(user, '确认');
  await screen.findByText('已确认收货，感谢参与');
  await vi.waitFor(() => expect(getLatestRecord().getByText('已签收')).toBeTruthy());
});

test.each(['again', 'to another address', 'given up'])(
  'a reward is exchanged only once although the reply is lost (next step: %s)',
  async next => {
    const user = startApp('menberIvitation/redeem/redeem');
    await user.click((await screen.findAllByText('立即兑换'))[0]!);
    const getMembersLeft = () => document.querySelector('.redeem footer b')?.textContent;
    const before = getMembersLeft();
    // Only the first reply is lost, so the next attempt in the dialog can reach the server and get
    // an answer.
    setServerFailure({ kind: 'lost', path: 'getReward', times: 1 });
    await pressButton(user, '提交');
    // The lower balance proves that the server carried out the exchange although its reply was
    // lost.
    await vi.waitFor(() => expect(getMembersLeft()).not.toBe(before));
    const after = getMembersLeft();
    // Adds to the name already filled in, which makes the address differ from the one sent first.
    if (next === 'to another address') await user.type(screen.getByPlaceholderText('请输入您的姓名'), '先生');
    await pressButton(user, next === 'given up' ? '关闭' : '提交');
    // Repeating the same request may end in the normal success message. With another address, or
    // on closing, the user is told instead that the result of the first attempt is unknown.
    if (next === 'again') await screen.findByText('兑换成功，礼品将在15天内发出');
    else await answerDialogContaining('没有收到兑换的结果');
    // A second deduction could still be under way, so the balance is compared only after all
    // requests have ended.
    await waitForRequests();
    expect(getMembersLeft()).toBe(after);
  },
);

test('an exchange that is refused without a reason isn’t called successful, and the typed address stays', async () => {
  // A status other than 200 with no message is neither a success nor a reason that could be shown,
  // so the page needs a text of its own.
  editResponses('activity/getReward', reply => Object.assign(reply, { status: 201, msg: '' }));
  const user = startApp('menberIvitation/redeem/redeem');
  await user.click((await screen.findAllByText('立即兑换'))[0]!);
  await user.type(await screen.findByPlaceholderText(/详细地址/), '，3单元1201');
  await pressButton(user, '提交');
  await answerDialogContaining('兑换失败，请稍后再试');
  await screen.findByDisplayValue(/，3单元1201$/);
});

test.each([
  ['arrives', '兑换成功，礼品将在15天内发出'],
  ['is lost', '没有收到兑换的结果'],
])('a user who leaves the dialog during an exchange is told when the reply %s', async (ending, text) => {
  const user = startApp('menberIvitation/redeem/redeem');
  await user.click((await screen.findAllByText('立即兑换'))[0]!);
  const submit = await screen.findByRole('button', { name: '提交' });
  if (ending === 'is lost') setServerFailure({ kind: 'lost', path: 'getReward' });
  // A direct click returns at once, so the dialog is left while the exchange is still running.
  submit.click();
  pressBack();
  // The result may come as a toast or as a dialog, depending on the ending, so both places are
  // read.
  await vi.waitFor(() => expect(toast.value?.text ?? dialog.value?.text).toContain(text));
});

test('the filter options and the remaining members stay when later pages omit them', async () => {
  // Takes the options and the balance out of every page but the first. If the page copied each
  // reply as it is, later pages would wipe out both.
  editResponses('activity/activityRewards', ({ data }, sent) => {
    if (sent.get('page') !== '1') Object.assign(data, { condition_arr: [], usable_member: undefined });
  });
  const user = startApp('menberIvitation/redeem/redeem');
  // Checking earlier would prove nothing, because the altered replies begin with the second page.
  await vi.waitFor(() => expect(getRequests('activity/activityRewards').length).toBeGreaterThan(1));
  await waitForRequests();
  await pressButton(user, '筛选条件');
  expect(document.querySelectorAll('.filters button').length).toBeGreaterThan(1);
  expect(document.querySelector('.redeem footer b')?.textContent).toBe('17');
});

test("a late failure of a closed reward dialog doesn't close the dialog of another reward", async () => {
  const user = startApp('menberIvitation/redeem/redeem');
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const [first, second] = await screen.findAllByText('立即兑换');
  // Collects the replies instead of delivering them. Calling an entry lets that reply go, which
  // allows the second dialog to be answered before the first.
  const held = holdRequests('checkIsEnough');
  await user.click(first!);
  await vi.waitFor(() => expect(held).toHaveLength(1));
  pressBack();
  await user.click(second!);
  await vi.waitFor(() => expect(held).toHaveLength(2));
  held[1]!();
  await screen.findByPlaceholderText('请输入您的姓名');
  // Set only after the second dialog has its answer, so that the failure strikes the request of
  // the closed one.
  setServerFailure({ kind: 'broken', path: 'checkIsEnough' });
  held[0]!();
  await answerDialogContaining('网络故障');
  // The form belongs to the second reward and must outlive the failure of the first.
  expect(screen.queryByPlaceholderText('请输入您的姓名')).toBeTruthy();
});

test('a reward that costs too much shows how many members are missing', async () => {
  startApp('menberIvitation/model/model', { param: { data: { modelStuatus: 'exchange', rewardId: 'reward-28' } } });
  await screen.findByText('还差38名推广会员，暂时不能兑换');
});

test.each([
  ['partner', '兑换未开启'],
  ['merchant', '兑换已过期'],
] as const)("the %s can't exchange rewards now: %s", async (as, title) => {
  // The chosen demo user decides the state of the exchange period: it hasn't begun for the partner
  // and is over for the merchant.
  const user = startApp('menberIvitation/redeem/redeem', { as });
  await screen.findByText(title);
  await pressButton(user, '关闭');
  // A single window left means that closing the message also closes the catalogue, which is of no
  // use outside the period.
  expect(windows).toHaveLength(1);
});
