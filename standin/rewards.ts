import { grow } from './growth';
import { billOf, followOrders, move, timeText } from './money';
import { accounts, table, type User, users } from './world';

/** What the tasks bring, in bamboo and in growth: some once, the others every day. */
export const rewards = {
  完善个人信息: { bamboo: 20, growth: 10, isOnce: true },
  实名认证: { bamboo: 50, growth: 20, isOnce: true },
  在商城购物: { bamboo: 30, growth: 15, isOnce: false },
  评价商城订单: { bamboo: 10, growth: 5, isOnce: false },
  发起好友砍价: { bamboo: 10, growth: 5, isOnce: false },
};
export type Task = keyof typeof rewards;

const given = table<{ user: string; task: Task; day: string }>(() => (['完善个人信息', '实名认证'] as const).map(task => ({ user: accounts.owner, task, day: '' })));

const today = () => timeText().slice(0, 10);
/** The user has done it: at all, or today if it is a daily task. */
export const isRewarded = (user: User, task: Task) => given.some(row => row.user === user.guid && row.task === task && (rewards[task].isOnce || row.day === today()));
/** The user has done it. */
export function reward(user: User, task: Task) {
  if (isRewarded(user, task)) return;
  const { bamboo, growth } = rewards[task];
  given.push({ user: user.guid, task, day: today() });
  move(user, 'bamboo', 'IN', bamboo, task);
  grow(user, growth);
}

followOrders((number, now) => {
  const bill = billOf(number);
  if (now === 'paid' && bill?.goods === 'SHOP') reward(users.find(({ guid }) => guid === bill.user)!, '在商城购物');
});
