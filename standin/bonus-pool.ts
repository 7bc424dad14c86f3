import type { BonusPoolCity } from '@/screens/partner/pool/requests';
import type { UserService } from '@/widget/script/url';
import { type Answers, refuse } from './answers';

const tasks = [
  { key: 'direct', name: '直推会员', desc: ['由您直接邀请、当月购买会员套餐的用户', '退款的会员不计入'] },
  { key: 'team', name: '伞下会员', desc: ['您团队中任意一级当月新增的会员', '包括您直推的会员'] },
  { key: 'plan', name: 'Sorbel互助车辆', desc: ['团队用户当月加入互助计划并通过照片审核的车辆'] },
];

/** The pools of the partner's cities: yuan, who shares them in how many parts, and each task's goal and count. */
const pools: { city: string; yuan: number; people: number; shares: number; mine: number; goals: Record<string, [goal: number, reached: number]> }[] = [
  { city: '成都市', yuan: 36_800, people: 18, shares: 23, mine: 0, goals: { team: [20, 13], direct: [5, 2], plan: [10, 10] } },
  { city: '德阳市', yuan: 4250.5, people: 0, shares: 0, mine: 0, goals: {} },
  { city: '绵阳市', yuan: 12_640, people: 6, shares: 8, mine: 2, goals: { direct: [5, 11], team: [20, 43] } },
];

const poolOf = ({ city, yuan, people, shares, mine, goals }: typeof pools[number]): BonusPoolCity => ({
  city, total_money: yuan.toFixed(2), person_num: people, fen_num: shares, fen_money: (shares && yuan / shares).toFixed(2), my_fen_num: mine, yuqi_money: (shares && yuan / shares * mine).toFixed(2),
  key: Object.keys(goals),
  ...Object.fromEntries(tasks.flatMap(({ key, desc }) => {
    const [goal, reached] = goals[key] ?? [0, 0];
    return [[`${key}_num_total`, goal], [`${key}_num`, reached], [`${key}_baifen`, `${goal && Math.min(100, Math.round(reached / goal * 100))}%`], [`${key}_desc`, JSON.stringify(desc.map(title => ({ title })))]];
  })),
});

export const bonusPoolAnswers = {
  'Bonus/bonusNum': (_, { user }) => user?.isPartner ? { ret: pools.map(poolOf), total_key: tasks.map(({ key, name }) => ({ key, name })) } : refuse('您还没有参与分红池'),
} satisfies Partial<Answers<UserService>>;
