import type { BonusPoolCity } from '@/screens/partner/pool/requests';
import type { UserService } from '@/widget/script/url';
import { type Answers, refuse } from './answers';
import { cityCode, isSameCity } from './cities';
import { invitedBy, teamOf, thisMonth } from './team';
import { type User, users } from './world';

const tasks = [
  { key: 'direct', name: '直推会员', desc: ['由您直接邀请、当月购买会员套餐的用户', '退款的会员不计入'] },
  { key: 'team', name: '伞下会员', desc: ['您团队中任意一级当月新增的会员', '包括您直推的会员'] },
  { key: 'plan', name: 'Sorbel互助车辆', desc: ['团队用户当月加入互助计划的车辆', '每位用户计一辆'] },
] as const;
type Task = typeof tasks[number]['key'];

/** Each city's pool in yuan, the partners outside this small world who share it and in how many parts, and what the tasks ask for. */
interface Pool { city: string; yuan: number; people: number; shares: number; goals: Partial<Record<Task, number>> }
const pools: Pool[] = [
  { city: '成都市', yuan: 36_800, people: 18, shares: 23, goals: { team: 20, direct: 5, plan: 10 } },
  { city: '德阳市', yuan: 4250.5, people: 0, shares: 0, goals: {} },
  { city: '绵阳市', yuan: 12_640, people: 5, shares: 6, goals: { team: 5 } },
];

/** What the partner's own people in the city have done this month. */
function reachedBy({ guid }: User, city: string): Record<Task, number> {
  const here = (one: { city: string }) => isSameCity(one.city, cityCode(city));
  const team = teamOf(guid).filter(here);
  return {
    direct: invitedBy(guid).filter(one => here(one) && thisMonth(one.member)).length,
    team: team.filter(({ member }) => thisMonth(member)).length, plan: team.filter(({ plan }) => thisMonth(plan?.since)).length,
  };
}
/** A share for each time that all tasks are done. */
function sharesOf(user: User, { city, goals }: Pool) {
  const reached = reachedBy(user, city), asked = Object.entries(goals) as [Task, number][];
  return asked.length ? Math.min(...asked.map(([key, goal]) => Math.floor(reached[key] / goal))) : 0;
}

function poolOf(user: User, pool: Pool): BonusPoolCity {
  const { city, yuan, goals } = pool, reached = reachedBy(user, city), mine = sharesOf(user, pool);
  const earned = users.filter(({ isPartner }) => isPartner).map(one => sharesOf(one, pool)).filter(Boolean);
  const shares = earned.reduce((sum, one) => sum + one, pool.shares);
  return {
    city, total_money: yuan.toFixed(2), person_num: pool.people + earned.length, fen_num: shares, fen_money: (shares && yuan / shares).toFixed(2), my_fen_num: mine, yuqi_money: (shares && yuan / shares * mine).toFixed(2),
    key: Object.keys(goals),
    ...Object.fromEntries(tasks.flatMap(({ key, desc }) => {
      const goal = goals[key] ?? 0;
      return [[`${key}_num_total`, goal], [`${key}_num`, reached[key]], [`${key}_baifen`, `${goal && Math.min(100, Math.round(reached[key] / goal * 100))}%`], [`${key}_desc`, JSON.stringify(desc.map(title => ({ title })))]];
    })),
  };
}

export const bonusPoolAnswers = {
  'Bonus/bonusNum': (_, { user }) => user?.isPartner ? { ret: pools.map(pool => poolOf(user, pool)), total_key: tasks.map(({ key, name }) => ({ key, name })) } : refuse('您还没有参与分红池'),
} satisfies Partial<Answers<UserService>>;
