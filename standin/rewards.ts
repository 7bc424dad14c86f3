/** Rewards for tasks, in bamboo and growth points. The task centre in `tasks.ts` lists them. */
import { addGrowth } from './growth';
import { findBill, subscribeToOrders, addMovement } from './money';
import { getDateText } from './times';
import { demoGuids, createResettableRows, type User, users } from './world';

/** Rewards for tasks in bamboo and growth points, once (`isOnce`) or every day. */
export const rewards = {
  完善个人信息: { bamboo: 20, growth: 10, isOnce: true },
  实名认证: { bamboo: 50, growth: 20, isOnce: true },
  在商城购物: { bamboo: 30, growth: 15, isOnce: false },
  评价商城订单: { bamboo: 10, growth: 5, isOnce: false },
  发起好友砍价: { bamboo: 10, growth: 5, isOnce: false },
};
export type Task = keyof typeof rewards;

const givenRewards = createResettableRows<{ user: string; task: Task; day: string }>(() =>
  (['完善个人信息', '实名认证'] as const).map(task => ({ user: demoGuids.owner, task, day: '' })),
);

/** Whether the user has this reward; for daily tasks, today's. */
export const isRewarded = (user: User, task: Task) =>
  givenRewards.some(
    row => row.user === user.guid && row.task === task && (rewards[task].isOnce || row.day === getDateText()),
  );
export function giveRewardIfDue(user: User, task: Task) {
  if (isRewarded(user, task)) return;
  const { bamboo, growth } = rewards[task];
  givenRewards.push({ user: user.guid, task, day: getDateText() });
  addMovement(user, 'bamboo', 'IN', bamboo, task);
  addGrowth(user, growth);
}

subscribeToOrders((number, change) => {
  const bill = findBill(number);
  if (change === 'paid' && bill?.goodsCode === 'SHOP')
    giveRewardIfDue(
      users.find(({ guid }) => guid === bill.user)!,
      '在商城购物',
    );
});
