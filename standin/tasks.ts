/** The growth centre, the task centre and the daily sign-in. */
import type { TaskGroup } from '@/screens/promotions/growth/requests';
import type { UserService } from '@/widget/script/url';
import { addGrowth, getGrowthByMonth, getGrowth } from './growth';
import { type Handlers, refuse } from './handlers';
import { reviews } from './mall/goods';
import { calculateBalance, bills, addMovement } from './money';
import { getOrCreateProfile } from './profile';
import { isRewarded, rewards, type Task } from './rewards';
import { getDateText } from './times';
import { demoGuids, MEMBER_LEVEL, createResettableRows, type User } from './world';

/** Days on which users checked in (签到). */
const checkIns = createResettableRows<{ user: string; day: string }>(() =>
  [9, 8, 7, 5, 4, 3, 2, 1].map(daysAgo => ({ user: demoGuids.owner, day: getDateText(daysAgo) })),
);
const checkInDaysOf = (user: User) => checkIns.filter(row => row.user === user.guid).map(({ day }) => day);
const REWARD = { bnum: 10, gnum: 5 };

const levels: [from: number, name: string][] = [
  [0, '普通用户'],
  [1000, '青铜车友'],
  [3000, '白银车友'],
  [8000, '黄金车友'],
  [15000, '钻石车友'],
];
/** Benefits by the growth points that they need. `memberBenefits` also need a membership. */
const levelBenefits: [name: string, growth: number][] = [
  ['签到红包', 0],
  ['优先客服', 3000],
  ['专属顾问', 15000],
];
const memberBenefits: [name: string, growth: number][] = [
  ['洗车立减', 0],
  ['商城95折', 0],
  ['代办年审', 0],
  ['违章代缴', 0],
];

function tasksOf(user: User): TaskGroup[] {
  const { sex, identity } = getOrCreateProfile(user);
  const hasBought = bills.some(
    ({ user: buyer, goodsCode, isPaid, time }) =>
      buyer === user.guid && goodsCode === 'SHOP' && isPaid && time.startsWith(getDateText()),
  );
  const hasReviewed = reviews.some(
    ({ user_name, create_time }) => user_name === user.name && create_time.startsWith(getDateText()),
  );
  const toTaskRow = (task_name: Task, isComplete = false) => ({
    ico: `${task_name}.png`,
    task_name,
    task_bamboo: rewards[task_name].bamboo,
    task_growth: rewards[task_name].growth,
    is_complete: Number(isComplete),
  });
  return [
    {
      name: '新手任务',
      list: [
        toTaskRow('完善个人信息', Boolean(sex)),
        toTaskRow('实名认证', ['YES', 'WAIT'].includes(identity?.auth_status ?? '')),
      ],
    },
    {
      name: '每日任务',
      list: [
        toTaskRow('在商城购物', hasBought),
        toTaskRow('评价商城订单', hasReviewed),
        toTaskRow('发起好友砍价', isRewarded(user, '发起好友砍价')),
      ],
    },
  ];
}

export const taskHandlers = {
  'My/growthCenter': (_, { user }) => {
    if (!user) return refuse('请先登录');
    const nowNum = getGrowth(user);
    const level = levels.findLastIndex(([from]) => nowNum >= from);
    const isMember = user.level >= MEMBER_LEVEL;
    const toBenefitGroup = (type_name: string, rights: [string, number][], isOpen: (growth: number) => boolean) => ({
      type_name,
      num: rights.length,
      open_num: rights.filter(([, growth]) => isOpen(growth)).length,
      data: rights.map(([name, growth]) => ({ name, growth, open: Number(isOpen(growth)) })),
    });
    return {
      data: {
        nowNum,
        growNum: levels[level + 1]?.[0] ?? nowNum,
        growName: levels[level]![1],
        nextGrow: levels[level + 1]?.[1] ?? '',
        beyond: `${Math.min(99, Math.round(Math.sqrt(nowNum) * 1.1))}%`,
        isMember: Number(isMember),
        growLog: getGrowthByMonth(user),
        rights: [
          toBenefitGroup('等级权益', levelBenefits, growth => nowNum >= growth),
          toBenefitGroup('会员权益', memberBenefits, growth => isMember && nowNum >= growth),
        ],
      },
    };
  },
  'My/taskCenter': (_, { user }) => {
    if (!user) return refuse('请先登录');
    const days = checkInDaysOf(user);
    return {
      data: {
        is_sign: Number(days.includes(getDateText())),
        count_sign: days.length,
        growth: getGrowth(user),
        bamboo: calculateBalance(user, 'bamboo').toNumber(),
        list: tasksOf(user),
      },
    };
  },
  'My/sign': (_, { user }) => {
    if (!user || checkInDaysOf(user).includes(getDateText())) return refuse('今天已经签到');
    checkIns.push({ user: user.guid, day: getDateText() });
    addMovement(user, 'bamboo', 'IN', REWARD.bnum, '每日签到');
    addGrowth(user, REWARD.gnum);
    return { data: REWARD };
  },
} satisfies Partial<Handlers<UserService>>;
